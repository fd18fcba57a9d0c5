/*
 * Keeps this player's body parts in one slot per node and hands calls on to the part in the slot
 * asked for. On the local copy, MakeBodyParts fills sight and both hands, BindBodyParts then makes
 * this player their owner, ChooseActiveBodyParts switches between hands and gaze in each frame,
 * and ReleaseBodyParts empties the slots at the end. On copies of other users those three slots
 * stay null. Further nodes are filled and emptied through AddVirtualBodyPart and RemoveBodyPart.
 */
namespace Brelun.Sharing;

public sealed partial class Player
{
    /// <summary>
    /// Indexed by the node's number, so a node must lie below BPNode.Count, or the access throws.
    /// Null marks a free slot.
    /// </summary>
    private readonly BodyPart?[] m_bodyPartArray = new BodyPart?[(int)BPNode.Count];
    private bool m_usesSightCursor;
    private bool m_usesHandCursors;

    [Authored] private Template m_handBodyPartControllerPrefab = null!;
    /// <summary>
    /// Set by the template on each copy, while the CenterEye slot points to it only on the local
    /// one. The gaze methods read this field and so don't depend on the slot.
    /// </summary>
    [Authored] private BodyPart m_sightPart = null!;

    public BodyPart? GetBodyPart(BPNode node) => m_bodyPartArray[(int)node];
    /// <summary>
    /// An empty slot gives null and an error in the log; GetBodyPart gives null silently.
    /// </summary>
    public BodyPartCursor? GetBodyPartCursor(BPNode node) => FindOrLog(node, "invalid part ")?.GetCursor();

    /// <summary>The round menu on that hand, if it shows one.</summary>
    public HandUIWindow? GetBodyPartCHUI(BPNode node) => GetBodyPart(node)?.GetHandUI()?.GetCHUI();

    public bool IsBodyPartActive(BPNode node) => FindOrLog(node, "invalid part ") is { } part && part.GetActiveState();

    public void GetGaze(out Vector3 origin, out Vector3 direction)
    {
        BodyPartCursor gaze = m_sightPart.GetCursor();
        origin = gaze.GetCursorOrigin();
        direction = gaze.GetCursorDirection();
    }

    [Agreed]
    public Vector3 GetGazePosition() => m_sightPart.GetCursor().GetCursorPosition();

    /// <summary>Where the user looks, moved along the view by <paramref name="distanceModifier"/>.</summary>
    public Vector3 GetGazeFixationPoint(float maxDistance, float distanceModifier)
    {
        // Without eye tracking the sight cursor chooses the point, and both parameters go unused.
        if (!BodyPartManager.Instance.SupportsEyeTracking())
            return m_sightPart.GetCursor().FindSuitableUIPosition(1, 0);
        Transform eye = GameCamera.main.Transform;
        if (!BodyPartManager.Instance.GetEyesFixationPoint(out Vector3 fixation))
            return eye.Position + eye.Forward;
        // The point is returned as tracked: maxDistance limits it only when there is a modifier.
        if (distanceModifier == 0)
            return fixation;
        Vector3 way = fixation - eye.Position;
        // With the point 2 away, a modifier of -0.3 and a maxDistance of 1.5, 1.7 is cut to 1.5; a
        // modifier of -1.8 gives 0.2, raised to 0.5. A maxDistance below 0.5 makes Math.Clamp
        // throw.
        return eye.Position + way.NormalisedOrZero() * Math.Clamp(way.Length() + distanceModifier, 0.5f, maxDistance);
    }

    /// <summary>Puts a body part into a free slot. Sight and hands stay as they are.</summary>
    public void AddVirtualBodyPart(BodyPart? bodyPart, BPNode node)
    {
        if (bodyPart is null)
        {
            Log.Error("can't add null bodypart, if you want to remove use RemoveBodyPart");
            return;
        }
        if (IsFixed(node))
        {
            Log.Error($"You are not allowed to modify bodypart: {node}");
            return;
        }
        m_bodyPartArray[(int)node] = bodyPart;
        bodyPart.SceneObject.Name = $"BodyPart: {node}";
        bodyPart.SceneObject.SetParent(SceneObject);
        bodyPart.SetOwningPlayer(this, node, true);
    }

    public void RemoveBodyPart(BPNode node)
    {
        if (IsFixed(node))
        {
            Log.Error($"You are not allowed to remove bodypart: {node}");
            return;
        }
        if (FindOrLog(node, "We didn't have a bodypart in node: ") is not { } part)
            return;
        // The part loses its owner and parent before the slot is cleared. Its object isn't
        // destroyed here.
        part.SetOwningPlayer(null, node, true);
        part.SceneObject.SetParent(null);
        m_bodyPartArray[(int)node] = null;
    }

