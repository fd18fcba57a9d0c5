namespace Brelun.Physics;

/// <summary>How it falls, rests and sleeps.</summary>
public sealed partial class PhysicsComponent
{
    private const float k_upEasing = 10, k_smallLean = 1e-4f;

    /// <summary>Metres a second squared of the weakest gravity that names a direction. Below, up is that of the room.</summary>
    private const float k_gravityWithDirection = 0.4f;

    /// <summary>Metres a second squared by which gravity must change to wake a sleeping body, which doesn't feel it.</summary>
    private const float k_gravityThatWakes = 0.05f;

    private Vector3 m_externalGravity;
    private Vector3 m_currentGravity;

    /// <summary>Tells when the object's gravity has changed, or how strongly it follows that.</summary>
    internal event Action? GravityChanged;
    private Vector3? m_gravityAsleep;
    private bool m_knowsGravity;

    /// <summary>Direction against gravity, smoothed, once somebody asked for it.</summary>
    private Vector3 m_up = Vector3.UnitY;
    private bool m_usesUp;

    private bool m_tempSleeping;
    private float m_tempSleepDuration;

    /// <summary>Others may stand where it comes to, once it is finished.</summary>
    private bool m_needsRoom;

    public void SetWorldPosition(Vector3 position)
    {
        m_pendingFixedUpdateOps.MovePosition(position);
        IsIdle = false;
    }

    public void SetWorldRotation(Quaternion rotation)
    {
        m_pendingFixedUpdateOps.MoveRotation(rotation);
        IsIdle = false;
    }

    /// <summary>Speed of the body; of a held object that of the hand.</summary>
    public Vector3 GetVelocity() => GetRigidBody().Velocity;
    public Vector3 GetAngularVelocity() => GetRigidBody().AngularVelocity;

    /// <summary>Sets the speed of the body. Inside a physics step only.</summary>
    public void SetVelocity_FixedUpdate(Vector3 velocity) => GetRigidBody().Velocity = velocity;

    public void SetAngularVelocity_FixedUpdate(Vector3 velocity) => GetRigidBody().AngularVelocity = velocity;

    /// <summary>Adds to the gravity of the coming physics step.</summary>
    public void ExternalGravityTick(Vector3 acceleration)
    {
        m_externalGravity += acceleration;
        IsIdle = false;
    }

    /// <summary>To be called when the room's gravity or the object's own intensity has changed.</summary>
    internal void NoteGravityChanged()
    {
        IsIdle = false;
        GravityChanged?.Invoke();
    }

    /// <summary>The gravity of the last step, with the object's own intensity.</summary>
    public Vector3 GetGravity() => m_currentGravity;

    public Vector3 GetUpDirection()
    {
        if (!m_usesUp)
            (m_usesUp, IsIdle) = (true, false);
        return m_up;
    }

    [Agreed] public Vector3 GetPhysicsWorldPosition() => GetRigidBody().Position;

    public bool IsSleeping() => GetRigidBody().IsSleeping;

    public void Sleep()
    {
        m_pendingFixedUpdateOps.Reset();
        GetRigidBody().Sleep();
    }

    public void WakeUp()
    {
        GetRigidBody().WakeUp();
        m_stepsToSleep = 0;
        if (m_pendingSavedState is not null)
            m_pendingSavedState.m_wasSleeping = false;
    }

    /// <summary>Holds the object where it is for a while, on every peer, so that edits outside of play mode stay as they are.</summary>
    public void PerformTempSleepLocal(float duration)
    {
        if (GetRigidBody().IsKinematic)
            return;
        if (m_myNetview.OrNull() is { } view)
            view.Call(nameof(TempSleepRPC), To.All, duration);
        else
            SleepFor(duration);
    }

    [RemoteCall]
    private void TempSleepRPC(float duration, Sender sender)
    {
        if (!IsKeptFrom(sender))
            SleepFor(duration);
    }

    private bool IsKeptFrom(Sender sender) => m_myInteractible.OrNull()?.IsKeptFrom(sender.PlayerNumber) == true;

    private void SleepFor(float duration)
    {
        if (!float.IsFinite(duration))
            return;
        (m_tempSleeping, IsIdle) = (true, false);
        m_tempSleepDuration = duration;
        Sleep();
    }

