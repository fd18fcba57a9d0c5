using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>
    /// A shape between two points: the press fixes the first, the release commits. Meanwhile the shape is drawn into a copy
    /// of the model, now and then, and its outline in every frame.
    /// </summary>
    public abstract class BoundingBoxBaseOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase? operation)
        : VoxelStandardOperator(service, bodyPart, operation)
    {
        private const float k_previewInterval = 1;

        private bool m_waitingForAction = true;
        private bool m_previewDirty;

        /// <summary>The shape in the copy; null while there is none.</summary>
        private VoxelBox? m_drawnBox;

        protected override float ColorBlendIntensity => 1;
        protected double NextPreviewTime { get; set; }
        protected VoxelPoint FirstPoint { get; private set; } = new(0, 0, 0);
        protected VoxelBox CurrentBox { get; private set; } = new(0, 0, 0, 0, 0, 0);
        protected Colour GetPreviewColor() =>
            Operation is null || Operation.GetOperationType() == ConcreteVoxelOperationBase.VoxelOperationType.REMOVE_VOXEL
                ? Colour.White
                : Service.m_currentColor;

        private Frame? Frame => Model?.GetCurrentFrame();

        public override void Update()
        {
            if (Model is not { } model)
                return;
            if (ActionIsActive() && m_waitingForAction)
            {
                if (!Service.FreeToOperate())
                    return;
                StartedOperating();
                Service.PlayCursorBeepSound(BodyPart);
                FirstPoint = CurrentPoint;
                m_waitingForAction = false;
            }
            else if (ActionIsActive())
            {
                Service.SetSecondaryCursorAt(model.GetVoxelWorldPosition(FirstPoint.X, FirstPoint.Y, FirstPoint.Z));
                CurrentBox = BoxBetween(FirstPoint, CurrentPoint);
                ShowPreviewShape();
                DrawPreview(model);
            }
            else if (!m_waitingForAction)
            {
                Commit(FirstPoint, CurrentPoint);
                Service.PlayCursorOkSound(BodyPart);
            }
        }

        public override bool CursorScaleCanChangeWhileOperating() => false;

        public override void CancelOperation()
        {
            RevertPreview();
            StoppedOperating();
        }

        public override void StartedOperating()
        {
            base.StartedOperating();
            m_waitingForAction = true;
            (m_previewDirty, m_drawnBox, NextPreviewTime) = (false, null, 0);
            Service.HideSecondaryCursor();
            Frame?.StopUsingPreviewBuffer();
            Frame?.StartUsingPreviewBufer();
        }

        public override void StoppedOperating()
        {
            bool wasOperating = IsOperating();
            if (wasOperating)
            {
                Frame?.StopUsingPreviewBuffer();
                Service.HideSecondaryCursor();
            }
            base.StoppedOperating();
            (m_waitingForAction, m_previewDirty, m_drawnBox) = (true, false, null);
        }

        /// <summary>The box that a shape between two points needs.</summary>
        protected virtual VoxelBox BoxBetween(VoxelPoint start, VoxelPoint end) => new(start, end);

        /// <summary>All that the shape in a box may change.</summary>
        protected virtual VoxelBox AdjustBoxToBrushSize(VoxelBox box) => GrownByBrush(box);

        protected abstract void ShowPreviewShape();

        /// <summary>Queues the edits of the shape.</summary>
        protected abstract void OperateOverCurrentBoundingBox();

        protected virtual void Commit(VoxelPoint start, VoxelPoint end)
        {
            RevertPreview();
            Frame?.StopUsingPreviewBuffer();
            Model!.RecordUndoForCurrentFrame();
            CurrentBox = BoxBetween(start, end);
            OperateOverCurrentBoundingBox();
            MarkAsPendingOperationConfirmation();
            StoppedOperating();
        }

        /// <summary>The real voxels, where the user sees them: not in every frame, and not for what takes long.</summary>
        private void DrawPreview(VoxelVolume model)
        {
            if (Operation is null || CurrentBox.Equals(m_drawnBox) || Frame is not { AllChunksReadyAndNoOperationsInProcess: true })
                return;
            if (CurrentBox.GetBoxVolumeSize() / model.ChunkSize.Count > Service.m_maxChunksToUpdateInPreviewMode)
            {
                RevertPreview();
                return;
            }
            if (World.Current.Clock.Time < NextPreviewTime)
                return;
            NextPreviewTime = World.Current.Clock.Time + k_previewInterval;
            RevertPreview();
            (m_previewDirty, m_drawnBox) = (true, CurrentBox);
            OperateOverCurrentBoundingBox();
        }

        private void RevertPreview()
        {
            if (!m_previewDirty || Frame is not { IsUsingPreviewBuffer: true } frame)
                return;
            // What was queued for the copy and not handed on must not reach the model.
            Service.ClearPendingOps();
            frame.RevertChangesToPreviewBuffer(AdjustBoxToBrushSize(m_drawnBox!));
            (m_previewDirty, m_drawnBox) = (false, null);
        }
    }
}
