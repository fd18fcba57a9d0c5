/*
 * Builds the popup in two forms, both ending in SetToggles, which wires the group to the fields
 * that the rest of the class reads. A kind is known by its index throughout, so s_names, s_shapes,
 * s_kinds and the two constants must keep one order.
 */
namespace Brelun.Content;

public partial class ColliderModeSelect
{
    /// <summary>Explanation for all buttons that name a shape.</summary>
    internal const string k_meaning = "The shape by which it touches others";

    private const int k_ball = 2, k_exact = 3;

    private static readonly string[] s_names = ["Approximate", "Box", "Ball", "Exact"];

    private static readonly string[] s_shapes = ["Its outline without hollows", "A box around it", "A ball around it", "Every corner. It can't fall then"];

    /// <summary>A list without the ball, for flat things and texts.</summary>
    public static ColliderModeSelect AddList(Ui ui, Action onChanged)
    {
        UIToggleGroup kinds = null!;
        // The callback has to have run when Popup returns, for kinds is read right after.
        // SetToggles reaches for all four entries, so the group has to keep one for the ball as
        // well.
        var select = ui.Popup<ColliderModeSelect>(s_kinds[0].Caption, null, () => kinds = ui.OptionsWithout(k_ball, onChanged, s_names));
        select.SetToggles(kinds);
        select.m_explanation = k_meaning;
        return select;
    }

    /// <summary>All kinds side by side, and how closely the approximate one follows a voxel model.</summary>
    public static ColliderModeSelect AddWide(Ui ui, Action onChanged, Action onDetailChanged)
    {
        UIToggleGroup kinds = null!, details = null!;
        var select = ui.Popup<ColliderModeSelect>(s_kinds[0].Caption, null, () =>
        {
            kinds = ui.Choice(onChanged, s_names);
            ui.Text("Detail");
            details = ui.Choice(onDetailChanged, "Normal", "High", "Max");
        });
        select.SetToggles(kinds);
        // Only this form has them; after AddList the field stays null and the detail counts as 0.
        select.m_detailToggles = details;
        return select;
    }

    private void SetToggles(UIToggleGroup kinds)
    {
        m_colliderToggles = kinds;
        for (int i = 0; i < s_shapes.Length; i++)
            kinds.m_togglesToPreregister[i].m_explanation = s_shapes[i];
        m_ballToggle = kinds.m_togglesToPreregister[k_ball].SceneObject;
        m_exactToggle = kinds.m_togglesToPreregister[k_exact].SceneObject;
        kinds.OnTogglePressedEvents.Add(SetCollisionText);
    }
}
