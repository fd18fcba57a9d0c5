namespace Brelun.Physics;

/// <summary>Its motion on the other peers, and in saved scenes. Velocities are in the stage's frame there.</summary>
public sealed partial class PhysicsComponent
{
    private const string k_sleepingKey = "PHC_S";
    private const string k_velocityKey = "PHC_V";
    private const string k_angularVelocityKey = "PHC_AV";

    /// <summary>Physics steps until a loaded body can be put to sleep: one that gets its colliders wakes up.</summary>
    private const int k_stepsToSettle = 2;

    private PendingSavedState? m_pendingSavedState;
    private int m_stepsToSleep;
    private CopiedMotion m_copiedMotion = null!;

    bool I_DataStreamComponent.ReadyToWrite() => !m_isBeingInteractedWith && !IsPartOfGroup;

    void I_DataStreamComponent.OnDataStreamSerialize(StateWriter stream)
    {
        // As it is shown, not as the last physics step left it: steps and messages don't fall together.
        stream.Write(Transform.LocalPosition);
        stream.Write(Transform.LocalRotation);
        stream.Write(GameUtils.WorldToStageDirection(GetRigidBody().Velocity));
    }

    void I_DataStreamComponent.OnDataStreamSerialize(StateReader stream)
    {
        Vector3 position = stream.ReadVector3();
        Quaternion rotation = stream.ReadQuaternion();
        Vector3 velocity = GameUtils.StageToWorldDirection(stream.ReadVector3());
        if (IsPartOfGroup)
            return;
        if (!m_networkObjectIsReady)
        {
            // Newcomers hear but once of what lies still, often before it can move at all.
            Transform.SetLocalPose(position, rotation);
            m_copiedMotion.TakeRest(Transform.Position, Transform.Rotation, velocity);
            if (PlayerManager.Instance.GetLocalPlayer() is not { Age: > CopiedMotion.k_timeToArrive })
                m_copiedMotion.HurryToRest();
            return;
        }
        if (GetRigidBody().IsKinematic || m_tempSleeping)
        {
            m_copiedMotion.Forget();
            PosePlayback.Of(SceneObject).Add(position, rotation, stream.Age);
            return;
        }
        Get<PosePlayback>()?.Stop();
        m_copiedMotion.Compare(Transform.ParentToWorld(position), Transform.ParentToWorld(rotation), velocity, stream.Age);
    }

    /// <summary>Moves this copy to where another peer has put the object by hand.</summary>
    internal void MoveCopyTo(Pose local)
    {
        if (IsPartOfGroup)
        {
            Transform.SetLocalPose(local.Position, local.Rotation);
            return;
        }
        if (m_tempSleeping)
        {
            Transform.SetLocalPose(local.Position, local.Rotation);
            GetRigidBody().Sleep();
            return;
        }
        Vector3 position = Transform.ParentToWorld(local.Position);
        Quaternion rotation = Transform.ParentToWorld(local.Rotation);
        if (m_myInteractible.OrNull() is { IsLedPastOthers: true } led)
        {
            GetRigidBody().LeadTo(position, rotation, mayFly: !led.HeldWith.HasMenu);
            return;
        }
        SetWorldPosition(position);
        SetWorldRotation(rotation);
    }

    void I_SaveHook.SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        // What is only still for a while would hang in the air for ever.
        persistence.SaveData(k_sleepingKey, IsSleeping() && !m_tempSleeping && !GetRigidBody().IsWaiting ? 1 : 0);
        persistence.SaveData(k_velocityKey, GameUtils.WorldToStageDirection(GetVelocity()));
        persistence.SaveData(k_angularVelocityKey, GameUtils.WorldToStageDirection(GetAngularVelocity()));
    }

    void I_LoadHook.LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        object? sleeping = persistence.LoadData(k_sleepingKey), velocity = persistence.LoadData(k_velocityKey), spin = persistence.LoadData(k_angularVelocityKey);
        if (sleeping is null && velocity is null && spin is null)
            return;
        m_pendingSavedState = new PendingSavedState(sleeping is 1, velocity as Vector3? ?? default, spin as Vector3? ?? default);
        if (m_networkObjectIsReady)
            ApplySavedState();
    }

    private void ApplySavedState()
    {
        if (m_pendingSavedState is not { } state)
            return;
        m_pendingSavedState = null;
        IsIdle = false;
        if (state.m_wasSleeping)
        {
            Sleep();
            m_stepsToSleep = k_stepsToSettle;
            return;
        }
        m_pendingFixedUpdateOps.ApplyVelocity(GameUtils.StageToWorldDirection(state.m_localVelocity));
        m_pendingFixedUpdateOps.ApplyAngularVelocity(GameUtils.StageToWorldDirection(state.m_localAngularVelocity));
    }

    /// <summary>What slept in the air was carried by something that isn't there any more.</summary>
    private void SleepAsSaved()
    {
        if (GetRigidBody().TouchesAnything)
            Sleep();
        else
            WakeUp();
    }

    /// <summary>Motion from a saved scene, until the object is complete.</summary>
    private sealed class PendingSavedState(bool wasSleeping, Vector3 localVelocity, Vector3 localAngularVelocity)
    {
        public bool m_wasSleeping = wasSleeping;
        public readonly Vector3 m_localVelocity = localVelocity;
        public readonly Vector3 m_localAngularVelocity = localAngularVelocity;
    }
}
