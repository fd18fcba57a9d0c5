using Brelun.Content;
using Brelun.VoxelEngine;
using Platform.Jobs;
using Platform.Maths;

namespace Brelun.Tests.Voxels;

/// <summary>What others bring takes no more memory than there is for all of it together.</summary>
public sealed class VoxelMemoryTests : VoxelTest
{
    /// <summary>In megabytes: each model here takes a little more than one.</summary>
    private const int k_little = 2;

    /// <summary>Four megabytes of letters.</summary>
    private static readonly string s_words = new('S', 150);

    [Fact]
    public void What_there_is_no_memory_for_stays_in_the_scene_and_shows_once_there_is()
    {
        World ann = StartOnline(), ben = StartOnline();
        ben.SetService(new VoxelMemory { Pot = new FileMemory(k_little) });
        VoxelVolumeController[] models = [.. Enumerable.Range(0, 3).Select(_ => SpawnBase(ann))];
        Run(3);
        Assert.All(models, model => Assert.NotEqual(0, model.GetTriangleCount()));
        Assert.Equal([true, false, false], AreShown());
        Assert.Contains("left out:", Drive(ben, "texts"));
        Assert.All(models, model => Assert.IsType<byte[]>(On(ben, model).Get<PropertyClass>()!.GetProperties(On(ben, model))!["VOX_F-0"]));

        In(ann, () => NetManager.Instance.DestroyNetworkObject(models[0].SceneObject));
        models = models[1..];
        Run(12);
        Assert.Single(AreShown(), true);

        bool[] AreShown() => [.. models.Select(model => On(ben, model).GetTriangleCount() > 0)];
    }

    [Fact]
    public void Long_texts_of_others_take_no_more_than_there_is_and_own_ones_are_always_shown()
    {
        World ann = StartOnline(), ben = StartOnline();
        ben.SetService(new TextBudget { Pot = new FileMemory(6) });
        TextNetworkObject[] texts = [.. Enumerable.Range(0, 3).Select(_ => Write(ann, s_words))];
        Run(2);
        Assert.Equal([true, false, false], AreShown());
        // Whoever only looks into one that is left out removes nothing.
        In(ben, () => ServiceManager.Instance.StartEditingItem(SeenBy(ben, texts[2])!.SceneObject, isNewItem: false, (int)ServiceManager.SERVICE_IDS.TEXT_EDIT));
        Run(0.5f);
        In(ben, () => ServiceManager.Instance.DisconnectFromAllServices());
        Run(0.5f);
        Assert.Equal(s_words, SeenBy(ben, texts[2])!.GetText());
        Assert.NotEqual(default, Write(ben, s_words).GetTextBounds());

        In(ann, () => NetManager.Instance.DestroyNetworkObject(texts[0].SceneObject));
        In(ben, () => NetManager.Instance.DestroyNetworkObject(ben.FindAll<TextNetworkObject>()[^1].SceneObject));
        texts = texts[1..];
        Run(12);
        Assert.Single(AreShown(), true);

        bool[] AreShown() => [.. texts.Select(text => SeenBy(ben, text)!.GetTextBounds() != default)];
    }

    [Fact]
    public void Long_texts_that_others_change_are_built_one_after_the_other_and_only_as_they_are_in_the_end()
    {
        World ann = StartOnline(), ben = StartOnline();
        ben.SetService(new TextBudget { MostInFrame = TimeSpan.Zero });
        TextNetworkObject own = Write(ben, "S");
        TextNetworkObject[] texts = [Write(ben, s_words), Write(ann, s_words), Write(ann, s_words)];
        Run(1);
        foreach (int length in (int[])[200, 110, 300])
            foreach (TextNetworkObject text in texts)
                Change(ann, SeenBy(ann, text)!, new string('S', length));
        var builds = new List<int>();
        for (int frame = 0; frame < 20; frame++)
        {
            float[] before = Heights(ben);
            Step();
            builds.Add(Heights(ben).Zip(before).Count(height => height.First != height.Second));
            float last = own.GetTextBounds().Size.Y;
            Change(ben, own, s_words + new string('\n', frame + 1) + "S");
            Assert.True(own.GetTextBounds().Size.Y > last);
        }
        Assert.Equal([1, 1, 1], builds.Where(count => count > 0));
        Assert.Equal(Heights(ann), Heights(ben));

        float[] Heights(World world) => [.. texts.Select(text => SeenBy(world, text)!.GetTextBounds().Size.Y)];
    }

    private static void Change(World world, TextNetworkObject text, string words) => In(world, () =>
    {
        text.SetText(words);
        text.FinishChanges();
    });

    private TextNetworkObject Write(World world, string words)
    {
        TextNetworkObject text = SpawnItem<TextNetworkObject>(world, InternalItems.TextLabel, Vector3.UnitX);
        Run(0.2f);
        In(world, () => text.SetText(words));
        Run(0.2f);
        return text;
    }

    [Fact]
    public void What_one_draws_is_shown_whatever_others_have_brought()
    {
        World world = Start();
        world.SetService(new VoxelMemory { Pot = new FileMemory(0) });
        VoxelVolumeController model = SpawnBase(world);
        In(world, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAddBox(new(0, 5, 0), new(9, 9, 9), Colour.White));
            model.FinishedEditing();
        });
        Run(2);
        Assert.True(model.IsReady);
        Assert.InRange(model.GetTriangleCount(), 20, 1000);
    }

    [Fact]
    public void Hidden_frames_are_read_when_they_are_shown()
    {
        World ann = StartOnline(), ben = StartOnline();
        VoxelVolumeController model = SpawnModel(ann, setUp: volume =>
        {
            volume.SetVoxelAtArrayPosition(1, 1, 1, Voxel.Solid(Colour32.White));
            volume.AddFrame(1);
            volume.SetVoxelAtArrayPosition(5, 5, 5, Voxel.Solid(Colour32.White));
        });
        Run(2);
        VoxelVolume copy = On(ben, model).GetVoxelVolume();
        Assert.Equal((2, 24), (copy.NumFrames, copy.GetTriangleCount()));
        In(ben, copy.NextFrame);
        Run(0.5f);
        Assert.Equal(12, copy.GetTriangleCount());
        Assert.True(copy.GetVoxelExistsAtArrayPosition(1, 1, 1));
    }

    private static VoxelVolumeController SpawnBase(World world) =>
        SpawnModel(world, size: 60, maxChunk: 32, volume => volume.GetCurrentFrame().GenerateBasic(FillMode.BaseOnly));
}
