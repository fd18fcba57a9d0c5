using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// Lets the view follow the toy that the user drives, or shows what a camera on the toy sees. The head stays where it
/// is, and has the view back when it ends.
/// </summary>
[FrameOrder(FrameOrder.Views)]
public sealed class AutoFollowCamera : Singleton<AutoFollowCamera>, I_PoseProvider
{
    /// <summary>Seconds that the camera takes from one view to the next.</summary>
    private const float k_changeTime = 0.7f;

    /// <summary>Degrees that the view turns while the mouse goes as far as the window is high.</summary>
    private const float k_lookingTurn = 150;

    /// <summary>How fast the view turns back behind the toy once the mouse lets go: a share in a second.</summary>
    private const float k_lookingBack = 5;

    /// <summary>How far the camera is from the toy, in sizes of the toy.</summary>
    private const float k_distance = 6;

    private SceneObject? m_toy;
    private FollowingView? m_following;
    private I_ToyView? m_view;

    /// <summary>The toy whose view <see cref="m_view"/> is.</summary>
    private SceneObject? m_viewed;
    private Pose m_from;
    private float m_fromFieldOfView;
    private float m_changed = 1;
    private Pose m_pose;
    private Vector2 m_look;
    private bool m_isTurned;

    private Camera m_camera = null!;
    private TrackedPoseDriver m_driver = null!;
    private float m_ownFieldOfView, m_ownNear;

    /// <summary>The view is not that of the head.</summary>
    public bool IsAway { get; private set; }

    /// <summary>The toy that the user drives.</summary>
    internal SceneObject? Toy => m_toy.OrNull();

    /// <summary>The camera is on its way from one view to another.</summary>
    internal bool IsOnWay => m_changed < 1;

    /// <summary>Where the user looks from.</summary>
    internal static Pose FindEyes(World world) =>
        world.Single<AutoFollowCamera>()?.m_driver.PoseProvider.OrNull() is { } provider && provider.GetPoseFromProvider(out Pose eyes) != PoseParts.None
            ? eyes
            : world.Xr.Rig.Head;

    protected override void OnCreated()
    {
        m_camera = Get<Camera>()!;
        m_driver = Get<TrackedPoseDriver>()!;
    }

    /// <summary>Turns the view while the mouse is moved, for as long as this is called.</summary>
    /// <param name="way">Of the mouse, in heights of the window.</param>
    internal void Look(Vector2 way)
    {
        m_look += way * k_lookingTurn;
        m_look.Y = Math.Clamp(m_look.Y, -80, 80);
        m_isTurned = true;
    }

    /// <summary>Shows the toy where it was put at once: on the way there, the camera would go through tables and walls.</summary>
    internal void GoToToy()
    {
        ChooseView()?.StartAnew();
        m_changed = 1;
    }

    public PoseParts GetPoseFromProvider(out Pose pose)
    {
        pose = m_pose;
        return PoseParts.Position | PoseParts.Rotation;
    }

    protected override void OnLateFrame()
    {
        I_ToyView? view = ChooseView();
        if (view is null && !IsAway)
            return;
        float delta = World.Clock.FrameDelta;
        if (!IsAway)
            Leave();
        if (view != m_view)
        {
            m_changed = LeadsThroughToy(view) ? 1 : 0;
            (m_view, m_viewed, m_from, m_fromFieldOfView) = (view, m_toy, m_pose, m_camera.FieldOfView);
        }
        m_changed = MathF.Min(m_changed + delta / k_changeTime, 1);
        if (!m_isTurned)
            m_look = Vector2.Lerp(m_look, Vector2.Zero, Scalar.Clamp01(k_lookingBack * delta));
        m_isTurned = false;

        Pose goal = view?.Find(m_look, delta) ?? FindOwnView();
        float share = Scalar.Ease(m_changed);
        m_pose = m_from.LerpTo(goal, share);
        m_camera.FieldOfView = Scalar.Lerp(m_fromFieldOfView, view?.FieldOfView ?? m_ownFieldOfView, share);
        m_camera.Near = view?.Near ?? m_ownNear;
        Transform.SetLocalPose(m_pose.Position, m_pose.Rotation);
        if (view is null && m_changed == 1)
            Return();
    }

    /// <summary>
    /// Whether the camera's way leads through the toy, from one of its views to the next or out of its cockpit: one
    /// would see heads and sliced wings.
    /// </summary>
    private bool LeadsThroughToy(I_ToyView? next) => m_view.IsAlive() && (next is null ? m_view.Near is not null : m_toy == m_viewed);

    private void Leave()
    {
        IsAway = true;
        m_pose = new Pose(Transform.LocalPosition, Transform.LocalRotation);
        (m_ownFieldOfView, m_ownNear) = (m_camera.FieldOfView, m_camera.Near);
        m_driver.PoseProvider = this;
    }

    private void Return()
    {
        IsAway = false;
        m_look = Vector2.Zero;
        m_driver.PoseProvider = GameCamera.Instance.Stabilizer;
        World.NotifyAll("OnViewReturned");
    }

    private Pose FindOwnView()
    {
        Pose view = World.Xr.Rig.Head;
        GameCamera.Instance.Stabilizer?.GetPoseFromProvider(out view);
        return view;
    }

    private I_ToyView? ChooseView()
    {
        SceneObject? toy = GameManager.Instance.m_localConnectedToy.OrNull();
        if (toy != m_toy)
            (m_toy, m_following) = (toy, toy is null ? null : new FollowingView(toy));
        if (toy is null)
            return null;
        if (toy.Get<I_HasToyViews>()?.View is { } own)
            return own;
        if (toy.UnturnedColliderBounds(Collider.s_isSolid) is { } solid)
            m_following!.Distance = solid.Extents.Length() * k_distance;
        return m_following;
    }
}
