/*
 * Renders small worlds without a visible window and checks the pixels: against a stored picture,
 * against a second camera, or at points whose colour is known beforehand. The tests place things
 * with AddCamera and Add, then let the GameView draw the World. Read gives the bytes of the view
 * itself, while a camera with a Target leaves its picture in that texture. In both, a pixel takes
 * four bytes, red first, and rows run from the top down, whereas viewport heights run from the
 * bottom up.
 */
using System.Numerics;
using Brelun.Content;
using Brelun.Startup;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;

namespace Desktop.Tests.Graphics;

[Collection(WindowCollection.k_name)]
public sealed class PictureTests : WorldTest
{
    /// <summary>
    /// The pixel arithmetic of the tests rests on this size, and room.png must have it too, because
    /// pictures of unequal length fail the comparison.
    /// </summary>
    private const int k_width = 640, k_height = 360;

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = k_width, Height = k_height });

    /// <summary>
    /// The room with one thing of each kind of surface before its window light. Whoever changes the look on purpose
    /// puts the new picture, whose place the failure names, over the stored one.
    /// </summary>
    [Fact]
    public void Room_and_surfaces_look_as_they_did()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        World world = AddWorld(new WorldOptions { Templates = templates });
        using World.Visit visit = world.Enter();
        world.Instantiate(templates.Find("Scene/Home room")!);
        AddCamera(new Vector3(0, 1.6f, 0), pitch: 20);
        Colour orange = Colour.Hex("#E4573D");
        Material[] surfaces =
        [
            new(Shading.Lit, orange),
            new(Shading.Lit, orange) { Metallic = 1, Roughness = 0.2f },
            new(Shading.Lit, Colour.White) { Texture = Checkers() },
            new(Shading.Unlit, orange),
            new(Shading.MatCap, orange),
            new(Shading.Hologram, orange),
            new(Shading.Rim, orange.WithAlpha(0.3f)) { Accent = Colour.Hex("#8FD8FF"), IsTransparent = true },
            new(Shading.Interface, Colour.Hex("#5650A6")) { Accent = Colour.Hex("#8F8CFF") },
        ];
        // Boxes and spheres take turns, so each surface is seen on one of the two shapes; adding a
        // surface moves none of the earlier ones, but changes the picture.
        for (int i = 0; i < surfaces.Length; i++)
        {
            Add(i % 2 == 0 ? Primitives.Box : Primitives.Sphere, surfaces[i], new Vector3(-0.62f + i * 0.2f, 0.99f, 1.1f), 0.13f);
            // Behind each one, to be hidden or seen through it.
            Add(Primitives.Box, surfaces[0], new Vector3(-0.58f + i * 0.22f, 0.96f, 1.35f), 0.07f);
        }
        world.CreateObject("Line").Add<LineRenderer>(line =>
        {
            line.Material = new Material(Shading.Unlit, Colour.White) { IsTransparent = true };
            line.Points = [new(0.3f, 1.1f, 0.5f), new(-0.4f, 1.3f, 1.4f)];
            (line.StartWidth, line.EndColour) = (0.01f, Colour.Hex("#4CC3FF"));
        });

        m_view.AssertLooksLike(World, "room.png");
    }

    /// <summary>Lines nearer to each other than points would draw stripes that aren't there.</summary>
    /// <param name="cells">Across the picture.</param>
    [Theory]
    [InlineData(32, 32)]
    [InlineData(250, 50)]
    [InlineData(900, 36)]
    public void Of_a_grid_too_fine_for_the_picture_every_fifth_line_is_seen(int cells, int seen)
    {
        AddCamera(new Vector3(0, 0, -1), pitch: 0);
        // The width that the camera sees at distance 1, which is where the wall stands. The plane
        // is ten units wide before scaling, hence the division by 10: the cells then fill the
        // picture from edge to edge, and the plane is turned upright to face the eye.
        float width = 2 * World.Find<Camera>()!.HalfHeight * k_width / k_height;
        var grid = new Material(Shading.Grid, Colour.Black) { Accent = Colour.White, Tiling = new Vector2(cells, 1) };
        SceneObject wall = Add(Primitives.Plane, grid, default, width / 10);
        wall.Transform.LocalRotation = Rotation.FromEuler(-90, 0, 0);
        // One row from the middle is enough, as the lines looked for are upright: it begins at
        // byte 180 * 640 * 4 = 460800 and is 2560 bytes long.
        byte[] row = m_view.Read(World).AsSpan(k_height / 2 * k_width * 4, k_width * 4).ToArray();
        // A line is a peak in red: brighter than its left neighbour and no darker than its right
        // one, so that a line spread evenly over two pixels counts once. The first and last pixel
        // are left out because they lack a neighbour.
        int[] lines = [.. Enumerable.Range(1, k_width - 2).Where(x => row[4 * x] > 60 && row[4 * x] > row[4 * x - 4] && row[4 * x] >= row[4 * x + 4])];
        // With 250 cells a line would come every 2.56 pixels; one in five leaves 50, about 12.8
        // pixels apart, and gaps of 11 to 14 pass. With 32 cells the lines are 20 pixels apart and
        // all of them stay; of 900, one in 25 is left. The count has some room for lines at the
        // picture's edges.
        Assert.InRange(lines.Length, seen - 2, seen + 1);
        Assert.All(lines.Zip(lines.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, k_width / seen - 1, k_width / seen + 2));
    }

    [Fact]
    public void A_picture_of_many_things_allocates_nothing()
    {
        AddCamera(new Vector3(0, 0, -12), pitch: 0);
        Material[] materials = [.. Enumerable.Range(0, 20).Select(i => new Material((Shading)(i % 2), new Colour(i / 20f, 0.5f, 0.5f)))];
        // Forty rows of fifty, 0.2 apart, with the twenty materials in turn, so that neighbours
        // differ in material and often in mesh.
        for (int i = 0; i < 2000; i++)
            Add(i % 3 == 0 ? Primitives.Box : Primitives.Sphere, materials[i % 20], new Vector3(i % 50 * 0.2f - 5, i / 50 * 0.2f - 4, 0), 0.1f);
        // A clone, because Changed is called on it below and the shared sphere should stay as it
        // is.
        Mesh moving = Primitives.Sphere.Clone();
        Add(moving, materials[0], default, 1);
        for (int i = 0; i < 3; i++)
            m_view.Draw(World);

        // The three pictures before this let buffers and caches reach their size, so what is
        // measured is the steady state. Changed is part of it: a mesh that is altered for each
        // picture must not cost memory either.
        Assert.Equal(0, Garbage.Of(() =>
        {
            moving.Changed();
            m_view.Draw(World);
        }));
    }

    /// <summary>Shadows of what rests are kept from picture to picture, but not for a second camera: both must see the same.</summary>
    [Fact]
    public void Shadows_are_always_those_of_what_is_there()
    {
        Vector3 eye = World.Service<Lighting>().ShadowCenter + new Vector3(0, 1.2f, -0.6f);
        AddCamera(eye, pitch: 60);
        AddCamera(eye, pitch: 60);
        // Both cameras have the same pose, so it makes no difference to the comparison which of
        // them comes second.
        Camera second = World.FindAll<Camera>()[1];
        // As large as the view, since the two pictures are compared byte by byte.
        var picture = new Texture(k_width, k_height, new byte[k_width * k_height * 4]);
        var material = new Material(Shading.Lit, Colour.White);
        Vector3 ground = World.Service<Lighting>().ShadowCenter;
        // A box of size 2 whose middle lies 1 below the ground point, so its upper side is exactly
        // at that height and catches the shadows.
        Add(Primitives.Box, material, ground - new Vector3(0, 1, 0), 2);
        // The fifth thing gets its own copy of the box; doubling the vertices of the shared one
        // would alter the floor and the other things too.
        Mesh changing = Primitives.Box.Clone();
        SceneObject[] things = [.. Enumerable.Range(0, 5)
            .Select(i => Add(i == 4 ? changing : Primitives.Box, material, ground + new Vector3(i * 0.25f - 0.5f, 0.2f, 0), 0.1f))];
        // Nothing moves during these pictures, so the first change meets shadows that have already
        // been kept.
        Rest();
        byte[] last = [];
        // They run in this order on one world and build on each other: things[2] can only come
        // back after it was hidden, and each change must leave a picture unlike the one before.
        Action[] changes =
        [
            () => things[0].Transform.LocalPosition += new Vector3(0, 0, 0.2f),
            () => things[0].Transform.LocalPosition += new Vector3(0, 0, 0.1f),
            () => things[1].Destroy(),
            () => things[2].SetActive(false),
            () => things[2].SetActive(true),
            () => Add(Primitives.Sphere, material, ground + new Vector3(0, 0.2f, 0.3f), 0.1f),
            () => things[3].Get<MeshRenderer>()!.CastsShadows = false,
            () => changing.Vertices = [.. changing.Vertices.Select(vertex => vertex * 2)],
            () => World.Service<Lighting>().ToSun = Vector3.Normalize(new Vector3(0.5f, 1, 0.2f)),
        ];
        foreach (Action change in changes)
        {
            change();
            Step(1);
            AssertBothSeeTheSame();
            // Has to follow the comparison above, which is what fills picture. For the first
            // change last is still empty, so this begins to tell something with the second.
            Assert.NotEqual(last, picture.Pixels);
            // A copy, because the next comparison paints into the same texture.
            last = [.. picture.Pixels];
        }
        // Nothing has changed since the last picture, so shadows that are kept again after resting
        // must give the very same bytes as those drawn right after the change.
        Rest();
        AssertBothSeeTheSame();
        Assert.Equal(last, picture.Pixels);

        void Rest()
        {
            for (int i = 0; i < 40; i++)
                m_view.Draw(World);
        }

        void AssertBothSeeTheSame()
        {
            // The second camera has a target just for this comparison. Read comes first in the
            // expression and draws both cameras, so picture.Pixels is already the new picture when
            // it is compared.
            second.Target = picture;
            Assert.True(m_view.Read(World).AsSpan().SequenceEqual(picture.Pixels));
            second.Target = null;
        }
    }

    /// <summary>Beside the table, and wherever one drives or flies to; also on painted ground.</summary>
    [Fact]
    public void Shadows_fall_on_the_ground_everywhere()
    {
        AddCamera(default, pitch: 60);
        Camera eye = World.FindAll<Camera>().Single();
        // Scaled so that it rises by exactly 1: place + way * height is then that height above the
        // place and in line with the sun, and the shadow's middle falls on the place. For a sun
        // towards (0.5, 1, 0.2) and a height of 12, the thing hangs at (6, 12, 2.4) from it.
        Vector3 way = World.Service<Lighting>().ToSun / World.Service<Lighting>().ToSun.Y;
        SceneObject ground = Add(Primitives.Box, new Material(Shading.Lit, Colour.White), default, 1);
        SceneObject thing = Add(Primitives.Box, new Material(Shading.Lit, Colour.White), default, 0.3f);
        // 0.02 thick and later lowered by 0.01, so that its upper side lies at the height of the
        // place.
        ground.Transform.LocalScale = new Vector3(4, 0.02f, 4);
        var grey = new Colour(0.4f, 0.4f, 0.4f);
        Material[] kinds =
        [
            new(Shading.Lit, grey),
            new(Shading.Lit, grey) { HasBakedShade = true },
            new(Shading.Shade, Colour.Black) { IsTransparent = true },
        ];
        foreach (Material kind in kinds)
            foreach (Vector3 place in (ReadOnlySpan<Vector3>)[new(0, 0, 1), new(-2.5f, 0, -1), new(40, 0, -30)])
                foreach (float height in (ReadOnlySpan<float>)[0.3f, 12])
                {
                    ground.Get<MeshRenderer>()!.Material = kind;
                    ground.Transform.LocalPosition = place - new Vector3(0, 0.01f, 0);
                    thing.Transform.LocalPosition = place + way * height;
                    // From 1.6 up, a pitch of 60 degrees meets the ground about 0.92 ahead, so the
                    // place is close to the middle of the picture.
                    eye.Transform.Position = place + new Vector3(0, 1.6f, -0.9f);
                    byte[] pixels = m_view.Read(World);
                    // The second point is about 0.58 from the first: still on the ground, but
                    // outside the shadow of a box 0.3 wide.
                    int inShade = RedAt(place, pixels), inSun = RedAt(place + new Vector3(0.5f, 0, 0.3f), pixels);
                    Assert.True(inShade < inSun - 10, $"{kind.Shading} at {place}, from {height} m: {inShade} beside {inSun}");
                }

        int RedAt(Vector3 place, byte[] pixels)
        {
            // Viewport coordinates run from 0 to 1 with Y upwards, hence 1 - Y for the row. The
            // middle (0.5, 0.5) becomes row 180, column 320, byte 462080.
            Vector3 seen = eye.ToViewport(place);
            return pixels[((int)((1 - seen.Y) * k_height) * k_width + (int)(seen.X * k_width)) * 4];
        }
    }

    /// <summary>Its coarser shape lacks the right half here, so that one can see which is drawn.</summary>
    [Fact]
    public void A_heavy_mesh_is_simpler_where_it_looks_small()
    {
        AddCamera(new Vector3(0, 0, -1), pitch: 0);
        var mesh = new Mesh { Vertices = [new(-1, -1, 0), new(-1, 1, 0), new(0, 1, 0), new(0, -1, 0), new(1, 1, 0), new(1, -1, 0)] };
        // Two triangles for each half. The full shape has both halves, the coarser one just the
        // left, from x = -1 to 0.
        int[] left = [0, 1, 2, 0, 2, 3], right = [3, 2, 4, 3, 4, 5];
        (mesh.SubMeshes, mesh.Coarser) = ([[.. left, .. right]], [new CoarseShape([left], Error: 0.01f)]);
        SceneObject heavy = Add(mesh, new Material(Shading.Unlit, new Colour(1, 0, 0)), default, 1);
        Assert.Equal((true, true), (IsRed(-5), IsRed(5)));
        heavy.Transform.LocalPosition = new Vector3(0, 0, 20);
        Assert.Equal((true, false), (IsRed(-5), IsRed(5)));

        // Looks at the green byte: the mesh has none, the background does. Five pixels to either
        // side of the middle still lie within the full mesh when it is 21 away.
        bool IsRed(int fromMiddle) => m_view.Read(World)[(k_height / 2 * k_width + k_width / 2 + fromMiddle) * 4 + 1] == 0;
    }

    [Fact]
    public void A_second_camera_paints_into_its_texture()
    {
        AddCamera(new Vector3(0, 0, 5), pitch: 0);
        AddCamera(new Vector3(0, 0, -2), pitch: 0);
        // It must be the camera at z = -2: the one at z = 5 looks along +Z as well and has the box
        // behind it.
        Camera second = World.FindAll<Camera>()[1];
        second.Target = new Texture(32, 16, new byte[32 * 16 * 4]);
        second.Background = Colour.Black;
        Add(Primitives.Box, new Material(Shading.Unlit, new Colour(1, 0, 0)), new Vector3(0, 0.5f, 0), 1);
        m_view.Draw(World);

        byte[] pixels = second.Target.Pixels;
        // The box reaches from y = 0 to 1, above the height of the eye. So row 4 of 16 must be red
        // and row 12 black; a picture upside down would swap them.
        Assert.Equal([255, 0, 0, 255], pixels.AsSpan((4 * 32 + 16) * 4, 4).ToArray());
        Assert.Equal([0, 0, 0, 255], pixels.AsSpan((12 * 32 + 16) * 4, 4).ToArray());
    }

    [Fact]
    public void A_picture_in_the_room_keeps_its_colours_and_stands_upright()
    {
        AddCamera(new Vector3(0, 0, -1), pitch: 0);
        Camera eye = World.FindAll<Camera>().Single();
        eye.Target = new Texture(64, 64, new byte[64 * 64 * 4]);
        eye.Background = Colour.Black;
        // From its upper left corner, row by row.
        byte[][] colours = [[228, 87, 61, 255], [12, 200, 130, 255], [250, 240, 10, 255], [90, 80, 166, 255]];
        // Sixteen pixels in four blocks of 2 by 2: i / 8 tells the upper half from the lower, i %
        // 4 / 2 left from right. Pixel 6 gives 0 * 2 + 1, the upper right colour; pixel 13 gives 1
        // * 2 + 0, the lower left.
        byte[] picture = [.. Enumerable.Range(0, 16).SelectMany(i => colours[i / 8 * 2 + i % 4 / 2])];
        using (World.Enter())
            World.Instantiate(BrelunImageModel.Template).Get<BrelunImageModel>()!.InitializeWith(PictureFile.ToPng(4, 4, picture), "png", null);
        Step(3);
        m_view.Draw(World);

        // One point in each quarter, in the order of colours. They must match to the byte, so
        // neither light nor a conversion of colours may touch the picture.
        Vector3[] corners = [new(-0.25f, 0.25f, 0), new(0.25f, 0.25f, 0), new(-0.25f, -0.25f, 0), new(0.25f, -0.25f, 0)];
        Assert.Equal(colours, corners.Select(ColourAt));

        byte[] ColourAt(Vector3 place)
        {
            Vector3 seen = eye.ToViewport(place);
            return eye.Target.Pixels.AsSpan(((int)((1 - seen.Y) * 64) * 64 + (int)(seen.X * 64)) * 4, 4).ToArray();
        }
    }

    [Fact]
    public void A_skinned_mesh_bends_with_its_bones()
    {
        AddCamera(new Vector3(0, 0, -2), pitch: 0);
        Camera eye = World.FindAll<Camera>().Single();
        eye.Target = new Texture(64, 64, new byte[64 * 64 * 4]);
        eye.Background = Colour.Black;
        // A column whose lower end stays while the upper one is carried to the right.
        SceneObject foot = World.CreateObject("Foot"), head = World.CreateObject("Head");
        head.Transform.LocalPosition = new Vector3(0.6f, 0.5f, 0);
        // The whole weight, 255, lies on a single bone: the foot for the lower corners, the head
        // for the upper ones. The head's bind pose takes away its resting height of 0.5, so the
        // corner (-0.1, 0.5) becomes (-0.1, 0) and, with the head at (0.6, 0.5), ends at (0.5,
        // 0.5).
        BoneWeights low = new(0, 0, 0, 0, 255, 0, 0, 0), high = low with { Bone0 = 1 };
        var column = new Mesh
        {
            Vertices = [new(-0.1f, -0.5f, 0), new(-0.1f, 0.5f, 0), new(0.1f, 0.5f, 0), new(0.1f, -0.5f, 0)],
            SubMeshes = [[0, 1, 2, 0, 2, 3]],
            Bones = [low, high, high, low],
            BindPoses = [Matrix4x4.Identity, Matrix4x4.CreateTranslation(0, -0.5f, 0)],
        };
        World.CreateObject("Column").Add<SkinnedMeshRenderer>(renderer =>
            (renderer.Mesh, renderer.Bones, renderer.Material) = (column, [foot, head], new Material(Shading.Unlit, new Colour(0, 1, 0))));
        m_view.Draw(World);

        Assert.True(IsGreen(new Vector3(0, -0.45f, 0)));
        // At this height the bent column reaches from about x = 0.47 to 0.67. Unbent it would be
        // around x = 0, where the next line must find nothing.
        Assert.True(IsGreen(new Vector3(0.55f, 0.45f, 0)));
        Assert.False(IsGreen(new Vector3(0, 0.45f, 0)));

        bool IsGreen(Vector3 place)
        {
            Vector3 seen = eye.ToViewport(place);
            return eye.Target.Pixels[((int)((1 - seen.Y) * 64) * 64 + (int)(seen.X * 64)) * 4 + 1] > 200;
        }
    }

    public override void Dispose()
    {
        m_view.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The eye looks along +Z; a positive pitch, in degrees, turns it downwards.
    /// </summary>
    private void AddCamera(Vector3 place, float pitch)
    {
        SceneObject eye = World.CreateObject("Eye");
        eye.Transform.SetLocalPose(place, Rotation.FromEuler(pitch, 0, 0));
        eye.Add<Camera>();
    }

    private SceneObject Add(Mesh mesh, Material material, Vector3 place, float size)
    {
        SceneObject thing = World.CreateObject("Thing");
        thing.Transform.LocalPosition = place;
        thing.Transform.LocalScale = new Vector3(size);
        thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (mesh, material));
        return thing;
    }

    private static Texture Checkers()
    {
        byte[] pixels = new byte[8 * 8 * 4];
        // Adding the row i / 8 shifts each row by one: pixels 7 and 8 are both dark, 9 is bright.
        // Without it there would be upright stripes. Fill sets alpha too, so the dark fields have
        // an alpha of 90.
        for (int i = 0; i < 64; i++)
            pixels.AsSpan(i * 4, 4).Fill((i + i / 8) % 2 == 0 ? (byte)255 : (byte)90);
        return new Texture(8, 8, pixels) { Filter = TextureFilter.Point };
    }
}
