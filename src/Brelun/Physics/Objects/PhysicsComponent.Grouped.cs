namespace Brelun.Physics;

/// <summary>In a group it is a fixed part of the whole: its body rests, and its colliders belong to the group's.</summary>
public sealed partial class PhysicsComponent
{
    internal bool IsPartOfGroup => !GetRigidBody().IsEnabled;

    /// <summary>Called when it has joined or left a group.</summary>
    internal void GroupChanged()
    {
        bool isPart = m_myNetworkObject.OrNull()?.GetParent() is GroupController;
        if (isPart == IsPartOfGroup)
            return;
        IsIdle = false;
        m_pendingFixedUpdateOps.Reset();
        m_copiedMotion.Forget();
        m_pendingSavedState = null;
        GetRigidBody().IsEnabled = !isPart;
        (m_myBody!.Velocity, m_myBody.AngularVelocity) = (default, default);
    }
}
