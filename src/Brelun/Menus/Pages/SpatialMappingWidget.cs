/*
 * Builds and drives a popup button that maps the real room. AddTo lays out two groups, of which
 * SetIsInErrorMode shows one at a time: the scan controls or an error text. Opening the popup
 * checks the permission and, if scanning is allowed, starts capturing; dismissing it hides the
 * mesh and ends the capture, but does not disable meshing. The room manager holds the true state,
 * and HandleButtonStates copies it to the toggle, the texts and the quality choice after a change.
 */
namespace Brelun.Menus;

/// <summary>Switches the scan of the room. It goes on, and shows what it found, only while the popup is open.</summary>
public sealed class SpatialMappingWidget : UIButton3DPopupMenu
{
    private const string k_onlineErrorMessage = "Online meshing not supported";
    private const string k_noPermissionsErrorMessage = "No room meshing Permission<br><br>Grant it from your operating system";
    private const string k_scanningText = "Scanning...<br>Please walk and look around your room<br><br>Leave the system ON when done";
    private const string k_meshingOffText = "<br>Mapping your room allows holograms<br>to bump into real world surfaces";
    private const int k_lines = 4;

    /// <summary>Room for the longest line.</summary>
    private const float k_width = 0.145f;

    [Authored] private UIToggle3D m_enabledToggle = null!;
    [Authored] private UIToggleGroup m_qualityToggles = null!;
    [Authored] private SceneObject m_normalModeContent = null!, m_errorModeContent = null!;
    [Authored] private UIText3D m_errorText = null!, m_statusText = null!;

    /// <summary>
    /// Last quality the user chose. It is kept here so that EnabledTogglePressed can apply it again
    /// each time meshing is enabled.
    /// </summary>
    private SpatialMappingQuality m_defaultQuality = SpatialMappingQuality.LOW;

    private static SpatialManager Room => SpatialManager.Instance;

    /// <summary>
    /// The controls go into locals first, because the widget's own fields can only be set once
    /// Popup has returned it. The press handlers capture the variable widget, not its value, so
    /// they find the finished widget when they run.
    /// </summary>
    internal static SpatialMappingWidget AddTo(Ui ui)
    {
        UIToggle3D enabled = null!;
        UIToggleGroup qualities = null!;
        SceneObject normal = null!, error = null!;
        UIText3D errorText = null!, status = null!;
        SpatialMappingWidget widget = null!;
        widget = ui.Popup<SpatialMappingWidget>("Off", null, () => ui.Stack(() =>
        {
            normal = ui.Group("Scan", () =>
            {
                enabled = ui.Toggle("Map the room", () => widget.EnabledTogglePressed());
                status = ui.Detail("", k_lines);
                qualities = ui.Choice(() => widget.QualityToggleChanged(), "Coarse", "Medium", "Fine");
            });
            error = ui.Group("Error", () => errorText = ui.Detail("", k_lines));
        }), k_width);
        (widget.m_enabledToggle, widget.m_qualityToggles, widget.m_statusText) = (enabled, qualities, status);
        (widget.m_normalModeContent, widget.m_errorModeContent, widget.m_errorText) = (normal, error, errorText);
        // Whoever walks about looks away from the popup: it closes when its button is pressed again.
        widget.m_autoDismiss = false;
        return widget;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // The quality choice depends on play mode, so the controls are refreshed when that
        // changes. OnDestroyed must remove this same listener.
        GameSettings.Instance.AddOnPlaymodeChangedListener(HandleButtonStates);
    }

    protected override void OnDestroyed()
    {
        // The settings may already be gone while the program shuts down, hence OrNull.
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(HandleButtonStates);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetWidgetText();
    }

    public override void PopupMenuTriggered(I_UIElementFocuseable? theTrigger)
    {
        // The same button opens and closes: a press while the popup is open only dismisses it and
        // starts nothing.
        if (m_popupMenu.IsActive)
        {
            DismissPopup();
            return;
        }
        base.PopupMenuTriggered(theTrigger);
        GameManager.Instance.GetStage()?.SetFloorGridVisibility(true);
        if (PermissionsManager.Instance.HasPermission(DevicePermission.ROOM_MESHING))
        {
            SetMeshingStates();
            return;
        }
        // The message is shown before the request, as the answer may come later. If the permission
        // is refused, PermissionRequestCompleted does nothing and this text stays.
        SetIsInErrorMode(true, SpatialManager.MayScan ? k_noPermissionsErrorMessage : k_onlineErrorMessage);
        PermissionsManager.Instance.RequestPermission(DevicePermission.ROOM_MESHING, PermissionRequestCompleted);
    }

