using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Tests.Content;

public sealed class TextObjectTests : RoomTest
{
    private static TextNetworkObject SpawnText(World world, string text = "Hello") => In(world, () =>
    {
        var made = ItemManager.Instance.Spawn(GameManager.m_textLabelItemId, ItemType.Internal, new Vector3(0, 1, 0), Quaternion.Identity, 0)!.Get<TextNetworkObject>()!;
        made.SetText(text);
        return made;
    });

    [Fact]
    public void All_peers_see_the_same_letters_and_newcomers_too()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject mine = SpawnText(a);
        Run(0.2f);
        Assert.Equal(
            "TL_CO=1 TL_D=0.0075 TL_F=0 TL_FC=<1, 0.9019608, 0.7764706> TL_M=0 TL_S=0.0125 TL_SC=<0.19215687, 0.05490196, 0.39607844> TL_T=Hello",
            string.Join(' ', mine.Get<PropertyClass>()!.GetProperties(mine)!.OrderBy(pair => pair.Key).Select(pair => $"{pair.Key}={pair.Value}")));

        In(b, () =>
        {
            TextNetworkObject copy = SeenBy(b, mine)!;
            copy.SetText("Grüße, Ελλάδα и мир\n第");
            copy.SetDepth(0.02f);
            copy.SetFrontColor(new Colour(0.5f, 0.25f, 0, 0.1f));
            copy.SetMaterialIdx(3);
        });
        In(a, () => mine.GetInteractible()!.LocalScaleTo(2));
        Run(0.2f);
        World late = StartOnline();
        Run(0.5f);
        foreach (World world in (World[])[a, b, late])
        {
            TextNetworkObject text = SeenBy(world, mine)!;
            MeshRenderer letters = text.SceneObject.GetBelow<MeshRenderer>()!;
            Assert.True(text.IsReady);
            Assert.Equal(new Colour(0.5f, 0.25f, 0), text.GetFrontColor());
            Assert.Equal(Shading.MatCap, letters.Material!.Shading);
            Assert.Equal(0.02f, letters.Mesh!.Bounds.Size.Z, 1e-4f);
            Assert.Equal(0.04f, letters.WorldBounds.Size.Z, 1e-4f);
            Assert.Equal(letters.WorldBounds.Size.X, text.GetInteractible()!.GetBoundingBoxSize().X, 1e-3f);
            Assert.Equal(letters.WorldBounds.Size, text.SceneObject.GetBelow<BrelunModel>()!.Get<BoxCollider>()!.WorldBounds.Size, (x, y) =>
                Vector3.Distance(x, y) < 1e-3f);
        }
    }

    [Fact]
    public void Between_its_letters_one_points_at_what_is_behind()
    {
        World world = Start();
        TextNetworkObject text = SpawnText(world, "Ho");
        Run(0.2f);
        Bounds word = text.SceneObject.GetBelow<MeshRenderer>()!.WorldBounds;
        // Beside the upper half of the tall letter, which is at the left.
        Vector3 letter = new(word.Min.X + 0.002f, word.Center.Y, -1), gap = new(word.Max.X - 0.002f, word.Max.Y - 0.002f, -1);
        Assert.Same(text.SceneObject, PointedFrom(letter));
        Assert.Same(text.SceneObject, PointedFrom(gap));
        RigidBody ball = SpawnToy<RigidBody>(world, ToysItems.SoccerBall, gap with { Z = 0.2f });
        Step();
        Assert.Same(ball.SceneObject, PointedFrom(gap));
        Assert.Same(text.SceneObject, PointedFrom(letter));
        // The plate behind the letters is seen in the round one.
        Assert.Same(text.SceneObject, PointedFrom(new Vector3(word.Max.X - 0.005f, word.Min.Y + 0.0047f, -1)));

        SceneObject? PointedFrom(Vector3 eye) => In(world, () =>
            Sight.Raycast(world, new Ray(eye, Vector3.UnitZ), 3, out RayHit hit, Layers.k_pointable) ? hit.SceneObject.GetAbove<Interactible>()?.SceneObject : null);
    }

    [Fact]
    public void It_is_saved_with_its_size_and_collider()
    {
        World world = Start();
        TextNetworkObject text = SpawnText(world, "Saved");
        In(world, () => text.LocalSetCollisionMode(Mode.MeshColliderConcave));
        Run(0.2f);
        In(world, () => text.GetInteractible()!.LocalScaleTo(3));
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(text.SceneObject, out DataSave built) ? built : null)!;
        TextNetworkObject loaded = In(world, () =>
            ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!);
        Run(0.2f);
        Assert.Equal("Saved", loaded.GetText());
        Assert.False(loaded.ModelCanHavePhysics);
        Assert.Equal(text.SceneObject.GetBelow<MeshRenderer>()!.WorldBounds.Size, loaded.SceneObject.GetBelow<MeshRenderer>()!.WorldBounds.Size);
    }

    [Theory]
    [InlineData(1, "TL_CO=1 TL_D=0.0025 TL_FC=<1, 0.9019608, 0.7764706> TL_M=2 TL_SC=<0.19215687, 0.05490196, 0.39607844> TL_T=Old")]
    [InlineData(2, "TL_D=0.001 TL_FC=<0.25, 0.5, 1> TL_T=Old")]
    [InlineData(3, "TL_D=0.001 TL_FC=<0, 0, 0> TL_T=Old")]
    public void Older_tables_get_what_they_lack(int version, string expected)
    {
        World world = Start();
        var table = new PropertyTable { ["TL_T"] = "Old", ["TL_D"] = 0.001f };
        if (version > 1)
            table["TL_FC"] = version == 2 ? new Quaternion(0.25f, 0.5f, 1, 0.5f) : Vector3.Zero;
        PropertyTable converted = In(world, () => SpawnText(world).PerformDataModelConversion(version, table))!;
        Assert.Equal(expected, string.Join(' ', converted.OrderBy(pair => pair.Key).Select(pair => $"{pair.Key}={pair.Value}")));
    }
}
