/*
 * Reads a box of the model into the volume of the service's own brush, using the press, drag and
 * release of the bounding box operators. It passes a null operation, so the base draws only the
 * outline and never voxels into the preview copy. On release, Commit has TrimWhitespace shrink the
 * selection to its set voxels, and CopyInto then resizes the brush and fills it. The model is only
 * read.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>Copies the voxels within a box into the custom brush.</summary>
    public sealed class CopyOperator(VoxelEditorService service, BPNode bodyPart) : BoxOperator(service, bodyPart, null)
    {
        internal static readonly EditShape s_copy = new("Copy", Icons.Copy, (service, hand, _) => new CopyOperator(service, hand)) { MouseWay = MouseWay.Corner };

        private static readonly Colour s_tooLarge = new(1, 0.92f, 0.016f);

        protected override void ShowPreviewShape()
        {
            // Intersect works on a box of its own, so CurrentBox keeps the full extent of the
            // drag.
            VoxelBox selection = new(CurrentBox.BottomLeftFront, CurrentBox.TopRightBack);
            // Counts the box as clipped to the model, empty voxels included, and reaching the
            // limit exactly is already too large. A box wholly outside the model stays white.
            bool isTooLarge = selection.Intersect(Whole(Model!)) && selection.GetBoxVolumeSize() >= BrushChoice.k_mostVoxels;
            Service.ShowPreviewBox(BodyPart, isTooLarge ? s_tooLarge : Colour.White);
        }

        /// <summary>
        /// Replaces the base's commit without calling it: nothing in the model changes, so there is
        /// no undo step, no queued edit and no confirmation to wait for.
        /// </summary>
        protected override void Commit(VoxelPoint start, VoxelPoint end)
        {
            VoxelBrushController brush = Service.Brush.Own;
            if (!TrimWhitespace(Model!, new VoxelBox(start, end), out VoxelBox selection))
                FloatingTextManager.Instance.OrNull()?.Display("Empty selection");
            else
            {
                CopyInto(brush.GetVoxelVolume(), selection);
                Service.CopyIntoClipboardBrushProcessing(BodyPart);
                // CopyInto only allocates the chunks, so they are brought up to date here, once
                // the voxels are in.
                brush.GetVoxelVolume().UpdateAllChunks(immediate: true);
            }
            // Runs for an empty selection too, otherwise the hand would go on operating.
            StoppedOperating();
        }

        /// <summary>The smallest box around the set voxels in a box; false when there are none.</summary>
        internal static bool TrimWhitespace(VoxelVolume model, VoxelBox input, out VoxelBox output)
        {
            output = new VoxelBox(-1, -1, -1, -1, -1, -1);
            VoxelBox box = new(input.BottomLeftFront, input.TopRightBack);
            if (!box.Intersect(Whole(model)))
                return false;
            (VoxelPoint min, VoxelPoint max) = (box.BottomLeftFront, box.TopRightBack);
            // Array positions start at 0, so a most of -1 can only mean that no voxel was found.
            // Voxels at (2, 5, 1) and (4, 3, 1) give the box from (2, 3, 1) to (4, 5, 1).
            var least = new Vector3(float.MaxValue);
            var most = new Vector3(-1);
            for (int z = min.Z; z <= max.Z; z++)
                for (int y = min.Y; y <= max.Y; y++)
                    for (int x = min.X; x <= max.X; x++)
                    {
                        if (!model.GetVoxelExistsAtArrayPosition(x, y, z))
                            continue;
                        var place = new Vector3(x, y, z);
                        (least, most) = (Vector3.Min(least, place), Vector3.Max(most, place));
                    }
            if (most.X < 0)
                return false;
            output = new VoxelBox(new VoxelPoint(least), new VoxelPoint(most));
            return true;
        }

        private void CopyInto(VoxelVolume brush, VoxelBox selection)
        {
            (VoxelPoint min, VoxelPoint max) = (selection.BottomLeftFront, selection.TopRightBack);
            // Both corners belong to the box, hence the 1: from 2 to 4 there are 3 voxels.
            var size = new VoxelGrid(max.X - min.X + 1, max.Y - min.Y + 1, max.Z - min.Z + 1);
            // Clearing matters because the loop below skips inactive voxels and would leave old
            // ones standing in their place.
            brush.UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData: true);
            // The whole brush becomes one chunk; the size has to be set before the chunks are
            // created.
            brush.ChunkSize = size;
            brush.CreateChunks(onlyAllocate: true);
            for (int z = 0; z < size.Z; z++)
                for (int y = 0; y < size.Y; y++)
                    for (int x = 0; x < size.X; x++)
                        if (Model!.GetVoxelAtArrayPosition(min.X + x, min.Y + y, min.Z + z) is { Active: true } voxel)
                            brush.SetVoxelAtArrayPosition(x, y, z, voxel);
        }

        private static VoxelBox Whole(VoxelVolume model) => new(0, 0, 0, model.XSize - 1, model.YSize - 1, model.ZSize - 1);
    }
}
