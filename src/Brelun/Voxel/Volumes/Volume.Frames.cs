/*
 * Manages the frames of a model, of which one is current and shown, and the size, pivot, chunk
 * size and hitbox they share. CurrentFrame indexes Frames, so whatever inserts, swaps or removes a
 * frame must also set it right and rename the frames. Size mirrors the current frame and is
 * refreshed at each switch. Pivot, chunk size and hitbox are derived from Size, so they are worked
 * out after it changes.
 */
namespace Brelun.VoxelEngine;

public partial class Volume
{
    public readonly List<Frame> Frames = [];
    public int CurrentFrame { get; private set; }

    public int NumFrames => Frames.Count;
    public Frame GetCurrentFrame() => Frames[CurrentFrame];

    /// <summary>A new current frame: empty when it is the first, else a copy of the current one.</summary>
    public void AddFrame(int index)
    {
        // Fetched before the insertion, after which CurrentFrame could point at the new, still
        // unshown frame or at a neighbour.
        Frame? source = Frames.Count > 0 ? GetCurrentFrame() : null;
        Frame frame = World.Instantiate(FramePrefab, SceneObject, made => made.Transform.LocalPosition = -Pivot).Get<Frame>()!;
        frame.ParentVolume = this;
        frame.GenerateNewFrame(source?.Size ?? Size, source);
        // Insert throws unless the index is within 0..Count. It has to precede SetFrame, which
        // ignores an index that is not in the list yet.
        Frames.Insert(index, frame);
        SetFrame(index);
        frame.SetRenderAs2DImage(m_is2DVoxel);
        frame.SetCollisionLayer(ChunkLayer);
        SceneObject.Layer = ChunkLayer;
        UpdateFrameNames();
    }

    /// <summary>
    /// On a model that has frames already, this puts another one in front, made from the current
    /// one before it is filled. The hitbox is updated here because AddFrame leaves it alone.
    /// </summary>
    public void GenerateBasic(FillMode fillMode)
    {
        AddFrame(0);
        Frames[0].GenerateBasic(fillMode);
        UpdateBoxCollider();
    }

    public void SetFrame(int index)
    {
        if (index < 0 || index >= NumFrames)
            return;
        CurrentFrame = index;
        ChangeFrame();
    }

    /// <summary>Shows the current frame and hides all others.</summary>
    private void ChangeFrame()
    {
        Frame current = GetCurrentFrame();
        foreach (Frame frame in Frames)
            frame.SceneObject.SetActive(frame == current);
        // Frames may differ in size, so the model takes over that of the one now shown.
        Size = current.Size;
    }

    [Agreed]
    public void NextFrame() => StepFrame(1);
    [Agreed]
    public void PrevFrame() => StepFrame(-1);

    private void StepFrame(int step)
    {
        // Adding NumFrames keeps the remainder from going negative: from frame 0 of 3, a step of
        // -1 gives (0 - 1 + 3) % 3 = 2.
        if (NumFrames > 1)
            SetFrame((CurrentFrame + step + NumFrames) % NumFrames);
    }

    [Agreed]
    public void MoveFrameRight() => MoveFrame(1);
    [Agreed]
    public void MoveFrameLeft() => MoveFrame(-1);

    private void MoveFrame(int step)
    {
        int other = CurrentFrame + step;
        if (other < 0 || other >= NumFrames)
            return;
        (Frames[CurrentFrame], Frames[other]) = (Frames[other], Frames[CurrentFrame]);
        // The index follows the moved frame, so the same one stays visible and ChangeFrame is not
        // needed.
        CurrentFrame = other;
        UpdateFrameNames();
    }

    [Agreed]
    public void DestroyCurrentFrame()
    {
        // The last frame is never removed here, so there is one left to become current.
        if (NumFrames < 2)
            return;
        GetCurrentFrame().SceneObject.DestroyNow();
        Frames.RemoveAt(CurrentFrame);
        // The next frame has slid into the gap; when the last was removed, the one before it is
        // taken. Of 3 frames with index 2 removed, Min(2, 1) gives 1.
        SetFrame(Math.Min(CurrentFrame, NumFrames - 1));
        UpdateFrameNames();
    }

