/*
 * Checks how glTF models come into a running world through ModelImport and how GltfWriter and
 * GltfReader carry them to a file and back. The tests write a model.glb into the world's data,
 * from SampleModels, from GltfWriter or by hand, and then take one of two ways. ModelImport.Begin
 * only starts the work, so those tests call Step before they look at what the callback received,
 * while GltfReader.Read gives its plan at once. The import calls need an owner component, and
 * Cancel or the owner's destruction ends them without a callback.
 */
using System.Numerics;
using Platform.Animation;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models;
using Platform.Models.Gltf;
using Tests.Models;

namespace Platform.Tests.Models;

public sealed class ModelImportTests : WorldTest
{
    /// <summary>
    /// Has no behaviour of its own; it is there to be the component that an import belongs to and
    /// ends with.
    /// </summary>
    private sealed class Owner : Component;

    [Fact]
    public void A_model_comes_later_whole_and_its_copies_move_by_themselves()
    {
        World.Data.Write("model.glb", SampleModels.Write("motion"));
        Owner owner = World.CreateObject("Owner").Add<Owner>();
        SceneObject? model = null;
        AnimationClip[] clips = [];
        ModelImport.Begin(owner, World.Data.PathOf("model.glb"), (made, motions) => (model, clips) = (made, motions));
        // Begin must return before the callback runs, so the model is still missing until the
        // world has stepped.
        Assert.Null(model);
        Step(3);

        AnimationPlayer player = model!.Get<AnimationPlayer>()!;
        // The clip has to be added before cloning: the copy gets no AddClip of its own, yet is
        // told to play "Motion" by name.
        player.AddClip(clips.Single());
        AnimationPlayer copy = World.Clone(model).Get<AnimationPlayer>()!;
        copy.Play("Motion");
        Step(36);

        // The mesh is shared between the two players, but the nodes are not: only the copy's first
        // node may leave its place while the copy plays.
        Assert.Same(MeshOf(player), MeshOf(copy));
        Assert.NotEqual(default, copy.Nodes[0].Transform.LocalPosition);
        Assert.Equal(default, player.Nodes[0].Transform.LocalPosition);
        Assert.True(copy.Nodes[0].IsBelow(copy.SceneObject));
        copy.Stop();
        // Stop has to put the node back where it stood before playing, not leave it at the last
        // moment of the clip.
        Assert.Equal(default, copy.Nodes[0].Transform.LocalPosition);
    }

    [Fact]
    public void Its_pictures_are_halved_until_they_have_the_size_that_is_asked_for()
    {
        World.Data.Write("model.glb", SampleModels.Write("bumps"));
        // The picture of "bumps" is five letters of 8 pixels wide, so 40 pixels; a quarter is
        // reached by halving twice, 40 to 20 to 10.
        Assert.Equal(PictureSize(null) / 4, PictureSize((width, height) => (width / 4, height / 4)));

        int PictureSize(Func<int, int, (int, int)>? asked)
        {
            SceneObject? model = null;
            ModelImport.Begin(World.CreateObject("Owner").Add<Owner>(), World.Data.PathOf("model.glb"), (made, _) => model = made, asked);
            Step(3);
            // Takes the widest texture of the model's materials, so the result doesn't depend on
            // which renderer or slot holds it.
            return model!.GetAllBelow<MeshRenderer>().SelectMany(renderer => renderer.Materials).SelectMany(material => material!.Textures)
                .Max(entry => entry.Texture.Width);
        }
    }

    [Fact]
    public void A_heavy_model_brings_simpler_shapes_along()
    {
        const int side = 60;
        var builder = new MeshBuilder();
        // Lays 60 by 60 corners row by row: i % side is the column and i / side, a whole division,
        // the row. Corner 125 thus stands at x 5, z 2. The waves keep the ground from being flat,
        // so leaving out corners costs some accuracy.
        for (int i = 0; i < side * side; i++)
            builder.AddVertex(new Vector3(i % side, MathF.Sin(i % side * 0.2f) * MathF.Sin(i / side * 0.2f), i / side), Vector3.UnitY);
        // The last row and the last column start no quad, as they have no neighbour beyond them.
        // That leaves 59 by 59 quads, the first of them around corners 0, 60, 61 and 1.
        for (int i = 0; i < side * (side - 1); i++)
            if (i % side < side - 1)
                builder.AddQuad(i, i + side, i + side + 1, i + 1);
        var writer = new GltfWriter();
        writer.Add(World.CreateObject("Hills")
            .Add<MeshRenderer>(renderer =>
                (renderer.Mesh, renderer.Material) = (builder.ToMesh(), new Material(Shading.Lit, Colour.White))).SceneObject);
        World.Data.Write("model.glb", writer.ToBytes());

        Mesh mesh = GltfReader.Read(World.Data.Files, World.Data.PathOf("model.glb")).Nodes.Select(node => node.Mesh).OfType<Mesh>().Single();
        Assert.NotEmpty(mesh.Coarser);
        // SubMeshes hold corner numbers, three to a triangle, so the first simpler shape needs at
        // least one triangle and at most half the full count.
        Assert.InRange(mesh.Coarser[0].SubMeshes[0].Length, 3, mesh.SubMeshes[0].Length / 2);
        Assert.InRange(mesh.Coarser[0].Error, 0.0001f, 3);
    }

