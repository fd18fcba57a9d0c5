namespace Brelun.Physics;

/// <summary>In a player's hand, and out of it again.</summary>
public sealed partial class PhysicsComponent
{
    /// <summary>Metres a second from which on a thing let go is thrown. No hand is quite still, and balls would roll away from where they are put.</summary>
    private const float k_leastThrow = 0.08f;

    private bool m_isBeingInteractedWith;

    /// <summary>This peer's player holds it: word of an earlier hold that comes back late must not end this one.</summary>
    private bool m_isHeldHere;
    private bool m_networkObjectIsReady;

    /// <summary>Where it looked when it came, or was put down last; nowhere if it lay on its side.</summary>
    internal Vector3 Ahead { get; private set; }

    internal bool IsTempAsleep => m_tempSleeping && GetRigidBody().IsSleeping;

    void I_InteractibleExtension.OnBeforeInteractionBeginLocal()
    {
        m_isHeldHere = m_isBeingInteractedWith = true;
        SetIsKinematicState(force: false);
    }

    void I_InteractibleExtension.OnInteractionBegin()
    {
        HaveRide(SceneObject);
        m_isBeingInteractedWith = true;
        m_tempSleeping = false;
        SetIsKinematicState(force: false);
        m_pendingFixedUpdateOps.Reset();
        m_copiedMotion.Forget();
        if (!IsCenterOfMassSet)
            m_currentCenterOfMass = GetRigidBody().CenterOfMass;
    }

    /// <summary>Lets go of the body, which keeps the speed of the hand: so it is thrown.</summary>
    void I_InteractibleExtension.OnBeforeInteractionEndLocal()
    {
        m_isHeldHere = m_isBeingInteractedWith = false;
        NoteAhead();
        if (!m_myBody.IsAlive())
        {
            Log.Error("No rididbody @ OnBeforeInteractionEndLocal");
            return;
        }
        m_pendingFixedUpdateOps.Reset();
        SetIsKinematicState(force: false);
        bool isPutDown = m_myBody.Velocity.Length() < k_leastThrow;
        if (isPutDown || m_bodyConstraints != BodyConstraints.None)
            (m_myBody.Velocity, m_myBody.AngularVelocity) = (default, default);
        // Outside of play it stays where it is for now.
        if (isPutDown && GameSettings.Instance.OrNull()?.GetPlayModeEnabled() == true)
            FallStraight();
    }

    void I_InteractibleExtension.OnInteractionEnd()
    {
        m_isBeingInteractedWith = m_isHeldHere;
        if (m_isHeldHere)
            return;
        SetIsKinematicState(force: false);
        EvaluateCenterOfMassChange();
    }

    void I_InteractiblePlacementOverride.SetPosition(Vector3 localPosition)
    {
        if (IsPartOfGroup)
            Transform.LocalPosition = localPosition;
        else if (!IsTempAsleep)
            SetWorldPosition(Transform.ParentToWorld(localPosition));
    }

    void I_InteractiblePlacementOverride.SetRotation(Quaternion localRotation)
    {
        if (IsPartOfGroup)
            Transform.LocalRotation = localRotation;
        else if (!IsTempAsleep)
            SetWorldRotation(Transform.ParentToWorld(localRotation));
    }

    private void NoteAhead()
    {
        const float upright = 0.9f;
        Ahead = Transform.Up.Y > upright ? Transform.Forward : Vector3.Zero;
    }

    /// <summary>Lets the body move by itself, or not: held, frozen and unfinished things don't.</summary>
    private void SetIsKinematicState(bool force)
    {
        IsIdle = false;
        RigidBody body = GetRigidBody();
        body.IsInHand = m_isBeingInteractedWith;
        bool isKinematic = m_isBeingInteractedWith || m_isFrozen.Value || !m_networkObjectIsReady;
        if (body.IsKinematic == isKinematic && !force)
            return;
        bool staysAsleep = m_tempSleeping && (body.IsKinematic || body.IsSleeping);
        body.Constraints = isKinematic ? BodyConstraints.None : m_bodyConstraints;
        body.IsKinematic = isKinematic;
        body.CollisionQuality = isKinematic ? CollisionQuality.ContinuousSpeculative : m_collisionDetection.Value;
        if (!isKinematic && m_bodyConstraints != BodyConstraints.None && m_networkObjectIsReady)
            ResetInertiaTensor();
        if (staysAsleep)
            Sleep();
    }
}
