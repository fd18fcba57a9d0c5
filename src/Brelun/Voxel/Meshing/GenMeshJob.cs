namespace Brelun.VoxelEngine;

/// <summary>
/// Turns one block of a model's voxels into a mesh. Neighbouring blocks are looked at too, so that nothing shows where
/// they meet.
/// </summary>
internal sealed class GenMeshJob : I_Job
{
    /// <summary>Most corners of a chunk's mesh in what strangers bring. A chunk of usual size can't have so many.</summary>
    private const int k_mostCorners = 2_000_000;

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

    /// <summary>Where the mesh gets its memory; null asks nobody.</summary>
    public FileMemory? Pot { get; init; }

    /// <summary>Goes back with the mesh.</summary>
    public FileMemory.Share? Memory { get; private set; }

    /// <summary>There was no memory: nothing shows.</summary>
    public bool IsRefused { get; private set; }

    // The result: arrays of exactly the right length, none when nothing shows.
    public Vector3[] Vertices { get; private set; } = [];
    public Vector3[] Normals { get; private set; } = [];
    public Colour32[] Colours { get; private set; } = [];
    public int[] Indices { get; private set; } = [];

    private bool IsOfBlocks => Mode is MeshingMode.Greedy or MeshingMode.Culled;

    public void Execute()
    {
        if (IsOfBlocks)
            BuildBlocks();
        else
            BuildSurface();
    }

    private void BuildBlocks()
    {
        BlockFaces faces = Pool<BlockFaces>.Rent();
        faces.Clear();
        ForEachPiece(1, (piece, solid) =>
        {
            new BlockMesher(piece, solid, faces, SelfShadeIntensity > 0, Mode == MeshingMode.Greedy).Run();
            return faces.Count * 4;
        });
        if (MakeArrays(faces.Count * 4, faces.Count * 6))
            faces.Write(Vertices, Normals, Colours, Indices, VoxelSize, OverlapAmount, SelfShadeIntensity);
        Pool<BlockFaces>.Return(faces);
    }

    private void BuildSurface()
    {
        MeshBuffer buffer = Pool<MeshBuffer>.Rent();
        buffer.Clear();
        SurfaceVertices vertices = Pool<SurfaceVertices>.Rent();
        ForEachPiece(2, (piece, solid) =>
        {
            new SurfaceMesher(piece, solid, buffer, vertices, Mode == MeshingMode.Smooth).Run();
            return buffer.VertexCount;
        });
        Pool<SurfaceVertices>.Return(vertices);
        if (MakeArrays(buffer.VertexCount, buffer.IndexCount))
        {
            buffer.Vertices.AsSpan(0, buffer.VertexCount).CopyTo(Vertices);
            buffer.Normals.AsSpan(0, buffer.VertexCount).CopyTo(Normals);
            buffer.Colours.AsSpan(0, buffer.VertexCount).CopyTo(Colours);
            buffer.Indices.AsSpan(0, buffer.IndexCount).CopyTo(Indices);
        }
        Pool<MeshBuffer>.Return(buffer);
    }

    /// <summary>Makes the arrays of the mesh; false when there is nothing to write into them, or no memory for them.</summary>
    private bool MakeArrays(int vertices, int indices)
    {
        if (vertices == 0 || IsRefused)
            return false;
        Memory = Pot?.TryTake(VoxelMemory.ForMesh(vertices));
        IsRefused = Pot is not null && Memory is null;
        if (IsRefused)
            return false;
        Vertices = GC.AllocateUninitializedArray<Vector3>(vertices);
        Normals = GC.AllocateUninitializedArray<Vector3>(vertices);
        Colours = GC.AllocateUninitializedArray<Colour32>(vertices);
        Indices = GC.AllocateUninitializedArray<int>(indices);
        return true;
    }

    /// <summary>Whether a mesh has too many corners for the memory that is left. It is asked on the way, since that takes memory, too.</summary>
    private bool IsTooMuch(int corners) => Pot is not null && (corners > k_mostCorners || VoxelMemory.ForMesh(corners) > Pot.Left);

    /// <summary>Meshes the chunk in pieces: rows of solid voxels are bits of one word, surroundings included, and larger blocks don't fit.</summary>
    /// <param name="above">How many voxels beyond a piece it takes to mesh it.</param>
    /// <param name="mesh">Tells how many corners there are by then.</param>
    private void ForEachPiece(int above, Func<MeshPiece, SolidBits, int> mesh)
    {
        SolidBits solid = Pool<SolidBits>.Rent();
        int longest = SolidBits.k_side - 1 - above;
        for (int z = 0; z < Size.Z; z += longest)
            for (int y = 0; y < Size.Y; y += longest)
                for (int x = 0; x < Size.X; x += longest)
                {
                    var piece = new MeshPiece(
                        Voxels, ModelSize, (Offset.X + x, Offset.Y + y, Offset.Z + z),
                        new VoxelGrid(Math.Min(Size.X - x, longest), Math.Min(Size.Y - y, longest), Math.Min(Size.Z - z, longest)),
                        new Vector3(x, y, z), VoxelSize);
                    if (!IsRefused && solid.Read(piece, above))
                        IsRefused = IsTooMuch(mesh(piece, solid));
                }
        Pool<SolidBits>.Return(solid);
    }
}

/// <summary>What is meshed in one go: where it begins in the model, and where in the chunk its vertices lie.</summary>
internal readonly record struct MeshPiece(
    Voxel[] Voxels, VoxelGrid ModelSize, (int X, int Y, int Z) First, VoxelGrid Size, Vector3 Place, float VoxelSize);
