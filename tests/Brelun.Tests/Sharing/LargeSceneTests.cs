/*
 * Checks what happens while a saved scene is still arriving over several frames, and whether it
 * ends up complete. Each test builds a scene in one world, saves it under the shared scene name,
 * loads it again and steps until the stage holds some items but still awaits others. From that
 * halfway point it saves, clears, leaves or simply runs on, then counts or measures the result, in
 * some tests from a second world too.
 */
using Brelun.Physics;
using Brelun.UI;

namespace Brelun.Tests.Sharing;

/// <summary>Scenes that take several frames to come.</summary>
public sealed class LargeSceneTests : RoomTest
{
    private const string k_scene = "layouts/A/01";
    private const int k_towers = 49;
    private const int k_floors = 4;

    [Fact]
    public void Towers_whose_lower_floors_come_last_stand_and_what_flew_falls()
    {
        World a = StartOnline(), b = StartOnline();
        foreach (World world in (World[])[a, b])
            In(world, Brick.AddToCatalogue);
        In(a, () =>
        {
            // Counts down so the upper floors are spawned before the ground floor. The index gives
            // the place: 195 is floor 195 / 49 = 3, so height 0.35, in column 6 of row 6; indices
            // 48 to 0 are the ground floor at 0.05.
            for (int i = k_towers * k_floors - 1; i >= 0; i--)
            {
                Brick.Spawn(new Vector3(i % 7 * 0.15f - 0.5f, 0.05f + i / k_towers * 0.1f, i / 7 % 7 * 0.15f - 1.5f));
                // Many frames come between the ground floors and what stands on them.
                if (i == k_towers)
                    for (int other = 0; other < 600; other++)
                        Spawn(a);
            }
        });
        // Still awake when they are saved: nothing but the load itself holds them.
        Run(0.3f);
        // This brick is still in the air when saved, so its saved height is not where it must end
        // up.
        In(a, () => Brick.Spawn(new Vector3(0, 2.3f, -2)));
        Run(0.1f);
        Save(a);
        // Heights are sorted, so the last one is the falling brick. It is dropped and replaced by
        // 0.05 at the front, the height of a brick lying on the ground, which keeps the list in
        // order.
        float[] expected = [0.05f, .. Heights(a).SkipLast(1)];

        In(a, () => StageOf(a).LoadStage(k_scene));
        StepUntilSomeStand(a);
        Run(0.02f);
        // The scene holds 197 bricks, so an upper bound of 196 proves that at least one is still
        // to come.
        Assert.InRange(Bricks(a).Count(), 10, k_towers * k_floors);
        Run(3);
        foreach (World world in (World[])[a, b])
        {
            // Zip stops at the shorter list, so missing or extra bricks would go unnoticed without
            // this check.
            Assert.Equal(expected.Length, Heights(world).Length);
            Assert.All(expected.Zip(Heights(world)), pair => Assert.Equal(pair.First, pair.Second, 0.005));
        }
    }

    [Fact]
    public void Half_a_scene_is_not_saved_and_a_newcomer_gets_all_of_it()
    {
        World a = StartWithLargeScene();
        for (int i = 0; i < 150; i++)
            Spawn(a);
        World b = Start();
        EnterDen(b);
        Run(1.9f);
        In(a, () => StageOf(a).LoadStage(k_scene));
        StepUntilSomeStand(a);
        Assert.False(In(a, () => PersistenceManager.Instance.BuildDataSave(StageOf(a).SceneObject, out _)));
        Run(4);
        // Only the 50 saved pairs may remain; the 150 probes spawned before the load must be gone.
        Assert.Equal(100, b.FindAll<Probe>().Count);
        Assert.True(In(a, () => PersistenceManager.Instance.BuildDataSave(StageOf(a).SceneObject, out _)));
        Assert.False(In(b, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));
    }

    [Fact]
    public void A_clear_in_the_middle_leaves_nothing()
    {
        World a = StartWithLargeScene();
        In(a, () => StageOf(a).LoadStage(k_scene));
        StepUntilSomeStand(a);
        In(a, () => StageOf(a).ClearStage());
        // Gives late arrivals time to show up after the clear.
        Run(2);
        Assert.Empty(a.FindAll<Probe>());
        Assert.False(StageOf(a).IsLoading);
    }

    [Fact]
    public void Whoever_leaves_in_the_middle_keeps_all_of_it()
    {
        World a = StartWithLargeScene();
        In(a, () => StageOf(a).LoadStage(k_scene));
        StepUntilSomeStand(a);
        GoHome(a);
        Run(5);
        Assert.Equal(100, a.FindAll<Probe>().Count);
        // Counts the children, as a full total alone would not show that the pairs are still
        // attached.
        Assert.Equal(50, a.FindAll<Probe>().Count(probe => probe.GetParent() is Probe));
    }

    [Fact]
    public void Others_hear_that_the_loading_master_left()
    {
        World a = StartWithLargeScene(), b = StartOnline();
        Run(2);
        In(a, () => StageOf(a).LoadStage(k_scene));
        StepUntilSomeStand(a);
        Assert.True(In(b, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));
        GoHome(a);
        Run(0.5f);
        Assert.False(In(b, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog()));
        Assert.Contains("may lack things", string.Join("; ", b.FindAll<FloatingText>().Select(text => text.m_myText!.GetTextString())));
    }

    /// <summary>Fifty pairs, saved and standing.</summary>
    private World StartWithLargeScene()
    {
        World world = StartOnline();
        // The inner call runs first, so each parent exists before its child; 50 rounds make 100
        // probes.
        for (int i = 0; i < 50; i++)
            Spawn(world, Vector3.UnitY, Spawn(world, new Vector3(i, 0, 0)));
        Run(0.2f);
        Save(world);
        return world;
    }

    /// <summary>
    /// Fails if no halfway state is seen within 100 steps, so a load that finishes in one go cannot
    /// pass unnoticed.
    /// </summary>
    private void StepUntilSomeStand(World world)
    {
        for (int i = 0; i < 100 && !SomeStand(); i++)
            Step();
        Assert.True(SomeStand());

        bool SomeStand() => In(world, () => GameManager.Instance.GetStage() is { AwaitsChildren: true } stage && stage.GetItemCount() > 0);
    }

    private static IEnumerable<PhysicsComponent> Bricks(World world) => world.FindAll<PhysicsComponent>().Where(physics => physics.SceneObject.Name == "Brick");

    /// <summary>
    /// Sorted, so worlds can be compared whatever order their bricks are found in.
    /// </summary>
    private static float[] Heights(World world) => [.. Bricks(world).Select(physics => physics.Transform.LocalPosition.Y).Order()];

    private static void Save(World world) =>
        In(world, () => Assert.True(PersistenceManager.Instance.SaveToDisk(k_scene, StageOf(world).SceneObject, null)));
}