    [Agreed]
    public void DestroyAllFrames()
    {
        Frames.ForEach(frame => frame.SceneObject.DestroyNow());
        Frames.Clear();
        // Size is kept, and the next AddFrame starts from it. Until then GetCurrentFrame throws.
        CurrentFrame = 0;
    }

    private void UpdateFrameNames()
    {
        // Names give the position counted from 1, so they go stale with each change of order.
        for (int i = 0; i < NumFrames; i++)
            Frames[i].SceneObject.Name = $"Frame {i + 1}";
    }

    /// <summary>Changes the size of the current frame. Others keep theirs.</summary>
    public void UpdateCurrentFrameSize(int newX, int newY, int newZ, bool clearData)
    {
        Size = new VoxelGrid(newX, newY, newZ);
        // Without frames the size is just remembered for the first one.
        if (NumFrames == 0)
            return;
        GetCurrentFrame().Resize(Size, clearData);
        UpdateBoxCollider();
    }

    /// <summary>Gives the model another size, with the pivot in the middle and empty chunks.</summary>
    internal void Reshape(VoxelGrid size, float voxelSize, int maxChunkSize, bool clearData)
    {
        // The order matters: the hitbox and pivot need the new voxel size, the chunk size and
        // pivot need the new Size, and chunks are created once all of these are set.
        VoxelSize = voxelSize;
        UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData);
        SetMaxChunkSize(maxChunkSize);
        PutPivotInMiddle();
        CreateChunks(onlyAllocate: true);
    }

    internal void PutPivotInMiddle()
    {
        Pivot = Size.ToVector() * (VoxelSize / 2);
        UpdatePivot();
    }

    public void SetMaxChunkSize(int max) => ChunkSize = CalculateOptimalChunkSizeFor(Size, max);

    internal static VoxelGrid CalculateOptimalChunkSizeFor(VoxelGrid size, int max) =>
        new(CalculateOptimalChunkSizeFor(size.X, max), CalculateOptimalChunkSizeFor(size.Y, max), CalculateOptimalChunkSizeFor(size.Z, max));

    /// <summary>The size, not above the largest, at which the last chunk is nearly as full as the others.</summary>
    public static int CalculateOptimalChunkSizeFor(int axisSize, int maxChunkSize)
    {
        // A maximum of int.MaxValue leaves the axis size itself, which divides evenly and so
        // yields a single chunk.
        int size = Math.Min(axisSize, maxChunkSize);
        for (float previous = -100; size > 1; size--)
        {
            // The fraction tells how full the last chunk is. It grows as the size shrinks, until
            // one more chunk is needed and it drops; the size before the drop wins. For 70 voxels
            // and at most 32, it climbs from 0.19 at 32 to 0.92 at 24 and falls to 0.04 at 23, so
            // 24 is returned: chunks of 24, 24 and 22.
            float chunks = (float)axisSize / size, fraction = chunks - MathF.Floor(chunks);
            if (fraction == 0)
                return size;
            if (fraction <= previous)
                return size + 1;
            previous = fraction;
        }
        return size;
    }

    public void CreateChunks(bool onlyAllocate)
    {
        Frames.ForEach(frame => frame.CreateChunks(onlyAllocate));
        UpdateBoxCollider();
    }

    public void UpdatePivot()
    {
        Frames.ForEach(frame => frame.UpdatePivot());
        UpdateBoxCollider();
    }

    private void UpdateBoxCollider()
    {
        BoxCollider hitbox = Hitbox;
        hitbox.Size = Size.ToVector() * VoxelSize;
        // The box spans from its own origin to Size, and the shift by -Pivot is the one AddFrame
        // gives a frame, so both cover the same space.
        hitbox.Center = hitbox.Size / 2;
        hitbox.Transform.LocalPosition = -Pivot;
    }

    public void MarkAsInitialized() => Frames.ForEach(frame => frame.SetAsInitialized());
}