    /// <summary>Puts the object to a place at once, on every peer. A copy that only followed would stop at what is in between.</summary>
    internal void PutDownLocal(Pose place)
    {
        Vector3 position = GameUtils.WorldToStagePoint(place.Position);
        Quaternion rotation = GameUtils.WorldToStageRotation(place.Rotation);
        if (m_myNetview.OrNull() is { } view)
            view.Call(nameof(PutDownRPC), To.Others, position, rotation);
        PutDown(position, rotation);
    }

    bool I_StandsFree.HasRoom => !SightLine.TouchesOthers(SceneObject);

    public void FindRoom()
    {
        // It has no solid parts before.
        m_needsRoom = !m_networkObjectIsReady;
        Vector3 place = Transform.Position;
        if (!m_needsRoom)
            PuttingDown.StepAside(SceneObject);
        if (Transform.Position != place)
            PutDownLocal(new Pose(Transform.Position, Transform.Rotation));
    }

    [RemoteCall]
    private void PutDownRPC(Vector3 stagePosition, Quaternion stageRotation, Sender sender)
    {
        if (m_myNetview.OrNull()?.Owner?.Number == sender.PlayerNumber && !IsKeptFrom(sender) && stagePosition.IsFinite() && stageRotation.IsFinite())
            PutDown(stagePosition, stageRotation);
    }

    private void PutDown(Vector3 stagePosition, Quaternion stageRotation)
    {
        m_copiedMotion.Forget();
        // On a way that it was to go before, it would push what stands there.
        m_pendingFixedUpdateOps.Reset();
        Transform.SetPose(GameUtils.StageToWorldPoint(stagePosition), GameUtils.StageToWorldRotation(stageRotation));
        GetRigidBody().Halt();
        WakeUp();
        SceneObject.NotifyBelow("OnPutElsewhere");
    }

    protected override void OnFrame()
    {
        if (!m_tempSleeping)
            return;
        m_tempSleepDuration -= World.Clock.Delta;
        if (m_tempSleepDuration > 0)
            return;
        m_tempSleeping = false;
        GetRigidBody().WakeUp();
    }

    protected override void OnPhysicsStep()
    {
        if (IsPartOfGroup)
        {
            IsIdle = true;
            return;
        }
        m_pendingFixedUpdateOps.Operate();
        if (m_stepsToSleep > 0 && --m_stepsToSleep == 0)
            SleepAsSaved();
        bool isCopy = m_myNetview.OrNull() is { IsMine: false };
        if (isCopy)
            m_copiedMotion.Step();
        else
            m_copiedMotion.Forget();
        bool isSteady = m_externalGravity == Vector3.Zero & TakeGravity(World.Physics.Gravity + m_externalGravity);
        m_externalGravity = Vector3.Zero;
        // A copy that is put to sleep is still led to its place, which wakes it: it must not fall there.
        // Nor must what slept when it was saved, before it sleeps again.
        bool isHeld = m_isBeingInteractedWith || isCopy && m_tempSleeping || m_stepsToSleep > 0;
        GetRigidBody().SteadyPull = isHeld ? Vector3.Zero : m_currentGravity;
        IsIdle = isSteady && !isCopy && !m_tempSleeping && m_stepsToSleep == 0 && !m_pendingFixedUpdateOps.IsMoving;
    }

    /// <summary>Takes over the gravity of this step. Answers whether the next step would change nothing if it stays as it is.</summary>
    private bool TakeGravity(Vector3 gravity)
    {
        Vector3 before = m_currentGravity;
        m_currentGravity = m_currentGravityIntensity * gravity;
        WakeWhenGravityChanges(m_knowsGravity ? before : m_currentGravity);
        m_knowsGravity = true;
        if (before != m_currentGravity)
            GravityChanged?.Invoke();
        if (!m_usesUp)
            return true;
        Vector3 up = gravity.Length() > k_gravityWithDirection ? -gravity.NormalisedOrZero() : Vector3.UnitY;
        bool isUpright = Vector3.Distance(m_up, up) < k_smallLean;
        m_up = isUpright ? up : m_up.LerpTo(up, World.Clock.Delta * k_upEasing);
        return isUpright;
    }

    private void WakeWhenGravityChanges(Vector3 before)
    {
        if (m_tempSleeping || !GetRigidBody().IsSleeping)
            m_gravityAsleep = null;
        else if (Vector3.Distance(m_gravityAsleep ??= before, m_currentGravity) > k_gravityThatWakes)
            GetRigidBody().WakeUp();
    }
}
