namespace Brelun.Xr;

/// <summary>
/// The room around the user where no device sees a real one: solid from the first frame, and but for the table gone
/// when the display shows a sky instead. The user starts in its middle; the table stands before them.
/// </summary>
public sealed partial class HomeRoom : Component
{
    private SceneObject m_looks = null!;

    /// <summary>Walls and furniture: they are there as long as they are seen.</summary>
    private SceneObject m_solids = null!;

    /// <summary>Under a sky the ground goes on. Made for the first one: most users never see it.</summary>
    private SceneObject? m_meadow;
    private MeshRenderer? m_tableShade;
    private SceneObject m_table = null!;

    internal static Bounds Inside => Bounds.FromMinMax(HomeShell.s_min, HomeShell.s_max);

    internal const float k_aroundHead = 0.2f;
    private const float k_aroundCamera = 0.08f;

    /// <summary>Where heads have room.</summary>
    internal static Bounds ForHeads => Inside.Grown(-k_aroundHead);

    /// <summary>
    /// The nearest place for a head. One sees over other furniture and may pass through it, but in the bookcase one would see
    /// only wood.
    /// </summary>
    internal static Vector3 FindRoomForHead(Vector3 head)
    {
        const float halfWidth = 0.5f + k_aroundHead, halfDepth = 0.15f + k_aroundHead;
        head = ForHeads.ClosestPoint(head);
        // The wall is behind it and at its right.
        float left = head.X - (s_shelf.X - halfWidth), front = head.Z - (s_shelf.Z - halfDepth);
        if (left <= 0 || front <= 0)
            return head;
        return left < front ? head with { X = head.X - left } : head with { Z = head.Z - front };
    }

    /// <summary>Around the user. Outdoors there are none.</summary>
    internal static bool HasWalls(World world) => world.Find<HomeRoom>() is not null && !GameCamera.main.ShowsSky;

    /// <summary>The nearest place from which a camera doesn't see through a wall.</summary>
    internal static Vector3 KeepInside(World world, Vector3 camera) => HasWalls(world) ? Inside.Grown(-k_aroundCamera).ClosestPoint(camera) : camera;

    /// <summary>Middle of the table top, as seen from the middle of the scene.</summary>
    public static Vector3 TableTop { get; } = new(0.08f, 0.92f, 1.08f);

    /// <summary>Where the middle of the scene is, as the table has it.</summary>
    internal Transform TablePlace => m_table.Transform;

    /// <summary>The scene stands on the table, so the table goes where the scene goes.</summary>
    internal void CarryTable(Transform stage)
    {
        m_table.Transform.SetPose(stage.Position, stage.Rotation);
        ShadeGrass();
        Get<PlacesAtTable>()!.TableHasMoved();
        Get<HomePlanes>()!.TableHasMoved();
    }

    /// <summary>Whether the scene with its table can be put on this.</summary>
    internal bool CarriesScene(Collider ground) => ground.SceneObject.Layer == Layers.Floor || !ground.SceneObject.IsBelow(SceneObject);

    /// <summary>Metres; nothing that is thrown or flies gets to its rim soon.</summary>
    private const float k_meadow = 400;

    private static readonly Vector3 s_sofa = new(0.93f, 0, 3.36f);
    private static readonly Vector3 s_shelf = new(2.72f, 0, 3.72f);
    private static readonly Vector3 s_pot = new(-2.32f, 0, 3.5f);
    private static readonly Vector3 s_frames = new(0, 0, 3.885f);

    /// <summary>The other half of the room: its pieces, their places, and how they are turned.</summary>
    private static readonly (string Name, Vector3 Place, float Turn)[] s_behind =
    [
        ("door", new(2.25f, 0, -2.9f), 0), ("sideboard", new(3.07f, 0, -0.55f), 0), ("armchair", new(-2, 0, -2.2f), 38),
        ("lamp", new(-1.28f, 0, -2.62f), 0), ("stool", new(-1.2f, 0, -1.98f), 20), ("prints", new(3.285f, 0, -0.5f), 0), ("pot", new(-2.32f, 0, 1.3f), 130),
    ];

