using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>
    /// What one hand does in one edit mode. It turns presses and places into queued edits and never touches voxels itself.
    /// This base class alone does nothing: grabbing is left to the trackers.
    /// </summary>
    public class VoxelOperatorBase(VoxelEditorService service, BPNode bodyPart)
    {
        internal static readonly EditShape s_grab = new("Grab", Icons.Grab, (service, hand, _) => new VoxelOperatorBase(service, hand));

        private bool m_didOperate;
        private bool m_isPendingConfirmation;
        private bool m_isOperating;

        protected VoxelEditorService Service { get; } = service;
        protected BPNode BodyPart { get; } = bodyPart;

        protected VoxelVolume? Model => Service.EditedVolume;

        public virtual void Update() { }

        /// <param name="rawPosition">Where the brush lies.</param>
        /// <param name="snappedPosition">The middle of the voxel there.</param>
        public virtual void SetOperatorCursorPosition(Vector3 rawPosition, Vector3 snappedPosition) { }

        public virtual bool CursorWithinVolume(Vector3 point) => Model?.PointWithinVolume(point) == true;
        public virtual float GetEffectiveCursorScale() => 1;
        public virtual bool CursorScaleCanChangeWhileOperating() => false;
        public virtual void ActionPressIntensity(float intensity) { }
        public virtual void ActionButtonDown() { }
        public virtual void ActionButtonUp() { }
        [Agreed]
        public virtual bool ActionIsActive() => false;
        public virtual void MarkAsDidOperate() => m_didOperate = true;
        public virtual bool IsOperating() => m_isOperating;

        public void MarkAsPendingOperationConfirmation() => m_isPendingConfirmation = true;
        public bool IsPendingOperateConfirmation() => m_isPendingConfirmation;

        /// <summary>The queued edits were applied.</summary>
        public virtual void PendingOperationResult(bool didOperate)
        {
            if (!m_isPendingConfirmation)
                return;
            m_isPendingConfirmation = false;
            if (m_isOperating)
                MarkAsDidOperate();
            else
                Model?.MarkCurrentFrameAsDirty();
        }

        /// <summary>Leaves the model as it was, where that is still possible.</summary>
        public virtual void CancelOperation() => StoppedOperating();

        public virtual void StartedOperating()
        {
            Service.OperatorStarted(BodyPart);
            m_didOperate = false;
            m_isOperating = true;
        }

        public virtual void StoppedOperating()
        {
            Service.HidePreviewVFX();
            if (m_didOperate)
                Model?.MarkCurrentFrameAsDirty();
            m_didOperate = false;
            if (m_isOperating)
                Service.OperatorStopped(BodyPart);
            m_isOperating = false;
        }
    }
}
