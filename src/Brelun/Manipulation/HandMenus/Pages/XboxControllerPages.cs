/*
 * Lets a game controller's left menu key trigger the one action of a hand menu page. The base
 * class watches the key in OnFrame and hands the edit mode window to MenuKeyPressed, where each
 * subclass picks the request to make. The page for beacons also sets its title when it is shown.
 */
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Manipulation;

/// <summary>A page for those who look at things and hold a game controller: its left menu key does what the page offers.</summary>
public abstract class HandUIPageXboxController : HandUIPage
{
    protected override void OnFrame()
    {
        // Without local input or an edit mode window the key press is dropped, so MenuKeyPressed
        // can rely on a window.
        if (GameManager.Instance.GetLocalInput().OrNull()?.GetKeyDown(InputCodeKey.L_MENU) == true && GetEditModeWindow() is { } window)
            MenuKeyPressed(window);
    }

    protected abstract void MenuKeyPressed(EditModeHandUIWindow window);
}

public sealed class HandUIPageDismissContextXboxController : HandUIPageXboxController
{
    protected override void MenuKeyPressed(EditModeHandUIWindow window) => window.DimissContextPressed();
}

public sealed class HandUIPageForUIContextXboxController : HandUIPageXboxController
{
    protected override void MenuKeyPressed(EditModeHandUIWindow window) => window.ShowUIContextPressed();
}

public sealed class HandUIPageForBeaconContextXboxController : HandUIPageXboxController
{
    public override void SetActive(bool value)
    {
        base.SetActive(value);
        // Set at each showing, since the title depends on the thing now pointed at and on whether
        // a context menu is open. Without a target the earlier title stays.
        if (value && GetBodyPart() is { } part && BeaconTrackerManager.Instance.GetTargetBeacon(part.m_bodyPartNode) is { } thing)
            SetTitle(HandUIPageSelecting.TitleFor(thing, GetParentHandUIWindow()));
    }

    protected override void MenuKeyPressed(EditModeHandUIWindow window) => window.ShowBeaconContextMenuPressed();
}
