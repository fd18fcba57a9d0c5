/*
 * Box, line and sphere as variants of the bounding box operator, which runs the press, drag and
 * release and asks them for an outline, a box and the queued edits. The base calls BoxBetween
 * before it asks for edits, both in the preview and in the commit. Line and sphere rely on that
 * order: they store their ends or radius there and read them when operating. Box and sphere edits
 * go to the operation as a whole, while a line is drawn voxel by voxel with the brush.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    public class BoxOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase? operation) : BoundingBoxBaseOperator(service, bodyPart, operation)
    {
        internal static readonly EditShape s_box = new("Box", Icons.Cube, (service, hand, operation) => new BoxOperator(service, hand, operation))
        {
            Help = Guide.BoxBrush,
            MouseWay = MouseWay.Corner,
        };

        protected override void ShowPreviewShape() => Service.ShowPreviewBox(BodyPart, GetPreviewColor());

        /// <summary>
        /// Operation is null for CopyOperator, which never gets here: the base draws no preview
        /// without an operation, and its own Commit queues nothing.
        /// </summary>
        protected override void OperateOverCurrentBoundingBox() =>
            Operation!.PerformBoxOperation(CurrentBox.BottomLeftFront, CurrentBox.TopRightBack, Service.m_currentColor);
    }

    public sealed class LineOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase operation)
        : BoundingBoxBaseOperator(service, bodyPart, operation)
    {
        /// <summary>
        /// Time on the world clock from the press to the first preview; later ones follow at the
        /// base's interval.
        /// </summary>
        private const float k_firstPreview = 0.25f;

        internal static readonly EditShape s_line = new("Line", Icons.Line, (service, hand, operation) => new LineOperator(service, hand, operation!))
        {
            UsesBrush = true,
            MouseWay = MouseWay.End,
        };

        private VoxelPoint m_start = new(0, 0, 0), m_end = new(0, 0, 0);

        public override void StartedOperating()
        {
            // Has to come first, since the base resets NextPreviewTime to 0.
            base.StartedOperating();
            NextPreviewTime = World.Current.Clock.Time + k_firstPreview;
            if (Service.GetIsGapFreeOperationsEnabled())
                return;
            // The clock never reaches infinity, so DrawPreview does not draw for this press. The
            // outline and the commit are not affected.
            NextPreviewTime = double.PositiveInfinity;
            Service.ShowWarningMessage("Line preview Disabled<br>Brush too large", BodyPart);
        }

        /// <summary>
        /// Also stores the ends, because OperateOverCurrentBoundingBox takes no arguments and needs
        /// the line's direction, not just its box.
        /// </summary>
        protected override VoxelBox BoxBetween(VoxelPoint start, VoxelPoint end)
        {
            (m_start, m_end) = (start, end);
            return base.BoxBetween(start, end);
        }

        protected override void ShowPreviewShape() => Service.ShowPreviewLine(BodyPart, GetPreviewColor());
        protected override void OperateOverCurrentBoundingBox() => OperateOverLine(m_start, m_end);
    }

    public sealed class SphereOperator(VoxelEditorService service, BPNode bodyPart, ConcreteVoxelOperationBase operation)
        : BoundingBoxBaseOperator(service, bodyPart, operation)
    {
        internal static readonly EditShape s_sphere = new("Sphere", Icons.Sphere, (service, hand, operation) => new SphereOperator(service, hand, operation!))
        {
            Help = Guide.SphereBrush,
            Cursor = Primitives.Sphere,
            MouseWay = MouseWay.Rim,
        };

        private float m_radius = 1;

        protected override VoxelBox BoxBetween(VoxelPoint start, VoxelPoint end)
        {
            // Distance from the first point to the cursor: from (0, 0, 0) to (3, 4, 0) the radius
            // is 5. It must be stored before the edits are queued, as they read it.
            m_radius = Vector3.Distance(start.ToFloatVector(), end.ToFloatVector());
            GetEnvelopingBoxCoords(start, m_radius, Model!.Size, out VoxelPoint first, out VoxelPoint last);
            return new VoxelBox(first, last);
        }

        /// <summary>The box around a sphere, as far as it lies within the model. Halves go to the even neighbour.</summary>
        internal static void GetEnvelopingBoxCoords(VoxelPoint center, float radius, VoxelGrid size, out VoxelPoint start, out VoxelPoint end)
        {
            // With centre 5, radius 2.5 and size 8, the ends 2.5 and 7.5 round to 2 and 8, and the
            // 8 is clamped to 7.
            start = new VoxelPoint(Round(center.X - radius, size.X), Round(center.Y - radius, size.Y), Round(center.Z - radius, size.Z));
            end = new VoxelPoint(Round(center.X + radius, size.X), Round(center.Y + radius, size.Y), Round(center.Z + radius, size.Z));

            // Needs a count of at least 1, because Clamp throws when its upper bound is below 0.
            static int Round(float at, int count) => Math.Clamp((int)MathF.Round(at), 0, count - 1);
        }

        protected override void ShowPreviewShape() => Service.ShowPreviewSphere(BodyPart, GetPreviewColor());
        /// <summary>
        /// Works from centre and radius. CurrentBox only serves the base, to limit, compare and
        /// revert previews.
        /// </summary>
        protected override void OperateOverCurrentBoundingBox() => Operation!.PerformSphereOperation(FirstPoint, m_radius, Service.m_currentColor);
    }
}