    public void LocalInteractionBegin(BPNode node, Interactible interactible) => GetBodyPart(node)?.LocalPlayerInteractionBegin(interactible);
    public void LocalInteractionEnd(BPNode node, Interactible interactible) => GetBodyPart(node)?.LocalPlayerInteractionEnd(interactible);
    public void EngageTractorBeam(BPNode node, Vector3 worldTarget) => FindOrLog(node, "bodypart was null ")?.EngageTractorBeam(worldTarget);
    public void TractorBeamShouldPlaySound(BPNode node, bool shouldPlay) => FindOrLog(node, "bodypart was null ")?.TractorBeamShouldPlaySound(shouldPlay);
    [Agreed]
    public void ChangeTractorBeamColor(BPNode node, bool useDefault) => GetBodyPart(node)?.ChangeTractorBeamColor(useDefault);
    /// <summary>
    /// An empty slot counts as not engaged, which lets EndTractorBeam use the part without a null
    /// check of its own.
    /// </summary>
    public bool IsTractorBeamEngaged(BPNode node) => GetBodyPart(node)?.IsTractorBeamEngaged() ?? false;

    public void EndTractorBeam(BPNode node)
    {
        if (IsTractorBeamEngaged(node))
            GetBodyPart(node)!.EndTractorBeam();
    }

    public void PhysicsObjectSpawningAt(Vector3 worldPosition)
    {
        GetBodyPart(BPNode.LeftHand)?.PhysicsObjectSpawningAt(worldPosition);
        GetBodyPart(BPNode.RightHand)?.PhysicsObjectSpawningAt(worldPosition);
    }

    public void ShowHandUI(SceneObject? window, BPNode node) => GetBodyPart(node)?.ShowHandUI(window);

    /// <summary>
    /// Has to run before BindBodyParts, which skips empty slots: OnCreated calls this, OnStart the
    /// other.
    /// </summary>
    private void MakeBodyParts()
    {
        BodyPartManager devices = BodyPartManager.Instance;
        m_bodyPartArray[(int)BPNode.RightHand] = MakeHand("Right hand bodypart controller");
        m_bodyPartArray[(int)BPNode.LeftHand] = MakeHand("Left hand bodypart controller");
        m_bodyPartArray[(int)BPNode.CenterEye] = m_sightPart;
        m_usesSightCursor = devices.GetEditHandUIPrefabFor(BPNode.CenterEye) is not null;
        // A prefab for either hand is enough to let both hands take part.
        m_usesHandCursors = devices.GetEditHandUIPrefabFor(BPNode.RightHand) is not null || devices.GetEditHandUIPrefabFor(BPNode.LeftHand) is not null;
    }

    private BodyPart MakeHand(string name)
    {
        SceneObject hand = World.Instantiate(m_handBodyPartControllerPrefab, SceneObject);
        hand.Name = name;
        // The hand template must carry a BodyPart, since ChooseActiveBodyParts takes both hand
        // slots as filled.
        return hand.Get<BodyPart>()!;
    }

    private void BindBodyParts()
    {
        for (int i = 0; i < m_bodyPartArray.Length; i++)
            m_bodyPartArray[i]?.SetOwningPlayer(this, (BPNode)i, true);
    }

    private void ReleaseBodyParts()
    {
        for (int i = 0; i < m_bodyPartArray.Length; i++)
        {
            // The owner is cleared while the slot still leads to the part.
            m_bodyPartArray[i]?.SetOwningPlayer(null, (BPNode)i, true);
            m_bodyPartArray[i] = null;
        }
    }

    /// <summary>Lets the gaze pointer step in while no hand is there.</summary>
    private void ChooseActiveBodyParts()
    {
        bool right = m_usesHandCursors && BodyPartManager.Instance.IsBodyPartActive(BPNode.RightHand);
        bool left = m_usesHandCursors && BodyPartManager.Instance.IsBodyPartActive(BPNode.LeftHand);
        GetBodyPart(BPNode.RightHand)!.SetActiveState(right);
        GetBodyPart(BPNode.LeftHand)!.SetActiveState(left);
        // One active hand is enough to switch the gaze off. With no hand and no sight cursor
        // neither branch runs, and the sight part keeps its last state.
        if (right || left)
        {
            m_sightPart.SetActiveState(false);
            m_sightPart.DisabledUpdate();
        }
        else if (m_usesSightCursor)
        {
            m_sightPart.SetActiveState(true);
        }
    }

    private BodyPart? FindOrLog(BPNode node, string message)
    {
        BodyPart? part = GetBodyPart(node);
        if (part is null)
            Log.Error(message + node);
        return part;
    }

    /// <summary>
    /// Nodes whose slots MakeBodyParts fills and the code above relies on, so callers can neither
    /// replace nor remove them.
    /// </summary>
    private static bool IsFixed(BPNode node) => node is BPNode.CenterEye or BPNode.LeftHand or BPNode.RightHand;
}
