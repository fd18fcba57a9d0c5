namespace Brelun.House;

/// <summary>
/// The room around the user where no device sees a real one: solid from the first frame, and but for the table gone
/// when the display shows a sky instead. The user starts in its middle; the table stands before them.
/// </summary>
public sealed partial class HomeRoom : Component
{
    private SceneObject m_looks = null!;

    /// <summary>What hangs on the walls, with its shades.</summary>
    private SceneObject m_hangings = null!;

    /// <summary>Walls and furniture: they are there as long as they are seen.</summary>
    private SceneObject m_solids = null!;

    /// <summary>The ground that goes on under a sky. Made for the first one: most users never see it.</summary>
    private SceneObject? m_meadow;
    private SceneObject m_table = null!;

    /// <summary>What photographs show of it. The edges of most would cut off what hangs on the walls.</summary>
    internal IEnumerable<SceneObject> ForPhotographs => SceneObject.Children.Concat(m_looks.Children).Where(part => part != m_looks && part != m_hangings);

    internal static Bounds Inside => Bounds.FromMinMax(HomeShell.s_min, HomeShell.s_max);

    internal const float k_aroundHead = 0.2f;
    private const float k_aroundCamera = 0.08f;

    internal static Bounds ForHeads => Inside.Grown(-k_aroundHead);

    /// <summary>The bookcase with what is between its boards, where a camera would see only wood.</summary>
    internal static Bounds Bookcase { get; } = Bounds.FromSize(HomeFurniture.s_shelf.Place + new Vector3(0, 0.93f, -0.04f), new Vector3(1, 1.86f, 0.38f));

    /// <summary>The nearest place for a head. One sees over other furniture and may pass through it, but not in the bookcase.</summary>
    /// <param name="around">From walls.</param>
    internal static Vector3 FindRoomForHead(Vector3 head, float around)
    {
        Bounds room = Inside.Grown(-around);
        head = ForHeads.ClosestPoint(room.ClosestPoint(head) with { Y = head.Y });
        // The wall is behind it and at its right.
        Vector3 corner = Bookcase.Grown(around).Min;
        float left = head.X - corner.X, front = head.Z - corner.Z;
        if (left <= 0 || front <= 0)
            return head;
        return left < front ? head with { X = head.X - left } : head with { Z = head.Z - front };
    }

    /// <summary>Whether there are walls around the user. Outdoors there are none.</summary>
    internal static bool HasWalls(World world) => world.Find<HomeRoom>() is not null && !GameCamera.main.ShowsSky;

    /// <summary>The nearest place from which a camera doesn't see through a wall.</summary>
    internal static Vector3 KeepInside(World world, Vector3 camera) => HasWalls(world) ? Inside.Grown(-k_aroundCamera).ClosestPoint(camera) : camera;

    /// <summary>Middle of the table top, as seen from the middle of the scene.</summary>
    public static Vector3 TableTop { get; } = new(0.08f, 0.92f, 1.08f);

    /// <summary>Where the middle of the scene is, as the table has it.</summary>
    internal Transform TablePlace => m_table.Transform;

    /// <summary>Puts the table where the scene goes: the scene stands on it.</summary>
    internal void CarryTable(Transform stage)
    {
        m_table.Transform.SetPose(stage.Position, stage.Rotation);
        Get<PlacesAtTable>()!.TableHasMoved();
        Get<HomePlanes>()!.TableHasMoved();
    }

    /// <summary>Whether the scene with its table can be put on this.</summary>
    internal bool CarriesScene(Collider ground) => ground.SceneObject.Layer == Layers.Floor || !ground.SceneObject.IsBelow(SceneObject);

    /// <summary>Whether shadows are seen on this part of the room: on the floor and on the table.</summary>
    internal bool TakesShadows(Collider ground) => ground.SceneObject.Layer == Layers.Floor || ground.SceneObject.IsBelow(m_table);

