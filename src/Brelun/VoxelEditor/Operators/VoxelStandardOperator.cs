/*
 * Keeps what one hand needs to edit voxels: its press, its grid point, and the size and turn of
 * its brush. Buttons, pressure and cursor moves are only stored here; a derived operator's Update
 * reads them and draws through PerformVoxelOperationAt or OperateOverLine. Since the operation
 * object is shared, the hand's own settings are written into it before each voxel. The brush's
 * reach also decides whether the cursor counts as inside and how large an area a preview may have
 * changed.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>Works with a cursor in the voxels' grid, and with the chosen brush if it was given one.</summary>
    public class VoxelStandardOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase? operation) : VoxelOperatorBase(service, bodyPart)
    {
        /// <summary>
        /// Set by the button, and cleared by its release, by EndAction and by StoppedOperating.
        /// </summary>
        private bool m_actionActive;
        private float m_pressIntensity;
        private VoxelVolume? m_brushVolume;
        private float m_brushScale = 1;
        private bool m_dynamicSize;
        private int m_largestBrushDimension = 1;

        /// <summary>How far the brush reaches from its middle; the end is one past its last voxel.</summary>
        private Vector3 m_brushStart, m_brushEnd;

        protected ConcreteVoxelOperationBase? Operation { get; } = operation;
        protected VoxelPoint CurrentPoint { get; private set; } = new(0, 0, 0);
        protected Quaternion BrushRotation { get; private set; } = Quaternion.Identity;
        /// <summary>
        /// Asked anew at each use, so a brush volume that is gone counts as no brush.
        /// </summary>
        protected bool HasBrush => m_brushVolume.IsAlive();
        protected bool CanUseContinuously { get; private set; } = true;
        protected bool IsGapFree { get; private set; }

        /// <summary>
        /// Null, or a brush whose volume is not alive, leaves the operator without a brush, and it
        /// then edits single voxels.
        /// </summary>
        public void SetBrush(VoxelBrushController? brush)
        {
            Operation?.SetActiveBrush(brush);
            m_brushVolume = brush?.GetVoxelVolume();
            if (!m_brushVolume.IsAlive())
                return;
            // A brush must have exactly one frame. Any other has already been handed to the
            // operation above, so it is taken back there as well.
            if (m_brushVolume.NumFrames != 1)
            {
                Log.Error("invalid brush");
                Operation?.SetActiveBrush(null);
                m_brushVolume = null;
                return;
            }
            (int x, int y, int z) = (m_brushVolume.XSize, m_brushVolume.YSize, m_brushVolume.ZSize);
            // Whole-number division puts the middle of an even brush on the upper of its two
            // central voxels: size 5 reaches from -2 to 3, and size 4 from -2 to 2. End minus
            // start is always the size.
            m_brushStart = -new Vector3(x / 2, y / 2, z / 2);
            m_brushEnd = new Vector3(x - x / 2, y - y / 2, z - z / 2);
            m_largestBrushDimension = Math.Max(x, Math.Max(y, z));
            // Taken over when a brush is set; a later change in the service shows only after the
            // next SetBrush.
            IsGapFree = Service.GetIsGapFreeOperationsEnabled();
        }

        public void SetBrushScale(float scale) => m_brushScale = scale;

        public void SetCursorScaleCanChangeWhileOperating(bool canChange) => m_dynamicSize = canChange;

        /// <summary>Lets a press draw on, or stamp once.</summary>
        public void SetCanUseContinuously(bool isContinuous) => CanUseContinuously = isContinuous;

        public override bool CursorScaleCanChangeWhileOperating() => m_dynamicSize;
        public override bool ActionIsActive() => m_actionActive;

        /// <summary>Size of the brush: with dynamic size, a light press paints one voxel wide and a full one the whole brush.</summary>
        public override float GetEffectiveCursorScale() =>
            m_dynamicSize ? m_brushScale * Scalar.Lerp(1 / (m_brushScale * m_largestBrushDimension), 1, Scalar.Clamp01(m_pressIntensity)) : m_brushScale;

        /// <summary>How strongly colours are laid on, from 0 to 1.</summary>
        protected virtual float ColorBlendIntensity => GameUtils.expo(m_pressIntensity, 10, 30);

        /// <summary>
        /// A stamp has no time to build up pressure, so it counts as fully pressed.
        /// </summary>
        public override void ActionPressIntensity(float intensity) => m_pressIntensity = CanUseContinuously ? intensity : 1;

        public override void ActionButtonDown() => m_actionActive = true;
        public override void ActionButtonUp() => m_actionActive = false;

        public override void SetOperatorCursorPosition(Vector3 rawPosition, Vector3 snappedPosition)
        {
            if (Model is not { } model)
                return;
            if (HasBrush)
            {
                BodyPartCursorData data = Service.m_cursorDataMap[BodyPart];
                // Brings the brush's turn into the model's own space; without free rotation the
                // brush stays aligned with the grid. This must precede the check below, as
                // CursorWithinVolume reads BrushRotation.
                BrushRotation = data.m_freeRotation ? model.Transform.Rotation.Inverse() * data.m_brushModelRotation : Quaternion.Identity;
            }
            // Set even when the cursor is outside the model, so operators can receive points
            // beyond its bounds.
            CurrentPoint = model.GetVoxelArrayPosition(snappedPosition);
            bool isInside = CursorWithinVolume(snappedPosition);
            Service.SetCursorAt(BodyPart, rawPosition, snappedPosition);
            Service.SetCursorValidState(BodyPart, outOfBounds: !isInside);
        }

        /// <summary>A large brush works though its middle is outside.</summary>
        public override bool CursorWithinVolume(Vector3 point)
        {
            if (!HasBrush || Model is not { } model)
                return base.CursorWithinVolume(point);
            VoxelPoint middle = model.GetVoxelArrayPosition(point);
            Vector3 start = BrushRotation.Rotate(m_brushStart), end = BrushRotation.Rotate(m_brushEnd);
            // One point inside is enough out of six, two along each axis. For an unturned brush of
            // size 5 with its middle at X = -2, the point at -2 + 3 = 1 can lie inside although
            // the middle does not.
            return IsInside(0, (int)end.Y, 0) || IsInside(0, (int)start.Y, 0) || IsInside((int)end.X, 0, 0)
                || IsInside((int)start.X, 0, 0) || IsInside(0, 0, (int)end.Z) || IsInside(0, 0, (int)start.Z);

            bool IsInside(int x, int y, int z) => model.PointWithinVolume(model.GetVoxelWorldPosition(middle.X + x, middle.Y + y, middle.Z + z));
        }

        public override void StoppedOperating()
        {
            base.StoppedOperating();
            // Without this, a button still held after a cancelled stroke would start a new one in
            // the next update; now it takes another ActionButtonDown.
            m_actionActive = false;
            m_pressIntensity = 0;
        }

        /// <summary>
        /// Ends the press but not the stroke: IsOperating stays true until the operator's Update
        /// sees the missing press and stops.
        /// </summary>
        protected void EndAction() => m_actionActive = false;

        /// <summary>The box with all that the brush covers from any voxel of it.</summary>
        protected VoxelBox GrownByBrush(VoxelBox box)
        {
            if (!HasBrush)
                return box;
            // Middle and half size of the brush: a size of 5 gives 0.5 and 2.5, which is the reach
            // from -2 to 3.
            var brush = new Bounds((m_brushStart + m_brushEnd) / 2, (m_brushEnd - m_brushStart) / 2);
            Bounds reach = brush.Placed(Vector3.Zero, BrushRotation, new Vector3(GetEffectiveCursorScale()));
            (VoxelPoint min, VoxelPoint max) = (box.BottomLeftFront, box.TopRightBack);
            // Rounds outwards, so that partly covered voxels count. An unturned brush of size 5 at
            // scale 1 turns 10 to 12 into 8 to 15. RevertPreview restores just this box; were it
            // too small, remnants would stay in the copy.
            return new VoxelBox(
                min.X + (int)MathF.Floor(reach.Min.X), min.Y + (int)MathF.Floor(reach.Min.Y), min.Z + (int)MathF.Floor(reach.Min.Z),
                max.X + (int)MathF.Ceiling(reach.Max.X), max.Y + (int)MathF.Ceiling(reach.Max.Y), max.Z + (int)MathF.Ceiling(reach.Max.Z));
        }

        protected void PerformVoxelOperationAt(int x, int y, int z)
        {
            if (Operation is null)
                return;
            // Other hands use it too, each with a press and a turn of its own.
            Operation.SetColorBlendIntensity(ColorBlendIntensity);
            Operation.SetActiveBrushScale(GetEffectiveCursorScale());
            Operation.SetBrushRotation(BrushRotation);
            // With a brush the edit goes by how much of a voxel is covered; without one it hits
            // exactly this voxel.
            if (HasBrush)
                Operation.PerformBrushOperationAt(x, y, z, Service.m_currentColor);
            else
                Operation.PerformOperationAt(x, y, z, Service.m_currentColor);
        }

        /// <summary>Draws at each voxel of a line, both ends included.</summary>
        protected void OperateOverLine(VoxelPoint from, VoxelPoint to)
        {
            Span<int> at = [from.X, from.Y, from.Z], way = [to.X - from.X, to.Y - from.Y, to.Z - from.Z], error = stackalloc int[3];
            Span<int> length = [Math.Abs(way[0]), Math.Abs(way[1]), Math.Abs(way[2])];
            // The longest axis moves one voxel at each step, so the line has no gaps; on a tie X
            // goes before Y and Y before Z.
            int main = length[0] >= length[1] && length[0] >= length[2] ? 0 : length[1] >= length[2] ? 1 : 2;
            for (int axis = 0; axis < 3; axis++)
                error[axis] = 2 * length[axis] - length[main];
            // From (0, 0, 0) to (4, 2, 0), X leads and the error of Y starts at 2 * 2 - 4 = 0. It
            // is then 4, 0, 4 and 0 after the steps, and Y moves in the second and fourth. Drawn
            // are (0, 0), (1, 0), (2, 1), (3, 1) and (4, 2) in X and Y.
            for (int i = 0; i < length[main]; i++)
            {
                PerformVoxelOperationAt(at[0], at[1], at[2]);
                for (int axis = 0; axis < 3; axis++)
                {
                    if (axis == main)
                        continue;
                    if (error[axis] > 0)
                    {
                        at[axis] += Math.Sign(way[axis]);
                        error[axis] -= 2 * length[main];
                    }
                    error[axis] += 2 * length[axis];
                }
                at[main] += Math.Sign(way[main]);
            }
            // The loop stops short of the end point, which is drawn here. For a line of length
            // zero this is the only voxel.
            PerformVoxelOperationAt(at[0], at[1], at[2]);
        }
    }
}
