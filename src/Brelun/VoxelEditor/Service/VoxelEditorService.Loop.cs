/*
 * Drives the edit of a model frame by frame and holds the state that the tools share. OnFrame
 * checks that the edit may go on, places the cursor of each hand that can operate, and lets its
 * operator add edits to the queue from GetOpsQueue. HandQueueOver then gives the queue to the
 * volume, and OnLateFrame completes the work and tells waiting operators the result. Undo and redo
 * go past the queue, so they first cancel strokes and drop what is still pending.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>
/// Each frame: the cursors are placed, operators work, their edits go to the model in one queue, and before the frame
/// ends it is known whether they changed anything.
/// </summary>
public sealed partial class VoxelEditorService
{
    private const int k_queueLength = 10_000;

    /// <summary>Part of a voxel that a cursor must go to reach the next one: if it trembles at a border it stays.</summary>
    private const float k_stickiness = 0.4f;

    private readonly CameraRelativeControl m_camRelative = new();
    private readonly int m_maxChunksToUpdateInPreviewMode = 40;
    /// <summary>
    /// Null until somebody asks for it through GetOpsQueue, and again once it is handed over or
    /// dropped.
    /// </summary>
    private VoxelPendingOperationQueue? m_opsQueue;
    private EditTool m_tool = EditTool.Of(EditMode.ADD);
    /// <summary>
    /// Set and cleared by OperatorStarted and OperatorStopped; FreeToOperate reads it.
    /// </summary>
    private bool m_isVolumeBeingOperated;
    private bool m_isBeingTransformed;
    /// <summary>
    /// At first neutral: factors of 1 and a turn of 0 degrees leave colours as they are.
    /// </summary>
    private (float Brightness, float Saturation, float Hue) m_adjustment = (1, 1, 0);

    /// <summary>Place of a game controller's cursor, seen from the model.</summary>
    private Vector3 m_standardControllerCursorLocalPos;

    public EditMode GetEditMode() => m_tool.Mode;
    internal EditTool Tool => m_tool;

    /// <summary>The size of a voxel in the room.</summary>
    internal float VoxelLength => EditedVolume!.VoxelSize * EditedVolume.Transform.WorldScale.X;

    protected override void OnFrame()
    {
        // The order matters: KeepEditing may end the edit, so the volume is read after it. It also
        // comes before the test for a scan, so a model that is lost ends the edit during a scan
        // too.
        if (m_model is not { } model || !KeepEditing(model) || IsScanning() || EditedVolume is not { } volume)
            return;
        m_mouse.UseKeys();
        PlaceEnclosure(volume);
        foreach (BPNode node in m_bodyPartsToTrack)
            if (m_cursorDataMap[node] is { } data && data.CanOperate())
                UpdateCursor(node, data, volume);
        // After the loop, so that the edits of both hands in this frame go over together.
        HandQueueOver();
    }

    protected override void OnLateFrame()
    {
        // While the preview buffer is in use nothing is completed, and no operator gets a result.
        if (EditedVolume?.GetCurrentFrame() is not { IsUsingPreviewBuffer: false } frame)
            return;
        // The result is known only when the work is done, so this must come before the question
        // below.
        frame.CompleteCurrentOperationsInProcess();
        bool didOperate = frame.GetLastOperationsDidOperate();
        // Goes through all operators of a hand, not just the current one, because the tool may
        // have been switched since the edit was queued. The answer is for the frame as a whole:
        // two waiting operators hear the same.
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            foreach (VoxelOperatorBase operation in data.m_operators)
                if (operation.IsPendingOperateConfirmation())
                    operation.PendingOperationResult(didOperate);
        if (didOperate)
            ModelChanged.Run();
    }

    /// <summary>The one queue that all operators fill.</summary>
    public VoxelPendingOperationQueue GetOpsQueue() => m_opsQueue ??= new VoxelPendingOperationQueue(k_queueLength);

    public void ClearPendingOps() => m_opsQueue = null;

    public void PerformUndo() => ChangeHistory(volume => volume.PerformUndoForCurrentFrame());
    public void PerformRedo() => ChangeHistory(volume => volume.PerformRedoForCurrentFrame());

    public void AdjustColorsToWholeVolume()
    {
        if (EditedVolume is not { } volume)
            return;
        // Recorded before the change is queued, so that undo leads back to the old colours. The
        // change itself reaches the model with the next HandQueueOver.
        volume.RecordUndoForCurrentFrame();
        GetOpsQueue().SetAdjustAllColors(GetCurrentBrightnessAdjValue(), GetCurrentSaturationAdjValue(), GetCurrentHueAdjValue());
    }

    public float GetCurrentBrightnessAdjValue() => m_adjustment.Brightness;
    public float GetCurrentSaturationAdjValue() => m_adjustment.Saturation;
    public float GetCurrentHueAdjValue() => m_adjustment.Hue;

    /// <summary>What "Adjust" does: brightness and saturation by factors, the hue by degrees.</summary>
    internal void SetAdjustment(float brightness, float saturation, float hue) => m_adjustment = (brightness, saturation, hue);

    private void ChangeHistory(Action<VoxelVolume> change)
    {
        if (EditedVolume is not { } volume)
            return;
        // Strokes are cancelled first and the queue is dropped after them, so that nothing they
        // had queued lands on the restored model.
        CancelAllOperators();
        ClearPendingOps();
        change(volume);
        ModelChanged.Run();
    }

    private void HandQueueOver()
    {
        if (m_opsQueue is not { } queue || queue.GetLength() == 0)
            return;
        // Emptied before the call, so that an edit asked for during it starts a new queue instead
        // of adding to the one being applied.
        m_opsQueue = null;
        EditedVolume!.ApplyPendingOperationQueue(queue);
    }

    private void PlaceEnclosure(VoxelVolume volume)
    {
        // Repeated each frame, since the model can be moved, scaled or resized during the edit.
        m_printEnclosure.Transform.SetPose(volume.Transform.Position, volume.Transform.Rotation);
        m_printEnclosure.SetPrintParameters(volume.VoxelSize, volume.XSize, volume.YSize, volume.ZSize, volume.Pivot, volume.Transform.WorldScale.X);
    }

    private void UpdateCursor(BPNode node, BodyPartCursorData data, VoxelVolume volume)
    {
        Vector3 place = data.m_inputType == BPInputType.Gamepad ? MoveGamepadCursor(volume) : FindBrush(data);
        Vector3 snapped = Snap(data, volume, place);
        VoxelOperatorBase operation = data.m_currentOperator;
        // Set before the cursor may be hidden, so the operator knows the place even in frames in
        // which Update is not called.
        operation.SetOperatorCursorPosition(place, snapped);
        // The last condition hides the cursor of a hand that points past the model, but not during
        // a stroke, which may leave the model and return.
        if (m_tool.Mode == EditMode.GRAB || data.m_cursorOnUI || IsMouseElsewhere(node) || !data.m_isLedByMouse && !data.m_isPointingAtVolume && !operation.IsOperating())
        {
            HideCursor(node);
            // Started anew in each frame that hides the cursor, so the time runs from the last of
            // them. A hand led by the mouse does not wait for it.
            data.m_cooldownFromUI.StartCooldown(UIManager.Instance.m_timeToLoseFocus);
            return;
        }
        if (!data.m_isLedByMouse && data.m_cooldownFromUI.IsOnCooldown())
        {
            HideCursor(node);
            return;
        }
        var voxel = new Vector3(VoxelLength);
        // An idle operator whose scale can change shows the full brush; otherwise the operator
        // says how large its cursor is. With voxels of 0.02 and a brush scale of 3 the cursor
        // measures 0.06.
        bool showsWholeBrush = !operation.IsOperating() && operation.CursorScaleCanChangeWhileOperating();
        data.m_primaryCursor.SetCursorForScale(voxel * (showsWholeBrush ? Brush.Scale : operation.GetEffectiveCursorScale()));
        Quaternion turn = volume.Transform.Rotation;
        data.m_primaryCursor.AlignmentCall(turn, data.m_freeRotation ? data.m_brushModelRotation : turn);
        if (IsShowingPreviewShape())
        {
            m_secondaryCursor.SetCursorForScale(voxel);
            m_secondaryCursor.AlignmentCall(turn, turn);
        }
        // Last, when position, scale and rotation of this frame are set.
        operation.Update();
    }

    /// <summary>A fixed way before the hand, and never below the floor.</summary>
    private Vector3 FindBrush(BodyPartCursorData data)
    {
        Vector3 place = data.m_cursorOrigin + data.m_cursorDirection * GetBrushDistance(data.m_brushDistanceForDrawing);
        return place with { Y = MathF.Max(place.Y, GameUtils.GetStageTransform().Position.Y) };
    }

    /// <summary>
    /// At least three voxels away, so large voxels push the brush out: with a length of 0.02 a
    /// distance of 0.05 becomes 0.06.
    /// </summary>
    private float GetBrushDistance(float distanceForDrawing) => MathF.Max(distanceForDrawing, 3 * VoxelLength);

    /// <summary>How far before the hand that the mouse moves the brush is.</summary>
    internal float GetBrushDistance() => GetBrushDistance(m_cursorDataMap[BPNode.RightHand].m_brushDistanceForDrawing);

    private static Vector3 Snap(BodyPartCursorData data, VoxelVolume volume, Vector3 place)
    {
        VoxelPoint voxel = volume.GetVoxelArrayPosition(place);
        Vector3 snapped = volume.GetVoxelWorldPosition(voxel.X, voxel.Y, voxel.Z);
        float length = volume.VoxelSize * volume.Transform.WorldScale.X;
        // With voxels of 0.02 the old position holds until the hand is 0.008 or more from the
        // place where it was last accepted.
        if (Vector3.Distance(place, data.m_lastRawPositionWhenSnapped) < length * k_stickiness)
            return data.m_lastSnappedPosition;
        (data.m_lastSnappedPosition, data.m_lastRawPositionWhenSnapped) = (snapped, place);
        return snapped;
    }

    /// <summary>
    /// Moves the cursor by the stick and returns its place in the room. The offset it keeps is
    /// taken from the model's position but not turned with the model.
    /// </summary>
    private Vector3 MoveGamepadCursor(VoxelVolume volume)
    {
        Vector3 middle = volume.Transform.Position;
        if (m_isBeingTransformed)
        {
            // While the model is moved the stick does not steer the cursor. It is found again from
            // its voxel, and so travels with the model.
            VoxelPoint last = volume.GetLastSelectedVoxel();
            m_standardControllerCursorLocalPos = volume.GetVoxelWorldPosition(last.X, last.Y, last.Z) - middle;
        }
        else
        {
            Vector3 stick = GameManager.Instance.GetLocalInputMotionVector(0, useAxialDeadzone: true);
            // k_stickiness serves here as speed: a stick vector of length 1 moves the cursor 0.4
            // units a second at scale 1. Whoever changes it for Snap changes this too.
            Vector3 way = m_camRelative.MakeCamRelative(stick, GameCamera.main.Transform) * (World.Clock.Delta * k_stickiness * volume.Transform.WorldScale.X);
            // The offset may have fallen outside, for instance when the model was resized; then
            // the cursor starts again from the centre.
            if (!volume.PointWithinVolume(middle + m_standardControllerCursorLocalPos))
                m_standardControllerCursorLocalPos = volume.GetCenterLocalPosition();
            // Along a wall it slides.
            Vector3 place = volume.KeepInside(middle + m_standardControllerCursorLocalPos + way);
            m_standardControllerCursorLocalPos = place - middle;
            // Remembered for the branch above, which needs it once the model is moved.
            volume.SetLastSelectedVoxel(volume.GetVoxelArrayPosition(place));
        }
        return middle + m_standardControllerCursorLocalPos;
    }
}