    /// <summary>Size of the meadow in metres: nothing that is thrown or flies gets to its rim soon.</summary>
    private const float k_meadow = 400;

    /// <summary>Paints the country outside in the background, as that takes as long as some frames.</summary>
    protected override void OnStart() => World.Background.Run(this, () => Meadow.BehindWindows, outside =>
    {
        foreach (Mesh piece in outside)
            Show(m_looks, "Outside", new Vector3(0, -0.3f, 0), piece, Meadow.s_behindWindows);
    });

    protected override void OnFrame()
    {
        bool isShown = !GameCamera.main.ShowsSky;
        if (m_looks.IsActive == isShown)
            return;
        if (isShown)
            TakeFurnitureIn();
        else
            LeaveFurnitureOut();
        m_looks.SetActive(isShown);
        m_solids.SetActive(isShown);
        if (isShown)
        {
            m_meadow.OrNull()?.SetActive(false);
            World.NotifyAll("OnRoomIsBack");
            LetSunIn(World.Service<Lighting>());
        }
        else
        {
            m_meadow = m_meadow.OrNull() ?? MakeMeadow();
            m_meadow.SetActive(true);
            LetAirIn(World.Service<Lighting>());
        }
    }

    [Template("Scene/Home room")]
    private static void Build(BuildScope scope)
    {
        SceneObject looks = scope.Child("Looks"), hangings = scope.Child("Hangings", parent: looks);
        scope.Child("Spots").Add<ContactSpots>();
        SceneObject table = scope.Child("Table");
        SceneObject solids = scope.Child("Solids");
        var standing = new List<(SceneObject Look, SceneObject Solid)>();
        scope.Add<HomeRoom>(room => (room.m_looks, room.m_hangings, room.m_table, room.m_solids, room.m_standing) = (looks, hangings, table, solids, standing));
        scope.Add<PlacesAtTable>();
        scope.Add<HomeScanner>();
        scope.Add<HomePlanes>();
        HomeModels models = scope.World.Service<HomeModels>();
        foreach (Mesh piece in HomeShell.Walls)
            Show(looks, piece.Name, default, piece, HomeModels.s_shell);
        foreach (Mesh piece in HomeShell.Floor)
            Show(looks, piece.Name, default, piece, HomeModels.s_shell).Get<MeshRenderer>()!.ReceivesShadows = true;
        foreach (Furniture piece in HomeFurniture.s_all)
        {
            SceneObject solid = AddSolid(scope, piece, solids);
            if (!piece.HasShapes)
                continue;
            SceneObject look = Show(piece.HangsOnWall ? hangings : looks, piece.Name, piece.Place, models.GetShaded(piece.Name));
            look.Transform.LocalEuler = new Vector3(0, piece.Turn, 0);
            if (piece.ShadeOnFloor is not null)
                standing.Add((look, solid));
        }
        foreach (Mesh curtain in HomeWindows.MakeCurtains())
            Show(looks, curtain.Name, default, curtain);
        Show(looks, "Rug", default, HomeRug.Make()).Get<MeshRenderer>()!.ReceivesShadows = true;
        Show(looks, "Lamp shades", default, HomeLamps.MakeShades(), HomeLamps.s_shade);
        Show(looks, "Lamp light", default, HomeLamps.MakeGlow(), HomeLamps.s_glow);
        Show(looks, "Window frames", default, HomeWindows.MakeFrames());
        foreach (IGrouping<bool, Furniture> pieces in HomeFurniture.s_all.GroupBy(static piece => piece.HangsOnWall))
            Show(pieces.Key ? hangings : looks, "Shades", default, HomeShades.Make(pieces), HomeShades.s_material);
        // Things stand on it under any sky.
        foreach ((string name, Mesh part) in (ReadOnlySpan<(string, Mesh)>)[("Legs", models.GetShaded("table")), ("Top", HomeModels.MakeTableTop())])
        {
            MeshRenderer shown = Show(table, name, TableTop with { Y = 0 }, part).Get<MeshRenderer>()!;
            shown.CastsShadows = shown.ReceivesShadows = true;
        }
        scope.World.CreateObject("Hidden by the table", table).Add<Occluder>(occluder =>
        {
            occluder.Transform.LocalPosition = TableTop;
            occluder.Size = new Vector2(1.87f, 0.82f);
        });
        AddSolids(scope, table, solids);
        LetSunIn(scope.World.Service<Lighting>());
    }

