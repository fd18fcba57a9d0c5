/*
 * Builds the window shown while a group is edited; its frame and buttons only forward to the
 * grouping service set through SetOwner, which also supplies the count.
 */
namespace Brelun.Manipulation;

/// <summary>Says how many objects the group has, and can break it up.</summary>
public sealed class GroupServiceEditPanel : UIWindow3D
{
    private GroupingService m_owner = null!;

    [Authored] private UIText3D m_countLabel = null!;

    /// <summary>
    /// The callbacks read m_owner when pressed, not when built, so SetOwner may follow the
    /// building.
    /// </summary>
    internal static readonly Template Template = Ui.Window<GroupServiceEditPanel>("Group", theme: 1, (panel, ui) =>
    {
        ui.Frame("Edit Group", 0.2f, () => panel.m_owner.QuitServiceRequest());
        panel.m_countLabel = ui.Text("The group has:\n0\nElements", lines: 3);
        ui.Detail("Press a thing to put it in,<br>and again to take it out.", lines: 2);
        ui.Button("Break Group", () => panel.m_owner.DestroyGroupRequest());
    });

    public void SetOwner(GroupingService owner) => m_owner = owner;
    public void SetElementCount(int count) => m_countLabel.SetText($"The group has:\n{count}\nElements");
}
