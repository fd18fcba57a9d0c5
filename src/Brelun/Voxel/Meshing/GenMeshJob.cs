namespace Brelun.VoxelEngine;

/// <summary>
/// Turns one block of a model's voxels into a mesh. Neighbouring blocks are looked at too, so that nothing shows where
/// they meet.
/// </summary>
internal sealed class GenMeshJob : I_Job
{
    /// <summary>The whole model. Nothing writes to it while the job runs.</summary>
    public required Voxel[] Voxels { get; init; }

    public required VoxelGrid ModelSize { get; init; }
    public required VoxelPoint Offset { get; init; }
    public required VoxelGrid Size { get; init; }
    public required float VoxelSize { get; init; }

    /// <summary>By how much each rectangle grows in its own plane.</summary>
    public float OverlapAmount { get; init; }

    /// <summary>How much darker corners are that touch other voxels, 0..1.</summary>
    public float SelfShadeIntensity { get; init; }

    public MeshingMode Mode { get; init; }

    // The result: arrays of exactly the right length, none when nothing shows.
    public Vector3[] Vertices { get; private set; } = [];
    public Vector3[] Normals { get; private set; } = [];
    public Colour32[] Colours { get; private set; } = [];
    public int[] Indices { get; private set; } = [];

    public void Execute()
    {
        MeshBuffer buffer = Pool<MeshBuffer>.Rent();
        buffer.Clear();
        SolidBits solid = Pool<SolidBits>.Rent();
        // Rows of solid voxels are bits of one word, surroundings included: larger blocks are meshed in pieces.
        int above = IsOfBlocks ? 1 : 2, longest = SolidBits.k_side - 1 - above;
        for (int z = 0; z < Size.Z; z += longest)
            for (int y = 0; y < Size.Y; y += longest)
                for (int x = 0; x < Size.X; x += longest)
                    MeshPart(solid, above, buffer, (x, y, z), longest);
        Vertices = buffer.Vertices.AsSpan(0, buffer.VertexCount).ToArray();
        Normals = buffer.Normals.AsSpan(0, buffer.VertexCount).ToArray();
        Colours = buffer.Colours.AsSpan(0, buffer.VertexCount).ToArray();
        Indices = buffer.Indices.AsSpan(0, buffer.IndexCount).ToArray();
        Pool<SolidBits>.Return(solid);
        Pool<MeshBuffer>.Return(buffer);
    }

    private bool IsOfBlocks => Mode is MeshingMode.Greedy or MeshingMode.Culled;

    private void MeshPart(SolidBits solid, int above, MeshBuffer buffer, (int X, int Y, int Z) at, int longest)
    {
        var piece = new MeshPiece(
            Voxels, ModelSize, (Offset.X + at.X, Offset.Y + at.Y, Offset.Z + at.Z),
            new VoxelGrid(Math.Min(Size.X - at.X, longest), Math.Min(Size.Y - at.Y, longest), Math.Min(Size.Z - at.Z, longest)),
            new Vector3(at.X, at.Y, at.Z), VoxelSize);
        if (!solid.Read(piece, above))
            return;
        if (IsOfBlocks)
            new BlockMesher(piece, solid, buffer, OverlapAmount, SelfShadeIntensity, Mode == MeshingMode.Greedy).Run();
        else
            new SurfaceMesher(piece, solid, buffer, Mode == MeshingMode.Smooth).Run();
    }
}

/// <summary>What is meshed in one go: where it begins in the model, and where in the chunk its vertices lie.</summary>
internal readonly record struct MeshPiece(
    Voxel[] Voxels, VoxelGrid ModelSize, (int X, int Y, int Z) First, VoxelGrid Size, Vector3 Place, float VoxelSize);