    /// <summary>Also with a triangle that has no area, and so no side to which it looks.</summary>
    [Fact]
    public void What_was_written_is_read_as_it_was()
    {
        var mesh = new Mesh("Roof")
        {
            Vertices = [new(0, 0, 0), new(0, 1, 2), new(3, 1, 2), new(3, 0, 0), new(5, 5, 5)],
            Normals = [new(0, 0.8f, -0.6f), new(0, 1, 0), new(0.6f, 0.8f, 0), new(0, 0, -1), default],
            SubMeshes = [[0, 1, 2, 4, 4, 4], [0, 2, 3]],
        };
        Material[] paints =
        [
            new(Shading.Lit, new Colour(0.2f, 0.5f, 0.9f)) { Metallic = 0.7f, Roughness = 0.3f },
            new(Shading.Lit, new Colour(0.9f, 0.1f, 0, 0.5f)) { IsTransparent = true, Roughness = 1 },
        ];
        var writer = new GltfWriter();
        writer.Add(World.CreateObject("Roof").Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Materials) = (mesh, paints)).SceneObject);
        World.Data.Write("model.glb", writer.ToBytes());

        // The plan may hold nodes without a mesh, so the one with the roof is picked by its mesh
        // and not by its position.
        ModelNode read = GltfReader.Read(World.Data.Files, World.Data.PathOf("model.glb")).Nodes.Single(node => node.Mesh is not null);
        for (int part = 0; part < paints.Length; part++)
        {
            Assert.Equal(CornersOf(mesh, part), CornersOf(read.Mesh!, part));
            Material paint = read.Materials[part]!;
            // Colours are compared with a tolerance, while metal, roughness and transparency in
            // the next check have to return exactly.
            Assert.True(Vector4.Distance(paints[part].Colour.ToVector(), paint.Colour.ToVector()) < 0.01f, $"{paint.Colour}");
            Assert.Equal((paints[part].IsTransparent, paints[part].Metallic, paints[part].Roughness), (paint.IsTransparent, paint.Metallic, paint.Roughness));
        }
        // Covers the corner that was written with a zero normal too: whatever is read for it must
        // have length 1.
        Assert.All(read.Mesh!.Normals, normal => Assert.Equal(1, normal.Length(), 0.001f));

        // Takes the first triangle only, which leaves out the one without area, and sorts its
        // corners so that neither numbering nor starting corner matters. Part 1 has two corners at
        // x 3, which y puts in order: (3, 0, 0) before (3, 1, 2).
        static IEnumerable<(Vector3, Vector3)> CornersOf(Mesh mesh, int part) =>
            mesh.SubMeshes[part].Take(3).Select(corner => (mesh.Vertices[corner], mesh.Normals[corner]))
                .OrderBy(corner => corner.Item1.X).ThenBy(corner => corner.Item1.Y);
    }

    [Fact]
    public void Nobody_hears_of_a_model_that_is_no_longer_wanted()
    {
        World.Data.Write("model.glb", SampleModels.Write("letter"));
        int calls = 0;
        Owner cancelled = World.CreateObject("Cancelled").Add<Owner>(), destroyed = World.CreateObject("Destroyed").Add<Owner>();
        ModelImport.Begin(cancelled, World.Data.PathOf("model.glb"), (_, _) => calls++).Cancel();
        ModelImport.Begin(destroyed, World.Data.PathOf("model.glb"), (_, _) => calls++);
        // The owner goes after Begin but before the first step, so the import is already under way
        // when it loses its owner.
        destroyed.SceneObject.Destroy();
        Step(5);

        Assert.Equal(0, calls);
        // A silent callback isn't enough: no renderer of a half-made model may stay in the world
        // either.
        Assert.Empty(World.FindAll<MeshRenderer>());
    }

    [Fact]
    public void A_file_that_is_no_model_gives_none()
    {
        World.Data.Write("model.glb", "Hello"u8);
        var models = new List<SceneObject?>();
        ModelImport.Begin(World.CreateObject("Owner").Add<Owner>(), World.Data.PathOf("model.glb"), (model, _) => models.Add(model));
        Step(3);

        // The list shows both that the callback came exactly once and that it brought null, so a
        // failure is reported and not thrown at the caller.
        Assert.Equal([null], models);
    }

    private static Mesh? MeshOf(AnimationPlayer player) => player.Nodes[0].Get<MeshRenderer>()!.Mesh;
}
