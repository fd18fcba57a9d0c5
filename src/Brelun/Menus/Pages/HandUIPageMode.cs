/*
 * Shows the current mode on a disc with a name, and changes it on a press. The press only writes
 * the opposite mode to GameSettings; ShowMode, which listens there from OnCreated to OnDestroyed,
 * then redraws both.
 */
namespace Brelun.Menus;

/// <summary>A page worn on a hand that changes between playing and creating.</summary>
public sealed class HandUIPageMode : HandUIPageEquipment
{
    internal static readonly Template Template = EditModeHandUIWindow.Page<HandUIPageMode>("Mode", (page, ui) =>
    {
        page.m_disc = ui.Disc(page, "Mode", Icons.Mode, SwitchMode);
        page.m_name = ui.DiscName(page, page.m_disc, "Play");
    });

    [Authored] private CHUIButtonMain m_disc = null!;
    [Authored] private UIText3D m_name = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        GameSettings.Instance.AddOnPlaymodeChangedListener(ShowMode);
        // The listener hears of later changes, so the first state is drawn here.
        ShowMode();
    }

    protected override void OnDestroyed()
    {
        // The settings may be gone before this page.
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(ShowMode);
        base.OnDestroyed();
    }

    private static void SwitchMode() => GameSettings.Instance.SetEnablePlayMode(!GameSettings.Instance.GetPlayModeEnabled());

    private void ShowMode()
    {
        bool isPlaying = GameSettings.Instance.GetPlayModeEnabled();
        m_disc.SetLabel(isPlaying ? Icons.Mode : Icons.Tools, "");
        m_name.SetText(isPlaying ? "Play" : "Create");
    }
}
