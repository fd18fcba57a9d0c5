namespace Brelun.Manipulation;

/// <summary>Moves a window by its grab bar. Hands find it only while one of them points at the bar.</summary>
public sealed class InteractibleWindowDragHandle : InteractibleWithGrabToggle, I_WindowMover
{
    /// <summary>Metres above the stage: no window stays lower.</summary>
    private const float k_minFloorHeight = 0.1f;

    private bool m_isBeingFocused;
    private bool m_isBeingInteractedWith;

    [Authored] public UIElementGrabHandle m_dragHandle = null!;

    /// <summary>The window turns to the user by itself.</summary>
    public bool m_tiltTowardsPlayer;

    public override bool IsNetworked => false;
    internal override bool CanStand => false;
    public override Transform GetBeaconParentTransform() => m_dragHandle.Transform;
    public bool IsBeingInteractedWith() => m_isBeingInteractedWith;

    internal static void AddTo(SceneObject window, UIElementGrabHandle bar, bool isTilted) => window.Add<InteractibleWindowDragHandle>(interactible =>
    {
        interactible.m_dragHandle = bar;
        interactible.m_tiltTowardsPlayer = !isTilted;
        interactible.m_scaleSupport = interactible.m_snappingSupport = false;
        interactible.m_BoundsType = BoundsType.Custom;
        interactible.m_CustomBounds = Bounds.FromSize(Vector3.Zero, new Vector3(UiStyle.k_grabBarWidth, UiStyle.k_grabBarHeight, UiStyle.k_windowThickness));
    });

    /// <summary>A hand holds the window until its next press, a finger or thumb as long as it presses.</summary>
    public bool TakeWith(BPNode bodyPart, float minimumDistance) =>
        BeginManualGrabWith(bodyPart, BodyPartManager.Instance.GetPrimaryBodypart(bodyPart) == bodyPart, minimumDistance);

    public void SetIsBeingFocused(bool isFocused)
    {
        m_isBeingFocused = isFocused;
        EvaluateOurEnabledState();
    }

    public void EvaluateOurEnabledState() => IsEnabled = m_isBeingFocused || m_isBeingInteractedWith;

    public override void LocalInteractionBegin(BPNode bodyPart, bool lockBeaconLocallyToo)
    {
        base.LocalInteractionBegin(bodyPart, lockBeaconLocallyToo);
        m_isBeingInteractedWith = true;
        EvaluateOurEnabledState();
    }

    public override void LocalInteractionEnd(BPNode bodyPart)
    {
        KeepAboveFloor();
        base.LocalInteractionEnd(bodyPart);
        m_isBeingInteractedWith = false;
        EvaluateOurEnabledState();
    }

    protected override void OnCreated()
    {
        // Nothing is in a window's way, and it must follow the hand without delay.
        m_transformWithRigidbody = m_hasMenu = false;
        base.OnCreated();
        m_dragHandle.SetDragInteractible(this);
        if (m_tiltTowardsPlayer)
            SceneObject.Add<InteractibleWindowLeveling>().InitializeWith(this);
        if (m_BoundsType == BoundsType.Custom && UIManager.Instance.OrNull()?.GetParentUITransformScale() is { } scale)
            m_CustomBounds = new Bounds(m_CustomBounds.Center * scale, m_CustomBounds.Extents * scale);
    }

    protected override void OnStart()
    {
        base.OnStart();
        EvaluateOurEnabledState();
    }

    /// <summary>Lifts the window above the floor. While the room changes there is none.</summary>
    private void KeepAboveFloor()
    {
        if (GameManager.Instance.OrNull()?.GetStage() is null)
            return;
        Vector3 onStage = GameUtils.WorldToStagePoint(Transform.Position);
        if (onStage.Y >= k_minFloorHeight)
            return;
        Vector3 lifted = GameUtils.StageToWorldPoint(onStage with { Y = k_minFloorHeight });
        LocalTranslateTo(Transform.WorldToParent(lifted));
    }
}
