namespace Brelun.UI;

/// <summary>Keeps a piece of interface at a place beside what it follows. The user may put it elsewhere by hand.</summary>
[FrameOrder(FrameOrder.Windows)]
public class UIAttachment : Component, I_InteractibleExtension
{
    private Transform? m_attachmentTransform;
    private Vector3 m_localPositionOffset;
    private Quaternion m_localRotationOffset = Quaternion.Identity;
    private Quaternion m_followedRotation = Quaternion.Identity;
    private I_WindowMover? m_mover;
    private bool m_beingTransformedByHandle;

    private Transform? Followed => m_attachmentTransform is { } followed && followed.SceneObject.IsAlive() ? followed : null;

    protected override void OnCreated()
    {
        m_mover = Get<I_WindowMover>();
        if (!m_mover.IsAlive())
            Log.Error("No interactible on UIAttachment?");
        m_mover.OrNull()?.RegisterExtension(this);
    }

    protected override void OnFrame()
    {
        if (!m_beingTransformedByHandle && Followed is { } followed)
            Follow(followed);
    }

    protected override void OnDestroyed() => m_mover.OrNull()?.UnRegisterExtension(this);

    public void SetAttachmentTransform(Transform? transform)
    {
        m_attachmentTransform = transform;
        ApplyOffset();
    }

    /// <summary>Where it stands as seen from what it follows.</summary>
    protected void SetOffset(Vector3 position, Quaternion rotation)
    {
        m_localPositionOffset = position;
        m_localRotationOffset = rotation;
        ApplyOffset();
    }

    /// <summary>Moves the window as if the user had put it there.</summary>
    protected void MoveTo(Pose place)
    {
        Transform.SetPose(place.Position, place.Rotation);
        OnBeforeInteractionEndLocal();
    }

    /// <summary>Follows nothing, and forgets where the user has put it.</summary>
    public void ResetAttachment()
    {
        m_beingTransformedByHandle = false;
        m_localPositionOffset = Vector3.Zero;
        m_localRotationOffset = Quaternion.Identity;
        m_attachmentTransform = null;
    }

    public virtual void ScaleTo(float newScale, float deltaScale) { }
    public virtual void OnInteractionBegin() { }
    public virtual void OnInteractionEnd() { }

    public virtual void OnBeforeInteractionBeginLocal() => m_beingTransformedByHandle = Followed is not null;

    public virtual void OnBeforeInteractionEndLocal()
    {
        if (Followed is not { } followed)
            return;
        m_localPositionOffset = followed.ToLocalPoint(Transform.Position);
        m_followedRotation = followed.Rotation;
        m_localRotationOffset = followed.Rotation.Inverse() * Transform.Rotation;
        m_beingTransformedByHandle = false;
    }

    private void ApplyOffset()
    {
        if (Followed is not { } followed)
            return;
        m_followedRotation = followed.Rotation;
        Transform.SetPose(followed.ToWorldPoint(m_localPositionOffset), followed.Rotation * m_localRotationOffset);
    }

    /// <summary>Goes along with what is followed, and turns as it does, but may tilt towards the user by itself.</summary>
    private void Follow(Transform followed)
    {
        Transform.Position = followed.ToWorldPoint(m_localPositionOffset);
        if (followed.Rotation == m_followedRotation)
            return;
        Transform.Rotation = followed.Rotation * m_followedRotation.Inverse() * Transform.Rotation;
        m_followedRotation = followed.Rotation;
    }
}
