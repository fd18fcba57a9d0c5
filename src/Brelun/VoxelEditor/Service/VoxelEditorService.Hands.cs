/*
 * Turns what a hand's tracker reports into that hand's entry in m_cursorDataMap and into calls to
 * its current operator. InterfaceCursorReport stores the input type and the ray from which
 * UpdateCursor later places the brush; buttons and motion controllers meet in Press and Release,
 * which share m_actionActive. Through OperatorStarted and OperatorStopped the other hands are
 * suspended and freed again. The map is indexed without a check, so a body part needs its entry
 * before its first report.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>What the hands' trackers report. Only one hand works on the model at a time.</summary>
public sealed partial class VoxelEditorService : I_BeaconTrackerListener, HandUIWindow.I_HandUIWindowEvents
{
    private bool m_ignoringTriggerValues;
    /// <summary>
    /// Null while no pick is awaited. The first press that gets through takes it, and
    /// SwitchEditMode drops it.
    /// </summary>
    private Action<Colour>? m_colourWanted;

    /// <summary>Lets any press count as a full one.</summary>
    public void SetIgnoreTrigger(bool isIgnored) => m_ignoringTriggerValues = isIgnored;

    public bool FreeToOperate() => !m_isVolumeBeingOperated;

    /// <summary>
    /// Suspends the other hands until OperatorStopped is called for the same body part; until then
    /// FreeToOperate answers false.
    /// </summary>
    public void OperatorStarted(BPNode bodyPart)
    {
        m_isVolumeBeingOperated = true;
        foreach ((BPNode node, BodyPartCursorData data) in m_cursorDataMap)
            data.SetSuspended(node != bodyPart);
        m_cursorDataMap[bodyPart].SetIsOperating(true);
    }

    public void OperatorStopped(BPNode bodyPart)
    {
        m_isVolumeBeingOperated = false;
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.SetSuspended(false);
        m_cursorDataMap[bodyPart].SetIsOperating(false);
    }

    /// <summary>
    /// Reaches the current operator of each hand, not the rest of m_operators. That is why
    /// SwitchEditMode cancels before it puts another operator in its place.
    /// </summary>
    public void CancelAllOperators()
    {
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.m_currentOperator.CancelOperation();
    }

    /// <summary>Tells what a hand has changed: the cursor of a game controller then goes on by itself in the stroke's direction.</summary>
    public void OperatorPerformedOperationAt(BPNode bodyPart, VoxelPoint point, bool additive)
    {
        if (m_cursorDataMap[bodyPart].m_inputType != BPInputType.Gamepad || EditedVolume is not { } volume)
            return;
        // From the voxel edited last to this one. It must be read before SetLastEditedVoxel
        // overwrites the old point.
        Vector3 way = point.ToFloatVector() - volume.GetLastEditedVoxel().ToFloatVector();
        volume.SetLastEditedVoxel(point);
        // The same voxel twice gives no direction, and normalizing a zero vector would yield NaN.
        if (way == Vector3.Zero)
            return;
        // One voxel further along the stroke: after (4, 2, 2) and then (5, 2, 2) the cursor goes
        // on to (6, 2, 2). If that lies outside the model, the cursor stays where it is.
        var next = new VoxelPoint(point.ToFloatVector() + Vector3.Normalize(way));
        Vector3 place = volume.GetVoxelWorldPosition(next.X, next.Y, next.Z);
        if (volume.PointWithinVolume(place))
            m_standardControllerCursorLocalPos = place - volume.Transform.Position;
    }

    /// <summary>
    /// The input type stored here decides which of the press handlers below acts for this hand, and
    /// how UpdateCursor finds the place of its cursor.
    /// </summary>
    public void InterfaceCursorReport(BodyPartCursor cursor, BPNode bodyPart, BPInputType inputType)
    {
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        data.m_inputType = inputType;
        data.m_isLedByMouse = m_mouse.IsLeading && bodyPart != BPNode.CenterEye;
        data.m_handPosition = cursor.Transform.Position;
        (data.m_cursorDirection, data.m_cursorOrigin, data.m_cursorUp) = (cursor.GetCursorDirection(), cursor.GetCursorOrigin(), cursor.GetCursorUp());
        // A finger cursor replaces the ray just stored, unless the mouse leads the hand. If no
        // drawing pose can be had, the cursor's own ray stays.
        if (!data.m_isLedByMouse && cursor.GetUsesFingerCursor()
            && BodyPartManager.Instance.GetCursorForHandDrawing(bodyPart, out Quaternion rotation, out Vector3 origin))
            (data.m_cursorDirection, data.m_cursorOrigin, data.m_cursorUp) = (rotation.Rotate(Vector3.UnitZ), origin, rotation.Rotate(Vector3.UnitY));
        data.m_brushDistanceForDrawing = cursor.GetBrushDistanceForDrawing();
        // The brush's orientation is relative to the hand, so it is multiplied on the right: first
        // it turns the brush, then the hand's rotation turns the result into the room.
        data.m_brushModelRotation = Rotation.LookRotation(data.m_cursorDirection, data.m_cursorUp) * Brush.Orientation;
        if (Brush.Snaps && EditedVolume is { } volume)
            data.m_brushModelRotation = BrushSnap.ToModel(volume.Transform.Rotation, data.m_brushModelRotation);
        // A stroke may cross the window.
        data.m_cursorOnUI = !data.m_isLedByMouse && cursor.IsInteractibleUILayerHit() && !data.m_actionActive && !IsShowingPreviewShape();
        data.m_cursorHitPos = cursor.GetCursorPosition();
    }

    public void InterfaceActionButtonDown(BPNode bodyPart)
    {
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        // Motion controllers report through InterfaceActionActive instead; taking both would start
        // a stroke twice. A button has no strength, so it counts as 1.
        if (data.m_inputType != BPInputType.MotionControl)
            Press(bodyPart, data, 1);
    }

    public void InterfaceActionButtonUp(BPNode bodyPart)
    {
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        if (data.m_inputType == BPInputType.MotionControl || !data.m_actionActive)
            return;
        data.SetActionPressIntensity(0);
        Release(data);
    }

    /// <summary>Called by motion controllers to tell how hard they are pressed.</summary>
    public void InterfaceActionActive(BPNode bodyPart, float strength)
    {
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        if (data.m_inputType != BPInputType.MotionControl)
            return;
        // Reports of 0.2, 0.6 and 0 give one ActionButtonDown, two intensities and one
        // ActionButtonUp, since m_actionActive remembers the press between them.
        if (strength > 0)
            Press(bodyPart, data, m_ignoringTriggerValues ? 1 : strength);
        else
            Release(data);
    }

    public void InterfaceTransformingBeacon(bool isBeingTransformed, BPNode bodyPart)
    {
        if (EditedVolume is null)
            return;
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        m_isBeingTransformed = isBeingTransformed;
        // A stroke cannot go on while the model moves under it, so it is cancelled before the hand
        // is marked as transforming.
        if (isBeingTransformed && data.m_isOperating)
        {
            PlayCursorBeepSound(bodyPart);
            data.m_currentOperator.CancelOperation();
        }
        data.SetIsTransforming(isBeingTransformed);
        // The hand may hold something other than the edited model, which then has not changed.
        if (BeaconTrackerManager.Instance.FindTracker(bodyPart)?.GetTrackedBeacon() != m_model?.Beacon)
            return;
        // Taking hold clears the flag; letting go does "and true", which leaves it as it was.
        m_model!.Controller.HangsByChance &= !isBeingTransformed;
        ModelChanged.Run();
    }

    public void InterfaceFocusStart(Beacon beacon, BPNode bodyPart) => NoteFocus(beacon, bodyPart, true);
    public void InterfaceFocusEnd(Beacon beacon, BPNode bodyPart) => NoteFocus(beacon, bodyPart, false);

    public void InterfaceEnabledStateChanged(BPNode bodyPart, bool isActive)
    {
        BodyPartCursorData data = m_cursorDataMap[bodyPart];
        // No release will come from a lost hand, so its operation is ended here, before the hand
        // is made inactive.
        if (!isActive && data.m_currentOperator.IsOperating())
        {
            Log.Warning("Bodypart lost while operating, cancelling that");
            data.m_currentOperator.CancelOperation();
        }
        data.SetActive(isActive);
    }

    public void OnBeforeShowPage(HandUIWindow theWindow) => theWindow.SetTitle(m_tool.Title);

    private void NoteFocus(Beacon beacon, BPNode bodyPart, bool isFocused)
    {
        // Focus on other beacons is ignored. UpdateCursor hides the cursor of an idle hand that
        // does not point at the model, unless the mouse leads it.
        if (beacon == m_model?.Beacon)
            m_cursorDataMap[bodyPart].m_isPointingAtVolume = isFocused;
    }

    /// <summary>Lets the next press take the model's colour there, and do nothing else. Whoever picks a tool or a colour before wants none.</summary>
    public void PickColourOnNextPress(Action<Colour> onPicked) => m_colourWanted = onPicked;

    internal bool IsPickingColour => m_colourWanted is not null;

    /// <summary>A hand that the mouse moves may point through the model at a window or a toy.</summary>
    private bool IsMouseElsewhere(BPNode node) => m_mouse is { IsInUse: true, IsLeading: false } && node != BPNode.CenterEye;

    /// <summary>
    /// Called again and again while a motion controller is held: each call passes on the strength,
    /// but just the first reaches ActionButtonDown.
    /// </summary>
    private void Press(BPNode node, BodyPartCursorData data, float strength)
    {
        if (data.m_cursorOnUI || IsMouseElsewhere(node))
            return;
        // The callback is cleared and the press marked as active before the colour is read, so the
        // repeated reports of a held trigger neither pick again nor start the operator.
        if (m_colourWanted is { } take && !data.m_actionActive)
        {
            (m_colourWanted, data.m_actionActive) = (null, true);
            if (GetColorSelectedByHand(node, out Colour colour))
                take(colour);
            return;
        }
        data.SetActionPressIntensity(strength);
        if (!data.m_actionActive)
            data.m_currentOperator.ActionButtonDown();
        data.m_actionActive = true;
    }

    /// <summary>
    /// Does not look at windows or the mouse as Press does, so a stroke that began on the model
    /// ends wherever the hand is let go.
    /// </summary>
    private static void Release(BodyPartCursorData data)
    {
        if (data.m_actionActive)
            data.m_currentOperator.ActionButtonUp();
        data.m_actionActive = false;
    }
}