    private SceneObject MakeMeadow()
    {
        SceneObject meadow = World.CreateObject("Meadow", SceneObject), trees = World.CreateObject("Trees", meadow);
        AddBoxes(meadow, Layers.Floor, (new(k_meadow, 0.5f, k_meadow), new(0, -0.25f, 0)));
        foreach (Mesh piece in (IEnumerable<Mesh>)[.. Meadow.Land, .. Meadow.Flowers])
            Show(meadow, piece.Name, default, piece, Meadow.s_material);
        Show(meadow, "Shades", default, Meadow.Shades, Meadow.s_shade);
        World.CreateObject("Shades of things", meadow).Add<GrassShades>();
        World.CreateObject("Details of the ground", meadow).Add<GroundDetails>();
        foreach ((Meadow.Tree tree, Mesh mesh) in Meadow.NearTrees)
            Show(meadow, mesh.Name, tree.Foot, mesh, Meadow.s_material);
        foreach (Meadow.Tree tree in Meadow.Trees)
            AddBoxes(trees, Layers.SpatialMapping, tree.Solids);
        return meadow;
    }

    /// <summary>Adds an object with a mesh whose shade is in its colours.</summary>
    private static SceneObject Show(SceneObject parent, string name, Vector3 place, Mesh mesh, Material? material = null)
    {
        SceneObject thing = parent.World.CreateObject(name, parent);
        thing.Transform.LocalPosition = place;
        thing.Add<MeshRenderer>(renderer =>
        {
            (renderer.Mesh, renderer.Material) = (mesh, material ?? HomeModels.s_surface);
            renderer.CastsShadows = renderer.ReceivesShadows = false;
        });
        return thing;
    }

    private static void AddSolids(BuildScope scope, SceneObject table, SceneObject solids)
    {
        const float thick = 0.5f;
        (Vector3 min, Vector3 max) = (HomeShell.s_min, HomeShell.s_max);
        Vector3 size = max - min, middle = (min + max) / 2;
        AddBoxes(scope.Child("Floor"), Layers.Floor, (new(size.X + 2 * thick, thick, size.Z + 2 * thick), new(middle.X, -thick / 2, middle.Z)));
        // They go on beyond each other and the floor: what is stuck in one leaves it by the shortest way, which has to be the room's.
        Vector3 beyond = size + new Vector3(2 * thick);
        AddBoxes(scope.Child("Walls", parent: solids), Layers.SpatialMapping,
            (beyond with { X = thick }, middle with { X = min.X - thick / 2 }),
            (beyond with { X = thick }, middle with { X = max.X + thick / 2 }),
            (beyond with { Z = thick }, middle with { Z = min.Z - thick / 2 }),
            (beyond with { Z = thick }, middle with { Z = max.Z + thick / 2 }),
            (beyond with { Y = thick }, middle with { Y = max.Y + thick / 2 }));
        // Pictures hang beside them or before them. What falls along a wall isn't caught there.
        SceneObject trims = scope.Child("Trims", parent: solids);
        foreach ((float foot, float height, float depth) in HomeShell.s_trims)
        {
            Vector3 along = size with { Y = height }, center = middle with { Y = foot + height / 2 };
            AddBoxes(trims, Layers.SpatialMapping,
                (along with { X = depth }, center with { X = min.X + depth / 2 }), (along with { X = depth }, center with { X = max.X - depth / 2 }),
                (along with { Z = depth }, center with { Z = min.Z + depth / 2 }), (along with { Z = depth }, center with { Z = max.Z - depth / 2 }));
        }
        AddBoxes(trims, Layers.SpatialMapping, HomeWindows.Sills);
        foreach (BoxCollider trim in trims.GetAll<BoxCollider>())
            trim.IsTrigger = true;
        AddBoxes(scope.Child("Solid", TableTop with { Y = 0 }, parent: table), Layers.SpatialMapping,
            (new(s_tableTopSize.X, 0.036f, s_tableTopSize.Y), new(0, 0.902f, 0)), (new(1.74f, 0.07f, 0.71f), new(0, 0.848f, 0)),
            (new(0.05f, 0.86f, 0.05f), new(0.86f, 0.43f, 0.345f)), (new(0.05f, 0.86f, 0.05f), new(-0.86f, 0.43f, 0.345f)),
            (new(0.05f, 0.86f, 0.05f), new(0.86f, 0.43f, -0.345f)), (new(0.05f, 0.86f, 0.05f), new(-0.86f, 0.43f, -0.345f)));
    }

