/*
 * Checks when GameView.Refresh draws and when it leaves the last picture standing. IsDrawn moves
 * the world on by one frame and returns Refresh's answer; Rest repeats that until the picture has
 * stayed still for 36 frames. A test therefore rests first, makes one change and asks IsDrawn
 * once, so that a drawing can be put down to that change. Frames are reckoned at 72 a second.
 */
using System.Numerics;
using Brelun.Content;
using Brelun.Controls;
using Brelun.Startup;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;

namespace Desktop.Tests.Graphics;

/// <summary>A picture is drawn when it would differ from the last one, and only then.</summary>
[Collection(WindowCollection.k_name)]
public sealed class RefreshTests : WorldTest
{
    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = 320, Height = 180 });

    [Fact]
    public void Whatever_changes_is_seen_in_the_next_frame_and_nothing_else_is_drawn()
    {
        SceneObject eye = World.CreateObject("Eye");
        eye.Add<Camera>();
        Lighting light = World.Service<Lighting>();
        (light.ShadowCenter, light.ShadowRadius) = (new Vector3(0, 0, 2), 2);
        // All zero, and the causes below set zeros again: a call that hands over pixels has to
        // lead to a picture even if the bytes are equal.
        var texture = new Texture(2, 2, new byte[16]);
        var map = new Texture(2, 2, new byte[16]);
        var lit = new Material(Shading.Lit, Colour.White) { Detail = new SurfaceDetail { Normals = new SurfaceMap(map) } };
        var button = new Material(Shading.Interface, Colour.White) { Texture = texture };
        Mesh mesh = Primitives.Box.Clone();
        // The target moves no vertex, so a new weight leaves the shape as it was and must still be
        // drawn.
        mesh.MorphTargets = [new MorphTarget(new Vector3[mesh.Vertices.Length], [])];
        MeshRenderer box = Add(mesh, lit, new Vector3(-0.4f, 0, 2)), plate = Add(Primitives.Quad, button, new Vector3(0.4f, 0, 2));
        // Above what is seen: only its shadow may be seen.
        MeshRenderer hidden = Add(Primitives.Box, new Material(Shading.Lit, Colour.White), light.ShadowCenter + light.ToSun * 1.5f);
        // The window's OpeningMotion and the bone are kept in variables because causes below act
        // on them: the bone carries the limb's three corners, the window its pane as a child.
        SceneObject window = World.CreateObject("Window"), bone = World.CreateObject("Bone");
        window.Transform.LocalPosition = new Vector3(0, 0.5f, 2);
        window.Add<OpeningMotion>();
        Add(Primitives.Quad, new Material(Shading.Unlit, Colour.White), window.Transform.Position).SceneObject.SetParent(window);
        var line = World.CreateObject("Line").Add<LineRenderer>(line =>
            (line.Material, line.Points) = (new Material(Shading.Unlit, Colour.White), [new Vector3(-1, 0, 2), new Vector3(1, 0, 2)]));
        var limb = new Mesh
        {
            Vertices = [new(0, 0, 0), new(0, 0.2f, 0), new(0.2f, 0, 0)],
            SubMeshes = [[0, 1, 2]],
            Bones = [BoneWeights.Single(0), BoneWeights.Single(0), BoneWeights.Single(0)],
            BindPoses = [Matrix4x4.Identity],
        };
        bone.Transform.LocalPosition = new Vector3(0, 0, 2);
        World.CreateObject("Limb").Add<SkinnedMeshRenderer>(skin => (skin.Mesh, skin.Bones, skin.Material) = (limb, [bone], lit));

        (string Name, Action Happens)[] causes =
        [
            ("a thing moves", () => box.Transform.LocalPosition += new Vector3(0.001f, 0, 0)),
            ("a colour", () => lit.Colour = new Colour(1, 0.9f, 1)),
            ("another material", () => plate.Material = new Material(Shading.Unlit, Colour.White) { Texture = texture }),
            ("a texture's pixels", () => texture.SetPixels(new byte[16])),
            ("a picture of a film", () => texture.SetPlanes(new byte[6])),
            ("a texture's filter", () => texture.Filter = TextureFilter.Point),
            ("the pixels of a surface map", () => map.SetPixels(new byte[16])),
            ("other details", () => lit.Detail = new SurfaceDetail { Glow = Vector3.One }),
            ("a mesh changes", mesh.Changed),
            ("a mesh takes another shape", () => box.MorphWeights = [0.5f]),
            ("a bone turns", () => bone.Transform.LocalEuler = new Vector3(0, 0, 10)),
            ("a line grows", () => line.Points[1].X += 0.01f),
            ("a shadow moves", () => hidden.Transform.LocalPosition += new Vector3(0.01f, 0, 0)),
            ("something is hidden", () => line.SceneObject.SetActive(false)),
            ("something comes", () => Add(Primitives.Sphere, lit, new Vector3(0, 0.3f, 2))),
            ("something goes", () => plate.SceneObject.Destroy()),
            ("the drawing order", () => lit.DrawOrder = 2100),
            ("the head turns", () => eye.Transform.LocalEuler = new Vector3(0, 0.1f, 0)),
            ("the sun", () => light.Sun *= 1.01f),
            ("a window opens", () =>
            {
                // Off and on between two frames: at the next one the window is active as before,
                // so comparing just that state would miss it.
                window.SetActive(false);
                window.SetActive(true);
            }),
        ];
        // The causes share one scene and their order counts. The plate shows the texture, so the
        // changes to the texture come before the plate is destroyed, and the line grows before it
        // is hidden. It grows within its array, without a property being set.
        foreach ((string name, Action happens) in causes)
        {
            // Lets the effects of the cause before die away, or its drawing would be taken for
            // this one's.
            Rest();
            happens();
            Assert.True(IsDrawn(), name);
        }
    }

    [Fact]
    public void What_is_in_the_foreground_is_seen_before_what_hides_it()
    {
        Camera eye = World.CreateObject("Eye").Add<Camera>();
        MeshRenderer thing = Add(Primitives.Box, new Material(Shading.Unlit, new Colour(1, 0, 0)), new Vector3(0, 0, 2));
        Add(Primitives.Box, new Material(Shading.Unlit, new Colour(0, 0, 1)), new Vector3(0, 0, 1));
        Assert.Equal((0, 255), SeeMiddle());
        // The red box stands behind the blue one. It comes through first because the camera names
        // its object, then, with that taken back, because its material is foremost.
        eye.Foreground = thing.SceneObject;
        Assert.Equal((255, 0), SeeMiddle());
        eye.Foreground = null;
        thing.Material = new Material(Shading.Unlit, new Colour(1, 0, 0)) { IsForemost = true };
        Assert.Equal((255, 0), SeeMiddle());
        // As near to the eye as cards hang.
        Add(Primitives.Box, new Material(Shading.Unlit, new Colour(0, 0, 1)), new Vector3(0, 0, 0.21f));
        Assert.Equal((0, 255), SeeMiddle());

        (int Red, int Blue) SeeMiddle()
        {
            // The step lets changes to the scene take effect before the view is read.
            Step();
            byte[] pixels = m_view.Read(World);
            // Row 90, column 160 of a picture 320 wide; red is the first byte of the pixel and
            // blue the third.
            int middle = (90 * 320 + 160) * 4;
            return (pixels[middle], pixels[middle + 2]);
        }
    }

    /// <summary>The whole program, as a person sees it who leaves it alone and comes back.</summary>
    [Fact]
    public void The_menu_comes_to_rest_until_somebody_does_something()
    {
        World world = AddWorld(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.CreateObject("Desk controls").Add<DeskControls>();
        // Starting the product sets more in motion than one change does, hence 20 seconds instead
        // of 2.
        Rest(mostSeconds: 20);

        world.Desk.Send(new DeskEvent(DeskEventKind.Move) { Position = new Vector2(0.6f, 0.4f), Way = new Vector2(0.1f, 0.1f) });
        Assert.True(IsDrawn());
        Rest();

        Pose head = world.Xr.Rig.Head;
        SceneObject picture = world.Instantiate(BrelunImageModel.Template);
        // One unit ahead of the head and turned like it, so that the film is in view.
        picture.Transform.SetPose(head.Position + head.Forward, head.Rotation);
        picture.Get<BrelunImageModel>()!.InitializeWith(new GifSketch(4, 4).Add(10).Add(90).ToFile(), "gif", null);
        // Half a second for the film to appear, not counted. The 144 frames after it last two
        // seconds, so ten pictures a second make about 20 drawings; 18 to 22 pass.
        Step(36);
        // Ten pictures a second.
        Assert.InRange(Enumerable.Range(0, 144).Count(_ => IsDrawn()), 18, 22);
    }

    public override void Dispose()
    {
        m_view.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Each call uses up a frame: asked twice after one change, the second answer is about the
    /// frame after.
    /// </summary>
    private bool IsDrawn()
    {
        Step();
        return m_view.Refresh(World);
    }

    /// <summary>Until nothing has been drawn for half a second.</summary>
    private void Rest(float mostSeconds = 2)
    {
        int still = 0;
        for (int frame = 0; still < 36; frame++)
        {
            // The 36 frames on top are the stillness itself: with 2 seconds the limit is 180
            // frames, with 20 it is 1476. A scene that never rests fails here instead of looping
            // for ever.
            Assert.True(frame < mostSeconds * 72 + 36, "Something keeps moving");
            // A single drawing starts the count again, so the 36 still frames lie in a row.
            still = IsDrawn() ? 0 : still + 1;
        }
    }

    private MeshRenderer Add(Mesh mesh, Material material, Vector3 place)
    {
        SceneObject thing = World.CreateObject("Thing");
        thing.Transform.LocalPosition = place;
        thing.Transform.LocalScale = new Vector3(0.3f);
        return thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (mesh, material));
    }
}
