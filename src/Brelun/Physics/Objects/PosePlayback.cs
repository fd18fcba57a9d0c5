namespace Brelun.Physics;

/// <summary>
/// Shows the motion of an object that another peer moves by hand as evenly as it was made, a moment later: messages come
/// in jerks, and some are lost. It acts only while there is something to show.
/// </summary>
public sealed class PosePlayback : Component
{
    /// <summary>Seconds: the time between two messages and a little more, so that one may be missing.</summary>
    private const float k_reserve = 0.08f;
    private const float k_timeBetweenMessages = 1 / 30f;
    private const double k_silence = 0.2;

    /// <summary>In order of time; the one before the present moment is the first.</summary>
    private readonly List<(double Time, Pose Pose)> m_poses = [];
    private float m_delay;

    /// <summary>The object's own, made when first asked for.</summary>
    public static PosePlayback Of(SceneObject sceneObject) =>
        sceneObject.Get<PosePlayback>() ?? sceneObject.Add<PosePlayback>(playback => playback.IsEnabled = false);

    /// <summary>Poses are within the parent.</summary>
    /// <param name="age">Seconds since the object was there.</param>
    public void Add(Vector3 position, Quaternion rotation, float age)
    {
        double time = World.Clock.Time - age;
        if (!IsEnabled)
        {
            m_poses.Add((time - k_timeBetweenMessages, new Pose(Transform.LocalPosition, Transform.LocalRotation)));
            m_delay = age + k_reserve;
            IsEnabled = true;
        }
        else if (time <= m_poses[^1].Time)
        {
            return;
        }
        m_poses.Add((time, new Pose(position, rotation)));
        m_delay = Scalar.Lerp(m_delay, age + k_reserve, 0.03f);
    }

    /// <summary>Somebody else decides from now on.</summary>
    public void Stop() => IsEnabled = false;

    protected override void OnFrame()
    {
        double now = World.Clock.Time - m_delay;
        while (m_poses.Count > 1 && m_poses[1].Time <= now)
            m_poses.RemoveAt(0);
        (double time, Pose pose) = m_poses[0];
        if (m_poses.Count > 1)
            pose = pose.LerpTo(m_poses[1].Pose, (float)((now - time) / (m_poses[1].Time - time)));
        Show(pose);
        if (m_poses.Count == 1 && now - time > k_silence)
            Stop();
    }

    protected override void OnDisabled() => m_poses.Clear();

    private void Show(Pose pose)
    {
        if (Get<PhysicsComponent>() is { } physics)
        {
            physics.MoveCopyTo(pose);
            return;
        }
        var interactible = Get<Interactible>();
        interactible?.TranslateTo(pose.Position);
        interactible?.RotateTo(pose.Rotation);
    }
}
