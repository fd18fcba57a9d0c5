/*
 * Checks that world poses follow from local poses and parents at any moment, however the tree is
 * changed. One test works through a rotated and scaled parent by hand, one compares random trees
 * with a plain sum of positions, one tries to build an endlessly deep tree, and one watches the
 * stamp that tells of moves.
 */
using System.Numerics;
using Platform.Maths;

namespace Platform.Tests.Scene;

public class TransformTests
{
    [Fact]
    public void World_pose_follows_parents_at_once_and_survives_a_new_parent()
    {
        using var world = new World();
        SceneObject parent = world.CreateObject("parent");
        SceneObject child = world.CreateObject("child", parent);
        child.Transform.LocalPosition = new Vector3(0, 0, 1);
        Close(new Vector3(0, 0, 1), child.Transform.Position);

        parent.Transform.LocalPosition = new Vector3(5, 0, 0);
        parent.Transform.LocalEuler = new Vector3(0, 90, 0);
        parent.Transform.LocalScale = new Vector3(2);
        // The child's (0, 0, 1) is doubled to (0, 0, 2), turned by 90 degrees about Y to (2, 0, 0)
        // and shifted by 5, which gives 7.
        Close(new Vector3(7, 0, 0), child.Transform.Position);
        Close(Vector3.UnitX, child.Transform.Forward);

        SceneObject other = world.CreateObject("other");
        other.Transform.SetPose(new Vector3(-3, 1, 2), Rotation.FromEuler(10, 20, 30));
        other.Transform.LocalScale = new Vector3(0.5f);
        child.SetParent(other);
        Close(new Vector3(7, 0, 0), child.Transform.Position);
        Close(Vector3.UnitX, child.Transform.Forward);
        // To keep its world scale of 2 below a parent scaled by 0.5, the child needs a local scale
        // of 4.
        Close(new Vector3(4), child.Transform.LocalScale);

        // Without keepWorldPose the local values stay as they are, and with no parent they are the
        // world values too.
        child.SetParent(null, keepWorldPose: false);
        Close(child.Transform.LocalPosition, child.Transform.Position);
    }

    [Fact]
    public void Whatever_is_moved_hung_elsewhere_read_or_destroyed_all_are_where_their_parents_put_them()
    {
        using var world = new World();
        using World.Visit visit = world.Enter();
        var random = new Random(5);
        List<SceneObject> objects = [.. Enumerable.Range(0, 12).Select(i => world.CreateObject($"{i}"))];
        for (int i = 0; i < 3000; i++)
        {
            SceneObject some = objects[random.Next(objects.Count)], other = objects[random.Next(objects.Count)];
            if (i % 50 == 49)
            {
                some.DestroyNow();
                // Everything below the destroyed object leaves the list with it, so later rounds
                // pick living objects.
                objects.RemoveAll(o => o.IsBelow(some));
                // New objects hang below the last one in the list, which keeps the trees deep as
                // well as wide.
                while (objects.Count < 12)
                    objects.Add(world.CreateObject("new", objects.Count > 0 ? objects[^1] : null));
            }
            else if (i % 5 == 0 && !other.IsBelow(some))
                some.SetParent(random.Next(4) == 0 ? null : other, keepWorldPose: false);
            else
                some.Transform.LocalPosition = new Vector3(random.Next(100), random.Next(100), random.Next(100));
            // About a third are read each round, so others go unread through several moves and
            // must still be right when their turn comes.
            foreach (SceneObject read in objects.Where(_ => random.Next(3) == 0))
                Assert.Equal(SumOfPlaces(read), read.Transform.Position);
        }

        // A plain sum holds because this test sets no rotation or scale. The places are small
        // whole numbers, so the sums are exact and can be compared without tolerance.
        static Vector3 SumOfPlaces(SceneObject? o) => o is null ? Vector3.Zero : o.Transform.LocalPosition + SumOfPlaces(o.Parent);
    }

    [Fact]
    public void No_tree_grows_too_deep_to_be_walked()
    {
        using var world = new World(new WorldOptions { Log = new TestLog() });
        using World.Visit visit = world.Enter();
        // Chains are hung below each other: a tree that grew by one at a time would be easier to stop.
        SceneObject tree = world.CreateObject("0");
        // The tree goes below the deepest leaf of its own copy, so the depth doubles each round:
        // 1, 2, 4 and so on, past a million after 20 rounds.
        for (int i = 0; i < 20; i++)
        {
            SceneObject copy = world.Clone(tree), leaf = copy;
            while (leaf.Children.Count > 0)
                leaf = leaf.Children[0];
            tree.SetParent(leaf);
            // SetParent refuses by leaving the object without a parent, and that refusal is what
            // the test waits for.
            if (tree.Parent is null)
                return;
            tree = copy;
        }
        Assert.Fail("A tree of a million floors");
    }

    [Fact]
    public void The_stamp_tells_of_every_move_above()
    {
        using var world = new World();
        SceneObject parent = world.CreateObject("parent");
        SceneObject child = world.CreateObject("child", parent);
        uint before = child.Transform.Stamp;
        // Reading alone does not change the stamp.
        Assert.Equal(before, child.Transform.Stamp);
        for (int i = 0; i < 3; i++)
        {
            parent.Transform.LocalPosition += Vector3.UnitX;
            // Arguments are evaluated from left to right: the old stamp is passed first, then the
            // new one is read and kept for the next round.
            Assert.NotEqual(before, before = child.Transform.Stamp);
        }
    }

    private static void Close(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{expected} {actual}");
}