    public override void PopupMenuDismissed(I_UIElementFocuseable? theOldTrigger)
    {
        base.PopupMenuDismissed(theOldTrigger);
        // On shutdown the room manager can be gone before the popup is dismissed; then there is no
        // mesh to hide and no capture to end.
        if (SpatialManager.Instance.OrNull() is not { } room)
            return;
        room.SetMeshVisibility(false);
        room.FinishCapturing();
        GameManager.Instance.OrNull()?.GetStage()?.SetFloorGridVisibility(false);
    }

    private void PermissionRequestCompleted(bool permissionGranted)
    {
        // The user may have closed the popup before answering. Capturing must not start then,
        // since the dismissal that would end it has already passed.
        if (permissionGranted && m_popupMenu.IsActive)
            SetMeshingStates();
    }

    private void SetMeshingStates()
    {
        // The permission alone is not enough: MayScan can forbid scanning even when it is granted,
        // so both ways into this method pass this test.
        if (!SpatialManager.MayScan)
        {
            SetIsInErrorMode(true, k_onlineErrorMessage);
            return;
        }
        SetIsInErrorMode(false);
        Room.SetMeshVisibility(true);
        Room.StartCapturing();
        HandleButtonStates();
    }

    private void SetIsInErrorMode(bool isInError, string errorMessage = "")
    {
        // Exactly one group is visible. Leaving error mode also empties the error text, through
        // the default argument.
        m_normalModeContent.SetActive(!isInError);
        m_errorModeContent.SetActive(isInError);
        m_errorText.SetText(errorMessage);
    }

    private void EnabledTogglePressed()
    {
        // Acts only when the toggle differs from the room. In either case HandleButtonStates then
        // sets the toggle from the room, so a change that did not take effect does not stay on
        // display.
        if (m_enabledToggle.IsToggled() == Room.IsMeshingEnabled())
        {
            Log.Info($"Meshing pressed and nothing to do: current state {Room.IsMeshingEnabled()} new {m_enabledToggle.IsToggled()}");
        }
        else if (m_enabledToggle.IsToggled())
        {
            Room.EnableMeshing();
            Room.SetMeshVisibility(true);
            Room.SetMeshQuality(m_defaultQuality);
        }
        else
        {
            Room.DisableMeshing();
        }
        HandleButtonStates();
    }

    private void QualityToggleChanged()
    {
        // The index is cast straight to the enum, so the order of the captions in AddTo must
        // follow its values: "Fine" is the third caption and gives 2.
        m_defaultQuality = (SpatialMappingQuality)m_qualityToggles.GetActiveToggleIndex();
        Room.SetMeshQuality(m_defaultQuality);
    }

    private void HandleButtonStates()
    {
        // Reads the room and not the toggle. Meshing on but not capturing, for example, gives a
        // set toggle, the text "NOT SCANNING!!" and the caption "On".
        bool isEnabled = Room.IsMeshingEnabled();
        m_enabledToggle.SetToggleVisual(isEnabled);
        m_statusText.SetText(!isEnabled ? k_meshingOffText : Room.IsCapturing() ? k_scanningText : "NOT SCANNING!!");
        if (isEnabled)
            m_qualityToggles.SetToggleVisualByIndex((int)Room.GetMeshQuality());
        SetWidgetText();
        // Quality can be chosen only while meshing is on, play mode is off and the device supports
        // the change; otherwise the whole choice is hidden.
        m_qualityToggles.SceneObject.SetActive(isEnabled && !GameSettings.Instance.GetPlayModeEnabled() && Room.SupportsMeshQualityChanges());
    }

    private void SetWidgetText() => SetButtonText(Room.IsMeshingEnabled() ? "On" : "Off");
}
