/*
 * Draws while the press lasts: in each update, the way from the last point to the current one is
 * queued as a line, or just the current point when gap-free drawing is off. The first update of a
 * press claims the hand and records one undo step for the whole stroke. After the release, the
 * next update draws the remaining stretch and stops. The colour adjusting variant differs only in
 * a warning at the press.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>Works along the way of the cursor as long as the press lasts.</summary>
    public class VoxelFreeHandOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase operation)
        : VoxelStandardOperator(service, bodyPart, operation)
    {
        internal static readonly EditShape s_point = new("Point", Icons.Point, (service, hand, operation) => new VoxelFreeHandOperator(service, hand, operation!))
        {
            UsesBrush = true,
        };

        private VoxelPoint m_lastPoint = new(0, 0, 0);

        public override void Update()
        {
            if (Model is not { } model)
                return;
            if (!ActionIsActive())
            {
                if (!IsOperating())
                    return;
                // A fast hand has moved on since the last frame.
                if (IsGapFree && CanUseContinuously)
                {
                    OperateOverLine(m_lastPoint, CurrentPoint);
                    // The mark outlives StoppedOperating, so when the result comes in later, the
                    // base marks the frame as dirty itself.
                    MarkAsPendingOperationConfirmation();
                }
                StoppedOperating();
                Service.OperatorPerformedOperationAt(BodyPart, m_lastPoint, Operation!.IsAdditive());
                return;
            }
            if (!IsOperating())
            {
                // The press stays active, so the start is tried again in the next update.
                if (!Service.FreeToOperate())
                    return;
                StartedOperating();
                // Makes the first line zero long, which draws exactly one voxel position instead
                // of a line from the previous stroke.
                m_lastPoint = CurrentPoint;
                model.RecordUndoForCurrentFrame();
            }
            if (IsGapFree)
                OperateOverLine(m_lastPoint, CurrentPoint);
            else
                PerformVoxelOperationAt(CurrentPoint.X, CurrentPoint.Y, CurrentPoint.Z);
            MarkAsPendingOperationConfirmation();
            m_lastPoint = CurrentPoint;
            // A stamp drops its press at once; the next update then takes the release branch and,
            // as use is not continuous, draws no last stretch.
            if (!CanUseContinuously)
                EndAction();
        }

        public override void StartedOperating()
        {
            base.StartedOperating();
            // From here on edits go to the model itself, not to the copy that shape previews use.
            Model?.GetCurrentFrame().StopUsingPreviewBuffer();
        }

        public override void PendingOperationResult(bool didOperate)
        {
            base.PendingOperationResult(didOperate);
            if (didOperate)
                Service.PlayCursorOkSound(BodyPart);
        }
    }

    public sealed class AdjustColorsOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase operation)
        : VoxelFreeHandOperator(service, bodyPart, operation)
    {
        internal static readonly EditShape s_adjust = new("Adjust", Icons.Adjust, (service, hand, operation) => new AdjustColorsOperator(service, hand, operation!))
        {
            UsesBrush = true,
        };

        public override void ActionButtonDown()
        {
            base.ActionButtonDown();
            // These are the neutral values, with which an adjustment changes nothing. It only
            // warns; the press stays active.
            if (Service.GetCurrentBrightnessAdjValue() == 1 && Service.GetCurrentSaturationAdjValue() == 1 && Service.GetCurrentHueAdjValue() == 0)
                Service.ShowWarningMessage("No values set<br>in adjust menu", BodyPart);
        }
    }
}