    private static SceneObject AddSolid(BuildScope scope, Furniture piece, SceneObject solids)
    {
        SceneObject thing = scope.Child(piece.Name, piece.Place, Rotation.FromEuler(0, piece.Turn, 0), solids);
        AddBoxes(thing, Layers.SpatialMapping, piece.Solids);
        foreach ((Vector3 size, Vector3 place, Vector3 turn) in piece.Cushions)
            AddSoft("Cushion", size, place, Rotation.FromEuler(turn.X, turn.Y, turn.Z));
        if (piece.Leaves is var (crown, middle))
            AddSoft("Leaves", crown, middle, Quaternion.Identity).Add<Leaves>();
        return thing;

        SceneObject AddSoft(string name, Vector3 size, Vector3 place, Quaternion rotation)
        {
            SceneObject soft = scope.Child(name, place, rotation, thing);
            soft.Layer = Layers.SpatialMapping;
            soft.Add<BoxCollider>(box => (box.Size, box.IsTrigger) = (size, true));
            return soft;
        }
    }

    private static void AddBoxes(SceneObject thing, int layer, params ReadOnlySpan<(Vector3 Size, Vector3 Center)> boxes)
    {
        thing.Layer = layer;
        foreach ((Vector3 size, Vector3 center) in boxes)
            thing.Add<BoxCollider>(box => (box.Size, box.Center) = (size, center));
    }

    /// <summary>Lets the sun in through the open side by the table, and through six panes of a window whose light falls on the far wall.</summary>
    private static void LetSunIn(Lighting lighting)
    {
        var usual = new Lighting();
        (lighting.Air, lighting.AirDensity) = (usual.Air, usual.AirDensity);
        lighting.WindowWall = -2.75f;
        // Any higher, and the wall opposite would look as if half of it were painted white.
        lighting.Opening = new Vector4(-1.81f, 0.45f, 2.69f, 6.7f);
        lighting.LargeWindow = new Vector4(-1.53f, 0.33f, 0.57f, 2.43f);
        lighting.LargeWindowBars = new Vector4(-0.92f, -0.28f, 1.5f, 0.03f);
        lighting.PaneColumns = [new(2.30f, 2.81f), new(2.86f, 3.37f)];
        lighting.PaneRows = [new(1.30f, 1.91f), new(1.96f, 2.57f), new(2.62f, 3.23f)];
    }

    /// <summary>Gives the light the meadow's own air, as it looks when it is mixed with light in place of painted colours.</summary>
    private static void LetAirIn(Lighting lighting)
    {
        lighting.Opening = null;
        (lighting.Air, lighting.AirDensity) = (new Vector3(1.73f, 1.89f, 1.43f), 0.004f);
    }
}
