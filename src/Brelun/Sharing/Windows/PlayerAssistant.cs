namespace Brelun.Sharing;

/// <summary>
/// A small flying companion. It chooses a free place for new windows, hovers below and behind the one it shows, and
/// returns above the player's head when there is none.
/// </summary>
[FrameOrder(FrameOrder.Windows)]
public sealed partial class PlayerAssistant : UIProjectionSource, I_UIProjectionAssistant
{
    private const float k_avatarSpeed = 1.5f;
    private const float k_myDistanceFromUI = 0.5f;
    private const float k_timeToHide = 2;

    /// <summary>Degrees below the horizon at which windows open.</summary>
    private const float k_wayDown = 25;

    /// <summary>Least distance of a window in metres. Nearer, large ones would not be in view as a whole.</summary>
    private const float k_seenWhole = 0.5f;

    /// <summary>Free space kept between a window and what stands behind it.</summary>
    private const float k_gapToWall = 0.05f;

    [Authored] public SceneObject m_myModel = null!;

    private AVATAR_STATES m_currentState = AVATAR_STATES.AVATAR_IDLE;
    private Player? m_myPlayer;
    private Vector3 m_myTargetPosition;
    private Quaternion m_myTargetRotation = Quaternion.Identity;
    private bool m_areVisualsEnabled = true;

    public void SetOwner(Player player)
    {
        m_myPlayer = player;
        HangBeside(player, SceneObject);
    }

    /// <summary>Puts an assistant among the players, and names it after its player.</summary>
    internal static void HangBeside(Player player, SceneObject assistant)
    {
        assistant.Name = $"{player.GetName()}'s Assistant";
        assistant.SetParent(player.SceneObject.Parent, keepWorldPose: false);
        assistant.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }

    public void GetConfiguration(out bool fixedUIRotation) => fixedUIRotation = false;

    public Quaternion GetUIRotation()
    {
        Log.Error("Why is GetUIRotation being called?, we said fixedUIRotation = false");
        return Quaternion.Identity;
    }

    public Vector3 GetIdealUIPosition()
    {
        Transform eye = GameCamera.main.Transform;
        Vector3 level = (eye.Forward with { Y = 0 }).NormalisedOrZero();
        Vector3 direction = Rotation.AngleAxis(k_wayDown, eye.Right).Rotate(level);
        BodyPartCursor cursor = m_myPlayer!.GetBodyPartCursor(BPNode.CenterEye)!;
        int mask = cursor.GetRaycastLayerMask() & ~GameManager.Instance.GetAllUILayerMask();
        cursor.PerformRaycast(eye.Position, direction, cursor.GetDefaultMaxRayDistance(), mask, out CursorHit hit, out _);
        float ideal = cursor.GetIdealUIDistance();
        float distance = MathF.Min(ideal, MathF.Max(GameUtils.FindReadingDistance(ideal, UiStyle.k_smallText), k_seenWhole));
        if (distance > hit.Distance)
            distance = MathF.Max(hit.Distance - k_gapToWall, cursor.GetMinUIDistance());
        return eye.Position + direction * distance;
    }

    public override void ShowUI(SceneObject? window)
    {
        base.ShowUI(window);
        CancelAll();
        m_myModel.SetActive(m_areVisualsEnabled);
        m_currentState = AVATAR_STATES.AVATAR_SHOW_UI;
    }

    public bool IsShowingUI() => m_currentState == AVATAR_STATES.AVATAR_SHOW_UI;

    public void SetToIdle()
    {
        if (!this.IsAlive())
            return;
        m_currentState = AVATAR_STATES.AVATAR_IDLE;
        ReleaseUI();
        CancelAll();
        After(k_timeToHide, HideModel);
    }

    public override void SetVisualsEnabled(bool areEnabled)
    {
        m_areVisualsEnabled = areEnabled;
        base.SetVisualsEnabled(areEnabled);
        if (IsShowingUI())
            m_myModel.SetActive(areEnabled);
    }

    public void DestroyYourself() => SceneObject.Destroy();

    private void HideModel() => m_myModel.SetActive(false);

    public enum AVATAR_STATES { AVATAR_IDLE = 0, AVATAR_SHOW_UI = 1 }
}
