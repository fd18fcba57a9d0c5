/*
 * Turns an operation type into the matching call on the service's edit queue, so that operators
 * need not know how an edit is queued. A caller first sets brush, scale, rotation and blend
 * intensity, which hold until they are set again, and then asks for a voxel, a brush stamp, a box
 * or a sphere. Boxes and spheres take the colour they are given and read none of those settings.
 * Colour adjustment is queued for brush stamps only.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>
    /// Turns what an operator wants into queued edits. There is one for each kind, shared by all hands, of which only one
    /// works at a time: so its settings hold for a stroke.
    /// </summary>
    public sealed class ConcreteVoxelOperationBase(ConcreteVoxelOperationBase.VoxelOperationType type, bool isAdditive, VoxelEditorService owner)
    {
        /// <summary>How much of a voxel a brush must cover to set it, or to take it away.</summary>
        private const float k_thresholdToAdd = 0.125f, k_thresholdToRemove = 0.064f;

        /// <summary>A threshold that no brush reaches, so that nothing is added.</summary>
        private const float k_paintOnly = 10;

        /// <summary>
        /// PerformVoxelOperationAt writes intensity, scale and rotation anew before each voxel, so
        /// what another hand left here does not reach the edit. The brush is not part of that: it
        /// changes only through SetActiveBrush.
        /// </summary>
        private float m_colorBlendIntensity = 1;
        private VoxelBrushController? m_activeBrush;
        private float m_brushScale = 1;
        private Quaternion m_brushRotation = Quaternion.Identity;

        public enum VoxelOperationType { ADD_VOXEL = 0, REMOVE_VOXEL = 1, PAINT_VOXEL = 2, ADJUST_COLOR = 3 }

        private VoxelPendingOperationQueue Queue => owner.GetOpsQueue();

        public VoxelOperationType GetOperationType() => type;
        public bool IsAdditive() => isAdditive;
        public void SetColorBlendIntensity(float intensity) => m_colorBlendIntensity = intensity;
        /// <summary>
        /// Null is allowed: PerformBrushOperationAt then takes the sampling calls, and for
        /// ADJUST_COLOR queues nothing.
        /// </summary>
        public void SetActiveBrush(VoxelBrushController? brush) => m_activeBrush = brush;
        public void SetActiveBrushScale(float scale) => m_brushScale = scale;
        public void SetBrushRotation(Quaternion rotation) => m_brushRotation = rotation;

        public void PerformOperationAt(int x, int y, int z, Colour colour)
        {
            var place = new VoxelPoint(x, y, z);
            switch (type)
            {
                case VoxelOperationType.ADD_VOXEL: Queue.SetVoxelNoOverwrite(colour, place); break;
                case VoxelOperationType.REMOVE_VOXEL: Queue.SetRemoveVoxel(place); break;
                case VoxelOperationType.PAINT_VOXEL: Queue.SetPaintVoxel(colour, place, m_colorBlendIntensity); break;
                // ADJUST_COLOR ends up here: it is logged and nothing is queued.
                default: Log.Error($"unknown operation: {type}"); break;
            }
        }

        public void PerformBrushOperationAt(float x, float y, float z, Colour colour)
        {
            var place = new Vector3(x, y, z);
            // Adding lays the colour on in full, whatever the press. The other pair is meant for
            // painting, where the threshold of 10 rules out new voxels and the press decides the
            // blend; removing and adjusting read neither value.
            bool isAdded = type == VoxelOperationType.ADD_VOXEL;
            (float threshold, float blend) = isAdded ? (k_thresholdToAdd, 1) : (k_paintOnly, m_colorBlendIntensity);
            switch (type, m_activeBrush)
            {
                case (VoxelOperationType.ADD_VOXEL or VoxelOperationType.PAINT_VOXEL, { } brush):
                    Queue.ApplyBrush(colour, place, brush, m_brushScale, m_brushRotation, threshold, blend);
                    break;
                case (VoxelOperationType.ADD_VOXEL or VoxelOperationType.PAINT_VOXEL, null):
                    Queue.SetColorWithSampling(colour, place, threshold, blend);
                    break;
                case (VoxelOperationType.REMOVE_VOXEL, { } brush):
                    Queue.RemoveWithBrush(place, brush, m_brushScale, m_brushRotation, k_thresholdToRemove);
                    break;
                case (VoxelOperationType.REMOVE_VOXEL, null):
                    Queue.RemoveVoxelWithSampling(place, k_thresholdToRemove);
                    break;
                case (VoxelOperationType.ADJUST_COLOR, { } brush):
                    // Intensity moves each setting away from its neutral value, which is 1 for
                    // brightness and saturation and 0 for hue. Brightness 1.5 at intensity 0.5
                    // gives (1.5 - 1) * 0.5 + 1 = 1.25, and a hue of 30 gives 15; at intensity 0
                    // the result is 1, 1 and 0.
                    Queue.AdjustColorsWithBrush(place, brush, m_brushScale, m_brushRotation,
                        (owner.GetCurrentBrightnessAdjValue() - 1) * m_colorBlendIntensity + 1,
                        (owner.GetCurrentSaturationAdjValue() - 1) * m_colorBlendIntensity + 1,
                        owner.GetCurrentHueAdjValue() * m_colorBlendIntensity);
                    break;
            }
        }

        public void PerformBoxOperation(VoxelPoint bottomLeftFront, VoxelPoint topRightBack, Colour colour)
        {
            // There is no default case: ADJUST_COLOR passes through without an edit or a log
            // entry.
            switch (type)
            {
                case VoxelOperationType.ADD_VOXEL: Queue.SetAddBox(bottomLeftFront, topRightBack, colour); break;
                case VoxelOperationType.REMOVE_VOXEL: Queue.SetRemoveBox(bottomLeftFront, topRightBack); break;
                case VoxelOperationType.PAINT_VOXEL: Queue.SetPaintBox(bottomLeftFront, topRightBack, colour); break;
            }
        }

        public void PerformSphereOperation(VoxelPoint center, float radius, Colour colour)
        {
            // The radius goes on as measured, fractions included. The enveloping box that
            // SphereOperator clips to the model plays no part in the edit.
            switch (type)
            {
                case VoxelOperationType.ADD_VOXEL: Queue.SetAddSphere(center, radius, colour); break;
                case VoxelOperationType.REMOVE_VOXEL: Queue.SetRemoveSphere(center, radius); break;
                case VoxelOperationType.PAINT_VOXEL: Queue.SetPaintSphere(center, radius, colour); break;
            }
        }
    }
}
