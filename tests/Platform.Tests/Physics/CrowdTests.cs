/*
 * Checks how the physics copes with bodies that overlap from the start or come to overlap: they
 * have to part slowly, a few at a time, while the rest wait asleep. The tests put boxes into one
 * place or let them grow, step the world, and read IsWaiting, IsParting, positions, speeds and the
 * solver's own counts. The constructor lays a floor whose top is at height 0, so a box of k_size
 * at rest has its centre at 0.025. Other tests make sure that piles, held bodies and things that
 * merely touch are not taken for a crowd.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Many bodies that were put into each other.</summary>
public class CrowdTests : WorldTest
{
    private const float k_step = 0.02f;
    private const float k_size = 0.05f;

    public CrowdTests()
    {
        World.Physics.SetLayersCollide(0, 0);
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(10, 1, 10));
    }

    /// <summary>
    /// All boxes get exactly the same place, so there is no direction in which a pair would
    /// naturally part. Nothing is stepped here.
    /// </summary>
    private RigidBody[] Put(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => World.Box(new Vector3(0, 0.1f, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>())];

    [Fact]
    public void A_hundred_at_one_place_part_few_at_a_time_until_all_lie_on_the_floor()
    {
        RigidBody[] toys = Put(100);
        int most = 0;
        for (int i = 0; i < 50; i++)
        {
            Step(1, k_step);
            // Measured after each step, because a short peak would be gone by the end.
            most = Math.Max(most, World.Physics.Solver.RawData.ActiveContacts.Length);
        }
        // Each may touch the floor and some neighbours, not all the others.
        Assert.InRange(most, 100, 500);
        // The lower limit keeps boxes from being pressed into the floor, and the upper one allows
        // a few to lie on others.
        Assert.All(toys, toy => Assert.InRange(toy.Position.Y, k_size * 0.45f, k_size * 3));
        for (int i = 0; i < toys.Length; i++)
            for (int j = 0; j < i; j++)
                Assert.True(Vector3.Distance(toys[i].Position, toys[j].Position) > k_size * 0.9f, $"{i} is in {j}");
    }

    [Fact]
    public void Ten_at_one_place_all_move_at_once()
    {
        RigidBody[] toys = Put(10);
        Step(3, k_step);
        Assert.All(toys, toy => Assert.False(toy.IsSleeping));
        // Ten are few enough that none has to wait, unlike the hundred in the other tests.
        Assert.All(toys, toy => Assert.NotEqual(new Vector3(0, 0.1f, 0), toy.Position));
    }

    [Fact]
    public void Whoever_is_taken_out_or_pushed_does_not_wait_for_the_others()
    {
        RigidBody[] toys = Put(100);
        Step(3, k_step);
        RigidBody taken = toys[98], pushed = toys[99];
        // Waiting bodies count as sleeping. The last two made are still waiting after three steps,
        // which the rest of the test needs.
        Assert.True(taken.IsSleeping && pushed.IsSleeping);

        taken.IsKinematic = true;
        // A step is needed for the change to a held body to take the waiting mark away.
        Step(1, k_step);
        Assert.False(taken.IsWaiting);
        taken.Transform.Position = new Vector3(0, 1, 0);
        taken.IsKinematic = false;
        for (int i = 0; i < 5; i++)
        {
            // The force is given again before each step, and it must wake a waiting body and not
            // be lost.
            pushed.AddForce(new Vector3(20, 0, 0));
            Step(1, k_step);
        }

        // Five steps of free fall from height 1 take about 0.05 to 0.06, so a freed body is below
        // 0.97, and one that still waits would be at 1.
        Assert.True(taken.Position.Y < 0.97f);
        Assert.False(pushed.IsWaiting);
        // Letting two go must not release the whole crowd.
        Assert.Contains(toys, toy => toy.IsWaiting);
    }

    [Fact]
    public void What_lies_on_each_other_does_not_count()
    {
        const float thickness = 0.005f;
        // Plate i has its centre at (i + 0.5) thicknesses, so neighbours share a face without
        // overlapping: 0.0025, 0.0075 and so on.
        RigidBody[] pile = [.. Enumerable.Range(0, 60).Select(i =>
            World.Box(new Vector3(0, (i + 0.5f) * thickness, 0), new Vector3(0.2f, thickness, 0.2f)).SceneObject.Add<RigidBody>())];
        Step(1, k_step);
        Assert.DoesNotContain(pile, plate => plate.IsWaiting || plate.IsParting);
    }

    [Fact]
    public void What_grows_into_many_others_waits_too_and_ends_on_the_floor()
    {
        RigidBody[] toys = [.. Enumerable.Range(0, 64).Select(i =>
            World.Box(new Vector3(i % 8, 0, i / 8) * 0.1f + new Vector3(0, k_size / 2, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>())];
        Step(50, k_step);
        Assert.DoesNotContain(toys, toy => toy.IsWaiting);
        // Boxes 0.5 wide at a spacing of 0.1 reach into neighbours up to four places away: 24
        // others for one in a corner, all 63 for one in the middle.
        foreach (RigidBody toy in toys)
            toy.Transform.LocalScale = new Vector3(10);
        Step(1, k_step);
        // Most have to wait, but at least one must be on its way, or the crowd would never come
        // apart.
        Assert.InRange(toys.Count(toy => toy.IsWaiting), 40, 63);
        // Thirty seconds, since they are let go a few at a time.
        Step(1500, k_step);
        Assert.All(toys, toy => Assert.False(toy.IsWaiting));
    }

    /// <summary>One is put into the other, which may be held, or grows into it. Both are seldom heavier than a few hundred grams.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(true, true)]
    public void Two_in_each_other_part_slowly(bool isHeld, bool grows)
    {
        // Growing to 1.8 gives a half width of 0.045, so from 0.06 away the box reaches to 0.015,
        // which is 0.01 deep in the other. The case that is moved starts well clear at 0.3
        // instead.
        float apart = grows ? k_size * 1.2f : 0.3f;
        RigidBody stays = World.Box(new Vector3(0, k_size / 2, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>();
        RigidBody comes = World.Box(new Vector3(apart, k_size / 2, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>();
        Step(50, k_step);
        // Set after both have settled on the floor, so that only the overlap can move them from
        // here on.
        comes.IsKinematic = isHeld;
        if (grows)
            comes.Transform.LocalScale = new Vector3(1.8f);
        else
            comes.Transform.Position = new Vector3(k_size * 0.3f, k_size / 2, 0);
        float fastest = 0;
        for (int i = 0; i < 100; i++)
        {
            Step(1, k_step);
            fastest = MathF.Max(fastest, MathF.Max(stays.Velocity.Length(), isHeld ? 0 : comes.Velocity.Length()));
        }
        // At most one box width in a quarter of a second, 0.2 per second. The speed of a held body
        // is left out because the solver doesn't drive it.
        Assert.InRange(fastest, 0, k_size / 0.25f);
        // Along X the sign counts: the newcomer has to leave on the side it came from. Going over
        // or under the other is accepted as well.
        Assert.True(comes.Position.X - stays.Position.X > k_size * 0.95f || MathF.Abs(comes.Position.Y - stays.Position.Y) > k_size * 0.95f,
            $"{comes.Position} {stays.Position}");
        Assert.True(stays.Position.Length() < 2 * k_size, $"{stays.Position}");
    }

    /// <summary>Between two others and the floor it would shake, and shoot them away.</summary>
    [Fact]
    public void What_finds_no_room_beside_others_rises_and_they_stay()
    {
        // The two leave a gap of 5 mm between them, a tenth of what the third box would need.
        RigidBody[] stay = [.. new float[] { -1, 1 }.Select(side =>
            World.Box(new Vector3(side * k_size * 0.55f, k_size / 2, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>())];
        RigidBody comes = World.Box(new Vector3(0, 1, 0), new Vector3(k_size)).SceneObject.Add<RigidBody>();
        comes.IsKinematic = comes.IsInHand = true;
        Step(50, k_step);
        Vector3[] places = Array.ConvertAll(stay, toy => toy.Position);
        // Overlaps both neighbours and reaches 0.015 below the floor.
        comes.Transform.Position = new Vector3(0, k_size * 0.2f, 0);
        Step(25, k_step);
        // Compared without tolerance: while the box is in the hand it must not move the others at
        // all.
        Assert.Equal(places, stay.Select(toy => toy.Position));
        comes.IsKinematic = comes.IsInHand = false;
        Step(150, k_step);
        // Lying on top of the two puts the centre at 0.05 + 0.025 = 0.075, and 0.07 is asked for.
        Assert.True(comes.IsSleeping && comes.Position.Y > k_size * 1.4f, $"{comes.Position}");
        Assert.All(stay.Zip(places), pair => Assert.Equal(0, Vector3.Distance(pair.First.Position, pair.Second), 0.005f));
    }

    [Fact]
    public void What_is_thrown_at_a_thing_that_parts_from_another_hits_as_hard_as_ever()
    {
        RigidBody[] toys = Put(2);
        RigidBody ball = World.Ball(new Vector3(-0.2f, 0.1f, 0), k_size / 2).SceneObject.Add<RigidBody>();
        // The ball has a gap of 0.15 to cross and makes 0.1 a step, so it hits in the second step,
        // while the two boxes are still parting.
        ball.Velocity = new Vector3(5, 0, 0);
        float fastest = 0;
        for (int i = 0; i < 10; i++)
        {
            Step(1, k_step);
            fastest = MathF.Max(fastest, toys.Max(toy => toy.Velocity.X));
        }
        // Far above the 0.2 at which bodies part, so the limit on parting must not dampen a real
        // blow.
        Assert.True(fastest > 1.2f, $"{fastest}");
    }

    [Fact]
    public void Fixed_things_in_one_place_give_the_solver_nothing_to_watch()
    {
        foreach (RigidBody toy in Put(60))
            toy.IsKinematic = true;
        for (int i = 0; i < 60; i++)
            World.Box(new Vector3(0, 0.1f, 0), new Vector3(k_size));
        for (int i = 0; i < 10; i++)
        {
            Step(1, k_step);
            // Neither held bodies nor bare colliders can be moved by a contact. Taken as pairs,
            // the 120 of them would fill the set with 7140 entries.
            Assert.Equal(0, World.Physics.Solver.DynamicTree.HashSetInfo.Count);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_put_down_stands_on_the_fixed_thing_that_it_touches(bool standsOnBody)
    {
        const float thickness = 0.01f;
        SceneObject shelf = World.Box(new Vector3(0, 0.5f, 0), new Vector3(0.2f, thickness, 0.2f)).SceneObject;
        if (standsOnBody)
            shelf.Add<RigidBody>().IsKinematic = true;
        // The shelf's top is at 0.505 and half the toy is 0.005, so at 0.51 the faces just meet.
        Vector3 place = new(0, 0.5f + thickness, 0);
        RigidBody toy = World.Box(place + new Vector3(0, 0.1f, 0), new Vector3(thickness)).SceneObject.Add<RigidBody>();
        toy.IsKinematic = true;
        // Lowers the toy by 0.01 a step, as a hand would, and ends exactly in touch at i = 0.
        for (int i = 9; i >= 0; i--)
        {
            toy.MovePosition(place + new Vector3(0, 0.01f * i, 0));
            Step(1, k_step);
        }
        toy.IsKinematic = false;
        for (int i = 0; i < 50; i++)
        {
            Step(1, k_step);
            // Checked after each step, so that a short hop or dip on being let go fails too.
            Assert.Equal(place.Y, toy.Position.Y, 0.002f);
        }
    }

    [Fact]
    public void A_body_of_hundreds_of_parts_lands_on_a_shelf()
    {
        World.Box(new Vector3(0, 0.5f, 0), new Vector3(2, 0.02f, 2));
        RigidBody group = World.Place(new Vector3(0, 1.5f, 0)).Add<RigidBody>();
        // A plate of 25 by 20 boxes with gaps of 1 cm. As children of the group they all belong to
        // its one body.
        for (int i = 0; i < 500; i++)
            World.Box(group.Position + new Vector3(i % 25 - 12, 0, i / 25 - 10) * 0.04f, new Vector3(0.03f), parent: group.SceneObject);
        Step(150, k_step);
        // The shelf's top at 0.51 plus half a part, 0.015.
        Assert.Equal(0.525f, group.Position.Y, 0.002f);
        Assert.True(group.IsSleeping);
    }
}
