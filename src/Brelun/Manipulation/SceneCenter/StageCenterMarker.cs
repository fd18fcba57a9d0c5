/*
 * Switches the scene's centre marker between locked and unlocked, and passes moves on to its
 * Stage. SetOwner has to come before UnlockMarker or a drag, since both use the stage unchecked.
 * Unlocking creates a separate handle window that can move the stage too; locking or destroying
 * the marker removes it. The marker can also be dragged itself, and then the stage moves when it
 * is let go.
 */
namespace Brelun.Manipulation;

/// <summary>
/// Marks the centre of the scene. Unlocked, it shows a handle by which the user moves the whole stage.
/// </summary>
public sealed partial class StageCenterMarker : Component, I_InteractibleExtension, I_PointerHandler
{
    private InteractibleStage? m_myInteractible;
    private Stage? m_myStage;
    private SceneCenterGrabHandleWindow? m_grabHandle;
    private bool m_isBeingInteractedWith;

    [Authored] private SceneObject m_myGrid = null!;
    [Authored] private SceneObject m_lockedModel = null!;
    [Authored] private SceneObject m_unlockedModel = null!;
    [Authored] private SceneObject m_sceneCenterLabel = null!;
    [Authored] private Template m_grabHandlePrefab = null!;

    /// <summary>
    /// Looked up on first use and kept, so SetOwner works even before OnCreated has run.
    /// </summary>
    private InteractibleStage Interactible => m_myInteractible = m_myInteractible.OrNull() ?? Get<InteractibleStage>()!;

    protected override void OnCreated() => Interactible.RegisterExtension(this);

    protected override void OnDestroyed() => DestroyGrabHandle();

    public void SetOwner(Stage owningStage)
    {
        m_myStage = owningStage;
        Interactible.SetStage(owningStage);
    }

    public void LockMarker()
    {
        // The beacon may be missing; the marker is then locked all the same.
        Interactible.m_myBeacon.OrNull()?.Lock(0, null);
        m_lockedModel.SetActive(true);
        m_unlockedModel.SetActive(false);
        DestroyGrabHandle();
    }

    public void UnlockMarker(bool searchForFloorAtStart)
    {
        m_lockedModel.SetActive(false);
        m_unlockedModel.SetActive(true);
        // A second unlock without a lock between them would otherwise leave the old handle in the
        // world with nothing to remove it.
        if (m_grabHandle.IsAlive())
        {
            Log.Error("why did we already have a grab handle??");
            DestroyGrabHandle();
        }
        m_grabHandle = World.Instantiate(m_grabHandlePrefab).Get<SceneCenterGrabHandleWindow>()!;
        m_grabHandle.ConfigureWith(m_myStage!, searchForFloorAtStart);
    }

    /// <summary>
    /// The active disc is itself the state; no separate flag has to be kept in step with it.
    /// </summary>
    [Agreed]
    public bool IsLocked() => m_lockedModel.IsActive;
    public void SetGridVisibility(bool isVisible) => m_myGrid.SetActive(isVisible);
    public Vector3 GetMarkerPosition() => Transform.Position;
    public Vector3 GetMarkerHandlePosition() => m_grabHandle.OrNull()?.Transform.Position ?? GetMarkerPosition();
    /// <summary>
    /// True while either the marker or its handle is held, as both can move the stage.
    /// </summary>
    public bool IsBeingInteractedWith() => m_isBeingInteractedWith || m_grabHandle.OrNull() is { m_beingInteractedWith: true };
    /// <summary>
    /// The handle is made in the world without a parent, so it doesn't follow the stage unless
    /// told.
    /// </summary>
    public void StageHasMoved() => m_grabHandle.OrNull()?.AlignToStage();

    public void DestroyGrabHandle()
    {
        m_grabHandle.OrNull()?.SceneObject.Destroy();
        // Cleared so that a repeated call does nothing and the next unlock finds no old handle.
        m_grabHandle = null;
    }

    public void OnPointerEnter(BodyPartPointerEventData eventData) => m_sceneCenterLabel.SetActive(true);
    public void OnPointerExit(BodyPartPointerEventData eventData) => m_sceneCenterLabel.SetActive(false);
    public void OnPointerClick(BodyPartPointerEventData eventData) { }
    public void OnPointerDown(BodyPartPointerEventData eventData) { }
    public void OnPointerUp(BodyPartPointerEventData eventData) { }

    void I_InteractibleExtension.OnBeforeInteractionBeginLocal() => m_isBeingInteractedWith = true;

    /// <summary>Makes the place where the marker was let go the new centre; the marker itself returns to it.</summary>
    void I_InteractibleExtension.OnBeforeInteractionEndLocal()
    {
        // The flag falls only after the move, so IsBeingInteractedWith still answers true while
        // the stage is being moved.
        m_myStage!.MoveMarkerTo(Transform.Position, manualRotation: true, Transform.Rotation);
        m_isBeingInteractedWith = false;
    }
}
