/*
 * Tests the loaders that fill sample objects with a model or a moving picture. The samples are
 * configured inside a visit to the world, and Run then gives them time to load before sizes and
 * textures are checked. One temporary file serves as the source, holding a model in one test and a
 * picture in the other.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;

namespace Brelun.Tests.Content;

public sealed class SampleLoaderTests : RoomTest
{
    private readonly string m_file = Path.GetTempFileName();

    [Fact]
    public void Models_are_fitted_to_their_size_and_can_be_taken()
    {
        World world = Start();
        (Interactible shown, Interactible loaded) = In(world, () =>
        {
            SceneObject box = MakeBox(world);
            var writer = new GltfWriter();
            writer.Add(box);
            File.WriteAllBytes(m_file, writer.ToBytes());
            return (Make<TestLoad3DModel>(world, loader => (loader.m_modelContainer, loader.m_autoResize) = (box, true)),
                Make<TestLoadGLTF>(world, loader => loader.filename = m_file));
        });
        Run(0.5f);

        // The box is 4 wide before loading. The resized container has to come to 1 and the model
        // from the file to 0.5, both within 0.001.
        Assert.Equal([1, 0.5f], new[] { shown, loaded }.Select(thing => In(world, () => GameUtils.GetUnturnedBounds(thing.Transform)).Size.X),
            (a, b) => MathF.Abs(a - b) < 0.001f);
        Assert.All(new[] { shown, loaded }, thing => Assert.True(thing.GetBeacon()!.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT)));
    }

    [Fact]
    public void A_picture_runs_on_a_surface_of_its_own_proportions()
    {
        World world = Start();
        // 4 by 2 pixels of 4 bytes make the 32 bytes. The surface keeps a height of 1 and becomes
        // 4 / 2 = 2 wide.
        File.WriteAllBytes(m_file, PictureFile.ToPng(4, 2, new byte[32]));
        BrelunGIFPlayer player = In(world, () =>
        {
            SceneObject surface = world.CreateObject("Surface");
            surface.Add<MeshRenderer>();
            BrelunGIFPlayer player = surface.Add<BrelunGIFPlayer>();
            world.CreateObject("Sample").Add<TestPlayGif>(loader => (loader.m_player, loader.m_GifPath, loader.m_autoReleaseResouces) = (player, m_file, true));
            return player;
        });
        Run(0.5f);

        Assert.Same(player.Texture, player.Get<MeshRenderer>()!.Material!.Texture);
        Assert.Equal(new Vector3(2, 1, 1), player.Transform.LocalScale);
    }

    public override void Dispose()
    {
        // The world ends first, so nothing in it can still be using the file when it is deleted.
        base.Dispose();
        File.Delete(m_file);
    }

    private static SceneObject MakeBox(World world)
    {
        SceneObject box = world.CreateObject("Box");
        box.Transform.LocalScale = new Vector3(4, 1, 1);
        box.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Box, new Material(Shading.Lit, Colour.White)));
        return box;
    }

    /// <summary>
    /// Puts the loader on the same object as the Interactible, so the bounds measured through the
    /// returned one are those of what was loaded. It stays out of the network, as no item was
    /// spawned for it.
    /// </summary>
    private static Interactible Make<T>(World world, Action<T> configure) where T : SampleLoader, new()
    {
        SceneObject sample = world.CreateObject("Sample");
        Interactible interactible = sample.Add<Interactible>(thing => thing.m_isNetworked = false);
        sample.Add(configure);
        return interactible;
    }
}
