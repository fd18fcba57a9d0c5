namespace Brelun.Physics;

/// <summary>
/// Shows the motion of an object that another peer moves by hand as evenly as it was made, a moment later: messages come
/// in jerks, and some are lost. It acts only while there is something to show.
/// </summary>
public sealed class PosePlayback : Component
{
    /// <summary>Seconds by which motion is shown later: the time between two messages and a little more, so that one may be missing.</summary>
    private const float k_reserve = 0.08f;
    private const float k_timeBetweenMessages = 1 / 30f;
    private const float k_silence = 0.2f;
    private const float k_shortest = 0.001f;

    /// <summary>Seconds that what is held goes straight on when several messages in a row are missing.</summary>
    private const float k_longestGuess = 0.07f;

    /// <summary>Places that it goes through in order of time; the one before the present moment is the first.</summary>
    private readonly List<(double Time, Pose Pose)> m_poses = [];
    private float m_delay;

    /// <summary>Metres a second, between the two poses that were shown last.</summary>
    private Vector3 m_velocity;

    /// <summary>The speed with which it would go on: what has just begun to move may have been put somewhere, and stays there.</summary>
    private Vector3 m_steadyVelocity;

    /// <summary>The object's own, made when first asked for.</summary>
    public static PosePlayback Of(SceneObject sceneObject) =>
        sceneObject.Get<PosePlayback>() ?? sceneObject.Add<PosePlayback>(playback => playback.IsEnabled = false);

    /// <summary>Adds a pose, given within the parent.</summary>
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
        else if (time == m_poses[^1].Time)
        {
            return;
        }
        // A new owner may be nearer, or have another clock: what comes later is newer all the same.
        time = Math.Max(time, m_poses[^1].Time + k_shortest);
        m_poses.Add((time, new Pose(position, rotation)));
        m_delay = Scalar.Lerp(m_delay, age + k_reserve, 0.03f);
    }

    /// <summary>Shows the last pose at once.</summary>
    public void Finish()
    {
        if (!IsEnabled)
            return;
        Show(m_poses[^1].Pose);
        Stop();
    }

    /// <summary>Stops showing poses: somebody else decides from now on where the object is.</summary>
    public void Stop() => IsEnabled = false;

    protected override void OnFrame()
    {
        double now = World.Clock.Time - m_delay;
        while (m_poses.Count > 1 && m_poses[1].Time <= now)
        {
            Vector3 velocity = (m_poses[1].Pose.Position - m_poses[0].Pose.Position) / MathF.Max((float)(m_poses[1].Time - m_poses[0].Time), k_timeBetweenMessages);
            m_steadyVelocity = Vector3.Zero.MoveTowards(velocity, m_velocity.Length());
            m_velocity = velocity;
            m_poses.RemoveAt(0);
        }
        (double time, Pose pose) = m_poses[0];
        if (m_poses.Count > 1)
            pose = pose.LerpTo(m_poses[1].Pose, (float)((now - time) / (m_poses[1].Time - time)));
        else if (Get<PhysicsComponent>()?.GetRigidBody().IsKinematic != false)
            pose = pose with { Position = pose.Position + m_steadyVelocity * Guess((float)(now - time)) };
        Show(pose);
        if (m_poses.Count == 1 && now - time > k_silence)
            Stop();
    }

    protected override void OnDisabled()
    {
        m_poses.Clear();
        m_velocity = m_steadyVelocity = default;
    }

    /// <summary>Seconds that the object is shown ahead of the last message. Without another one it comes back there, and rests.</summary>
    private static float Guess(float silence) => MathF.Max(k_longestGuess - MathF.Abs(silence - k_longestGuess), 0);

    private void Show(Pose pose)
    {
        if (Get<PhysicsComponent>() is { } physics)
        {
            physics.MoveCopyTo(pose);
            return;
        }
        if (Get<Interactible>() is not { } interactible)
            return;
        interactible.TranslateTo(pose.Position);
        interactible.RotateTo(pose.Rotation);
        if (interactible.IsLedPastOthers)
            Get<RigidBody>()?.LeadTo(Transform.ParentToWorld(pose.Position), Transform.ParentToWorld(pose.Rotation), mayFly: false);
    }
}