    /// <summary>Painting the country takes as long as some frames.</summary>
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
            World.Service<Lighting>().Opening = null;
        }
    }

    [Template("Scene/Home room")]
    private static void Build(BuildScope scope)
    {
        SceneObject looks = scope.Child("Looks");
        scope.Child("Spots").Add<ContactSpots>();
        SceneObject table = scope.Child("Table");
        SceneObject solids = scope.Child("Solids");
        scope.Add<HomeRoom>(room => (room.m_looks, room.m_table, room.m_solids) = (looks, table, solids));
        scope.Add<PlacesAtTable>();
        scope.Add<HomeScanner>();
        scope.Add<HomePlanes>();
        HomeModels models = scope.World.Service<HomeModels>();
        foreach (Mesh piece in HomeShell.Pieces)
            Show(looks, piece.Name, default, piece, HomeModels.s_shell);
        foreach ((string name, Vector3 place) in (ReadOnlySpan<(string, Vector3)>)
            [("sofa", s_sofa), ("shelf", s_shelf), ("pot", s_pot), ("frames", s_frames)])
            Show(looks, name, place, models.MakeShaded(name));
        foreach ((string name, Vector3 place, float turn) in s_behind)
            Show(looks, name, place, models.MakeShaded(name)).Transform.LocalEuler = new Vector3(0, turn, 0);
        foreach (Mesh curtain in HomeWindows.MakeCurtains())
            Show(looks, curtain.Name, default, curtain);
        Show(looks, "Rug", default, HomeRug.Make(), HomeModels.s_surface);
        Show(looks, "Lamp shades", default, HomeLamps.MakeShades(), HomeLamps.s_shade);
        Show(looks, "Lamp light", default, HomeLamps.MakeGlow(), HomeLamps.s_glow);
        Show(looks, "Window frames", default, HomeWindows.MakeFrames());
        Show(looks, "Shades", default, HomeShades.Make(), HomeShades.s_material);
        // Things stand on it under any sky.
        Show(table, "Legs", TableTop with { Y = 0 }, models.MakeShaded("table"));
        Show(table, "Top", TableTop with { Y = 0 }, HomeModels.MakeTableTop());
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
        foreach (Mesh piece in Meadow.Land)
            Show(meadow, piece.Name, default, piece, Meadow.s_material);
        Show(meadow, "Shades", default, Meadow.Shades, Meadow.s_shade);
        foreach ((Vector3 foot, float height) in Meadow.Trees)
            AddBoxes(trees, Layers.SpatialMapping,
                (new Vector3(0.08f, 0.5f, 0.08f) * height, foot + Vector3.UnitY * 0.25f * height),
                (new Vector3(0.42f, 0.5f, 0.42f) * height, foot + Vector3.UnitY * 0.68f * height));
        m_tableShade = Show(meadow, "Shade of the table", default, Meadow.Shades, Meadow.s_shade).Get<MeshRenderer>();
        ShadeGrass();
        return meadow;
    }

    private void ShadeGrass()
    {
        const float aboveGrass = 0.004f;
        if (m_tableShade.OrNull() is not { } shade)
            return;
        shade.Transform.Position = TablePlace.ToWorldPoint(TableTop) with { Y = aboveGrass };
        shade.Mesh = HomeShades.MakeBelow(TablePlace.Rotation, TableTop, s_tableTopSize, World.Service<Lighting>().ToSun);
    }

    private static SceneObject Show(SceneObject parent, string name, Vector3 place, Mesh mesh, Material? material = null)
    {
        SceneObject thing = parent.World.CreateObject(name, parent);
        thing.Transform.LocalPosition = place;
        thing.Add<MeshRenderer>(renderer =>
        {
            (renderer.Mesh, renderer.Material) = (mesh, material ?? HomeModels.s_surface);
            // All others have their shade baked in.
            renderer.CastsShadows = name is "Legs" or "Top";
            renderer.ReceivesShadows = renderer.CastsShadows || name == "Floor";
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
        AddBoxes(scope.Child("Solid", TableTop with { Y = 0 }, parent: table), Layers.SpatialMapping,
            (new(s_tableTopSize.X, 0.036f, s_tableTopSize.Y), new(0, 0.902f, 0)), (new(1.74f, 0.07f, 0.71f), new(0, 0.848f, 0)),
            (new(0.05f, 0.86f, 0.05f), new(0.86f, 0.43f, 0.345f)), (new(0.05f, 0.86f, 0.05f), new(-0.86f, 0.43f, 0.345f)),
            (new(0.05f, 0.86f, 0.05f), new(0.86f, 0.43f, -0.345f)), (new(0.05f, 0.86f, 0.05f), new(-0.86f, 0.43f, -0.345f)));
        AddBoxes(scope.Child("Sofa", s_sofa, parent: solids), Layers.SpatialMapping,
            (new(1.8f, 0.38f, 0.8f), new(0, 0.285f, -0.02f)), (new(2.02f, 0.84f, 0.3f), new(0, 0.42f, 0.32f)),
            (new(0.17f, 0.59f, 0.86f), new(0.955f, 0.295f, 0)), (new(0.17f, 0.59f, 0.86f), new(-0.955f, 0.295f, 0)));
        AddCushions(scope, solids);
        // Its boards have room for toys, before and above what stands on them.
        AddBoxes(scope.Child("Shelf", s_shelf, parent: solids), Layers.SpatialMapping,
            (new(0.03f, 1.86f, 0.3f), new(0.485f, 0.93f, 0)), (new(0.03f, 1.86f, 0.3f), new(-0.485f, 0.93f, 0)),
            (new(0.96f, 0.073f, 0.29f), new(0, 0.0365f, 0)), (new(0.96f, 0.026f, 0.29f), new(0, 0.46f, 0)), (new(0.96f, 0.026f, 0.29f), new(0, 0.86f, 0)),
            (new(0.96f, 0.026f, 0.29f), new(0, 1.24f, 0)), (new(0.96f, 0.026f, 0.29f), new(0, 1.6f, 0)), (new(0.96f, 0.026f, 0.29f), new(0, 1.845f, 0)),
            (new(0.92f, 0.23f, 0.12f), new(0, 0.588f, 0.08f)), (new(0.59f, 0.23f, 0.12f), new(-0.165f, 0.988f, 0.08f)),
            (new(0.63f, 0.23f, 0.12f), new(0.145f, 1.368f, 0.08f)),
            (new(0.14f, 0.18f, 0.14f), new(0.24f, 0.964f, 0)), (new(0.13f, 0.16f, 0.13f), new(-0.28f, 1.334f, 0)),
            (new(0.3f, 0.14f, 0.24f), new(-0.28f, 0.145f, 0)), (new(0.3f, 0.14f, 0.24f), new(0.2f, 0.145f, 0)));
        AddBoxes(scope.Child("Pot", s_pot, parent: solids), Layers.SpatialMapping, (new(0.28f, 0.24f, 0.28f), new(0, 0.12f, 0)));
        AddSolidsBehind(scope, solids);
        // As far from the wall as what is painted in them: other pictures hang before it.
        AddBoxes(scope.Child("Frames", s_frames, parent: solids), Layers.SpatialMapping,
            (new(0.46f, 0.58f, 0.041f), new(0.42f, 1.52f, 0)), (new(0.36f, 0.46f, 0.041f), new(0.98f, 1.46f, 0)), (new(0.4f, 0.52f, 0.041f), new(1.5f, 1.52f, 0)));
    }

    private static void AddSolidsBehind(BuildScope scope, SceneObject solids)
    {
        foreach ((string name, Vector3 place, float turn) in s_behind)
        {
            SceneObject thing = scope.Child(name, place, Rotation.FromEuler(0, turn, 0), solids);
            AddBoxes(thing, Layers.SpatialMapping, name switch
            {
                "door" => [(new(1.06f, 2.17f, 0.05f), new(0, 1.085f, 0.025f))],
                "sideboard" => [(new(0.44f, 0.50f, 1.70f), new(0, 0.45f, 0)), (new(0.13f, 0.42f, 0.13f), new(0, 0.91f, -0.62f))],
                "armchair" => [(new(0.78f, 0.34f, 0.74f), new(0, 0.31f, 0)), (new(0.14f, 0.48f, 0.76f), new(0.33f, 0.35f, 0)),
                    (new(0.14f, 0.48f, 0.76f), new(-0.33f, 0.35f, 0)), (new(0.66f, 0.62f, 0.2f), new(0, 0.59f, -0.32f))],
                "lamp" => [(new(0.26f, 0.022f, 0.26f), new(0, 0.011f, 0)), (new(0.024f, 1.5f, 0.024f), new(0, 0.77f, 0)), (new(0.32f, 0.26f, 0.32f), new(0, 1.49f, 0))],
                "stool" => [(new(0.36f, 0.03f, 0.36f), new(0, 0.457f, 0)), (new(0.2f, 0.44f, 0.2f), new(0, 0.22f, 0))],
                "prints" => [(new(0.03f, 0.48f, 0.64f), new(0, 1.58f, 0.22f)), (new(0.03f, 0.48f, 0.37f), new(0, 1.58f, -0.42f))],
                _ => (ReadOnlySpan<(Vector3, Vector3)>)[(new(0.28f, 0.24f, 0.28f), new(0, 0.12f, 0))],
            });
        }
    }

    /// <summary>Those of the sofa: too soft to carry something, but what arrives isn't put into them.</summary>
    private static void AddCushions(BuildScope scope, SceneObject solids)
    {
        foreach ((Vector3 size, Vector3 place, Vector3 turn) in (ReadOnlySpan<(Vector3, Vector3, Vector3)>)
        [
            (new(0.42f, 0.4f, 0.13f), new(-0.62f, 0.64f, 0.09f), new(16, 12, 4)), (new(0.38f, 0.36f, 0.12f), new(0.66f, 0.62f, 0.09f), new(18, -14, -6)),
            (new(0.86f, 0.42f, 0.2f), new(-0.435f, 0.63f, 0.27f), new(10, 0, 0)), (new(0.86f, 0.42f, 0.2f), new(0.435f, 0.63f, 0.27f), new(10, 0, 0)),
        ])
        {
            SceneObject cushion = scope.Child("Cushion", s_sofa + place, Rotation.FromEuler(turn.X, turn.Y, turn.Z), solids);
            cushion.Layer = Layers.SpatialMapping;
            cushion.Add<BoxCollider>(box => (box.Size, box.IsTrigger) = (size, true));
        }
    }

    private static void AddBoxes(SceneObject thing, int layer, params ReadOnlySpan<(Vector3 Size, Vector3 Center)> boxes)
    {
        thing.Layer = layer;
        foreach ((Vector3 size, Vector3 center) in boxes)
            thing.Add<BoxCollider>(box => (box.Size, box.Center) = (size, center));
    }

    /// <summary>Through the open side by the table, and six panes of a window whose light falls on the far wall.</summary>
    private static void LetSunIn(Lighting lighting)
    {
        lighting.WindowWall = -2.75f;
        lighting.Opening = new Vector4(-1.81f, 0.45f, 2.69f, 9);
        lighting.LargeWindow = new Vector4(-1.53f, 0.33f, 0.57f, 2.43f);
        lighting.LargeWindowBars = new Vector4(-0.92f, -0.28f, 1.5f, 0.03f);
        lighting.PaneColumns = [new(2.30f, 2.81f), new(2.86f, 3.37f)];
        lighting.PaneRows = [new(1.30f, 1.91f), new(1.96f, 2.57f), new(2.62f, 3.23f)];
    }
}
