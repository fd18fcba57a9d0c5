using Platform.Xr;

namespace Brelun.House;

/// <summary>Finds the built-in room as a headset finds a real one: a piece after the other, once it is near enough.</summary>
internal sealed class HomeScanner : Component, I_MeshSubsystem
{
    private const float k_secondsForPiece = 0.4f;

    /// <summary>Metres of the coarsest squares. The finest are a quarter of it.</summary>
    private const float k_coarse = 0.4f;

    /// <summary>Metres up to which a thing is furniture: longer ones enclose the room.</summary>
    private const float k_furniture = 2.5f;

    private readonly List<Found> m_pieces = [];
    private Bounds m_volume;

    public bool IsRunning { get; private set; }
    public float Density { get; set; }

    protected override void OnCreated() => World.Xr.Meshes = this;

    public void Start()
    {
        IsRunning = true;
        if (m_pieces.Count == 0)
            foreach (IGrouping<SceneObject, BoxCollider> thing in
                SceneObject.GetAllBelow<BoxCollider>().Where(static box => !box.IsTrigger).GroupBy(static box => box.SceneObject))
                m_pieces.AddRange(Cut(thing.Key.Transform, [.. thing.Select(box => Bounds.FromSize(box.Center, box.Size))]).Select(piece => new Found(piece)));
    }

    public void Stop() => IsRunning = false;
    public void SetBoundingVolume(Pose center, Vector3 extents) => m_volume = new Bounds(center.Position, extents);

    public bool TryGetMeshInfos(List<MeshInfo> into)
    {
        for (int i = 0; i < m_pieces.Count; i++)
        {
            Found piece = m_pieces[i];
            if (piece.Given is { } given)
                into.Add(new MeshInfo((UInt128)i, given == (Density, piece.Shape.Place) ? MeshChange.Unchanged : MeshChange.Updated));
            else if (piece.Shape.IsNear(m_volume))
                into.Add(new MeshInfo((UInt128)i, MeshChange.Added));
        }
        return IsRunning;
    }

    public void Generate(UInt128 id, Mesh target, Action<MeshGeneration> done) => After(k_secondsForPiece, () =>
    {
        Found piece = m_pieces[(int)id];
        (float density, Matrix4x4 place) = (Density, piece.Shape.Place);
        BakedMeshes baked = World.Physics.Baked;
        World.Background.Run(this, () =>
        {
            piece.Shape.Fill(target, k_coarse * MathF.Pow(0.25f, density), place);
            baked.Bake(target, convex: false);
            return density;
        }, _ =>
        {
            piece.Given = (density, place);
            done(new MeshGeneration(id, target, IsSuccess: true));
        }, failure =>
        {
            Log.Error("A piece of the room could not be scanned", failure);
            done(new MeshGeneration(id, target, IsSuccess: false));
        });
    });

    /// <summary>Cuts the room into the pieces that are found: each wall by itself, floor and ceiling in halves, furniture whole.</summary>
    private static IEnumerable<ScannedPiece> Cut(Transform thing, Bounds[] boxes)
    {
        if (boxes.All(box => MathF.Max(box.Size.X, box.Size.Z) < k_furniture))
            return [new ScannedPiece(thing, boxes, new Bounds(Vector3.UnitY * k_furniture, new Vector3(k_furniture)))];
        Bounds room = Bounds.FromMinMax(HomeShell.s_min, HomeShell.s_max);
        var half = new Vector3(0, 0, room.Extents.Z);
        return boxes.SelectMany(box => MathF.Min(box.Size.X, box.Size.Z) < k_furniture
            ? (IEnumerable<Bounds>)[room]
            : [Bounds.FromMinMax(room.Min, room.Max - half), Bounds.FromMinMax(room.Min + half, room.Max)], (box, part) => new ScannedPiece(thing, [box], part));
    }

    private sealed class Found(ScannedPiece shape)
    {
        internal ScannedPiece Shape => shape;

        /// <summary>Density and place of the mesh that was last given out.</summary>
        internal (float, Matrix4x4)? Given { get; set; }
    }
}
