namespace Brelun.Sharing;

/// <summary>Windows in front of the user. Only the local player shows any.</summary>
public sealed partial class Player : I_User
{
    /// <summary>Degrees from the middle of the view at which a window stands aside, and how much higher.</summary>
    private const float k_aside = 18, k_higher = 15;

    /// <summary>Least distance of a window aside, in metres. A hand that is held out would be behind a nearer one, and press nothing on it.</summary>
    private const float k_beyondHand = 0.56f;

    /// <summary>Free metres around a window, of which each side has half.</summary>
    private const float k_aroundWindow = 0.03f;

    private PlayerUIPlacementModule? m_uiPlacementModule;
    public void ShowUI(SceneObject ui, BPNode callingNode, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView) =>
        m_uiPlacementModule?.ShowUI(ui, callingNode, targetTransform, autoRotation, fastTracking, keepInView);

    /// <summary>Shows a window until it is completed; then the one before it comes back.</summary>
    public void ShowModalUI(SceneObject ui, Transform? targetTransform, bool autoRotation, bool fastTracking, bool keepInView) =>
        m_uiPlacementModule?.ShowModalUI(ui, targetTransform, autoRotation, fastTracking, keepInView);

    public void ShowTwoButtonModalDialog(string title, string body, string leftText, string rightText, Template? leftIcon, Template? rightIcon,
        Action? leftAction, Action? rightAction, bool needsAnswer = false) =>
        m_uiPlacementModule?.ShowTwoButtonModalDialog(title, body, leftText, rightText, leftIcon, rightIcon, leftAction, rightAction, needsAnswer);

    public void ModalDialogComplete() => m_uiPlacementModule?.ModalDialogComplete();
    public void StopShowingUI() => m_uiPlacementModule?.StopShowingUI();

    /// <summary>Closes this window only, also when another covers it.</summary>
    public void StopShowingUI(SceneObject ui) => m_uiPlacementModule?.StopShowingUI(ui);

    /// <summary>Whether the window is hidden for as long as another one waits for an answer.</summary>
    public bool IsCovered(SceneObject window) => m_uiPlacementModule?.IsCovered(window) ?? false;

    bool I_User.IsDriving => GameManager.Instance.m_localConnectedToy.IsAlive();

    public void MoveUI(in Pose pose) => m_uiPlacementModule?.MoveUI(pose);

    /// <summary>
    /// Moves the window that is shown to the side. Where windows have no fixed place they open in the middle: the menu
    /// would hide what lies on the table. Some open so far away that a screen can't show their letters.
    /// </summary>
    public void MoveUIAside()
    {
        if (UIManager.Instance.GetFixedUIPlacementReferenceTransform() is not null || GetCurrentlyShowingUI() is not { } window)
            return;
        Transform eye = GameCamera.main.Transform;
        Vector3 higher = Rotation.AngleAxis(-k_higher, eye.Right).Rotate(window.Transform.Position - eye.Position);
        float distance = MathF.Max(GameUtils.FindReadingDistance(higher.Length(), UiStyle.k_smallText), k_beyondHand);
        Vector3 aside = eye.Position + Rotation.AngleAxis(-k_aside, eye.Up).Rotate(higher.NormalisedOrZero()) * distance;
        Rect room = UIWindowBody.RoomOf(window);
        Vector3 way = GameUtils.KeepInView(aside, new Vector2(room.Width, room.Height) + new Vector2(k_aroundWindow)) - eye.Position;
        MoveUI(new Pose(eye.Position + way, Rotation.LookRotation(way, eye.Up)));
    }

    public void RecalculateUIPosition() => m_uiPlacementModule?.RecalculateUIPosition();
    public bool IsShowingUI() => m_uiPlacementModule?.IsShowingUI() ?? false;
    public bool IsShowingModalDialog() => m_uiPlacementModule?.IsShowingModalDialog() ?? false;
    public bool IsUIManuallyMovable() => m_uiPlacementModule?.IsUIManuallyMovable() ?? false;
    public SceneObject? GetCurrentlyShowingUI() => m_uiPlacementModule?.GetCurrentlyShowingUI();
    public void SetProjectionAssistantVisualsEnabled(bool areEnabled) => m_uiPlacementModule?.SetProjectionAssistantVisualsEnabled(areEnabled);

    [Notice]
    private void OnGameSettingsChanged() => SetProjectionAssistantVisualsEnabled(GameSettings.Instance.GetAssistantVisible());

    /// <summary>Called when the menu button of a body part is pressed.</summary>
    public void MenuButtonPress(BPNode node)
    {
        if (CloseLoadingScreen())
            return;
        if (MainMenuManager.Instance.OrNull()?.MenuButtonPressed(node) == true || m_inputPlug.OrNull() is not { } plug || !plug.IsConnected())
            return;
        Log.Info("The menu button ends driving");
        DisconnectFromBeacon();
    }
}
