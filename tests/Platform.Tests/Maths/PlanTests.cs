/*
 * Checks where a Plan puts a rectangle among others that are already taken. Find returns the place
 * that covers least, and among equals the nearest; FindNearest returns a free place that the
 * caller accepts, or null. Take has to come before either. The main test compares both with a
 * plain search over a grid, using its own helpers for cover and distance.
 */
using System.Numerics;
using Platform.Maths;

namespace Platform.Tests.Maths;

public class PlanTests
{
    private const float k_gap = 0.01f, k_step = 0.02f;

    /// <summary>Many plans of chance, each beside a grid that tries every place.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    [InlineData(12)]
    [InlineData(40)]
    public void No_place_of_a_fine_grid_is_better(int count)
    {
        // Seeded by the count, so a failing round can be repeated.
        var random = new Random(count);
        for (int round = 0; round < 60; round++)
        {
            var area = new Rect(-1, -0.5f, 2, 1);
            // Weights go from 0 to 3, and a room of weight 0 is in nobody's way. Some rooms reach
            // beyond the area.
            List<(Rect Room, float Weight)> taken = [.. Enumerable.Range(0, count)
                .Select(_ => (Rect.Around(Chance(1.2f), new Vector2(0.05f) + Vector2.Abs(Chance(0.3f))), random.Next(4)))];
            var plan = new Plan(area, k_gap);
            foreach ((Rect room, float weight) in taken)
                plan.Take(room, weight);
            Vector2 size = new Vector2(0.1f) + Vector2.Abs(Chance(0.3f)), wanted = Chance(1.3f), lean = Chance(0.6f);
            // With 10, a way up or down counts ten times as much as one sideways.
            float upwards = round % 2 == 0 ? 1 : 10;

            Vector2 place = plan.Find(size, wanted, upwards);
            Vector2? free = plan.FindNearest(size, wanted, lean, FromSight, static _ => true);

            Assert.True(IsWithin(place));
            // Null passes here, but Compare refuses it as soon as the grid has a free place.
            Assert.True(free is not { } it || IsWithin(it) && Cover(it) < 1e-4f);
            for (float x = area.X; x <= area.MaxX; x += k_step)
                for (float y = area.Y; y <= area.MaxY; y += k_step)
                    if (IsWithin(new Vector2(x, y)))
                        Compare(new Vector2(x, y));

            void Compare(Vector2 other)
            {
                // Cover comes first: no grid place may cover less. Distance decides just where
                // both cover the same, give or take 1e-4.
                float more = Cover(other) - Cover(place);
                Assert.True(more > -1e-4f, $"{other} covers less than {place}");
                Assert.True(more > 1e-4f || Distance(other) > Distance(place) - 1e-4f, $"{other} is nearer than {place}");
                if (Cover(other) == 0)
                    Assert.True(free is { } found && FromSight(other) > FromSight(found) - 1e-4f, $"{other} is nearer to the line of sight than {free}");
            }

            Vector2 Chance(float most) => new Vector2(random.NextSingle() * 2 - 1, random.NextSingle() * 2 - 1) * most;
            // A rectangle lies within the area if joining the two leaves the area as it was. The
            // area is grown a little to allow for rounding.
            bool IsWithin(Vector2 middle) => area.GrownBy(1e-5f).With(Rect.Around(middle, size)) == area.GrownBy(1e-5f);
            float Cover(Vector2 middle) => taken.Sum(other => other.Weight * other.Room.GrownBy(k_gap).SharedWith(Rect.Around(middle, size)));
            float Distance(Vector2 middle) => ((middle - wanted) * new Vector2(1, upwards)).Length();
            // Ways along lean count for less: with a lean of (0.6, 0), one unit along it gives 1 -
            // 0.36 = 0.64, one across it 1. Lean is shorter than 1, so this can't fall below zero.
            float FromSight(Vector2 middle) => (middle - wanted).LengthSquared() - MathF.Pow(Vector2.Dot(middle - wanted, lean), 2);
        }
    }

    [Fact]
    public void Places_are_asked_about_from_the_nearest_on_until_one_is_good()
    {
        var plan = new Plan(new Rect(-1, -1, 2, 2));
        plan.Take(new Rect(-0.1f, -0.1f, 0.2f, 0.2f));
        List<float> asked = [];

        Vector2? place = plan.FindNearest(new Vector2(0.2f), new Vector2(0.05f, 0), Vector2.Zero, static place => Vector2.Distance(place, new Vector2(0.05f, 0)), IsGood);

        // The free places to the right (0.15 away), above and below (0.2) are nearer, but IsGood
        // refuses them. The left one, 0.25 away, is the first it takes.
        Assert.Equal(-0.2f, place!.Value.X, 1e-4f);
        Assert.Equal(asked.Order(), asked);
        Assert.Null(plan.FindNearest(new Vector2(0.2f), Vector2.Zero, Vector2.Zero, static place => place.Length(), static _ => false));
        // Wider than the area, so there is no place to ask about.
        Assert.Null(plan.FindNearest(new Vector2(2.5f, 0.1f), Vector2.Zero, Vector2.Zero, static place => place.Length(), static _ => true));

        bool IsGood(Vector2 place)
        {
            asked.Add(Vector2.Distance(place, new Vector2(0.05f, 0)));
            return place.X < -0.15f;
        }
    }

    [Fact]
    public void What_is_larger_than_the_area_lies_across_its_middle()
    {
        // Unlike FindNearest, Find has an answer for this: x is the middle, and y goes as far up
        // as fits, 0.5 - 0.1 = 0.4.
        Assert.Equal(new Vector2(0, 0.4f), new Plan(new Rect(-1, -0.5f, 2, 1)).Find(new Vector2(3, 0.2f), new Vector2(5, 5)));
    }

    /// <summary>However sums are rounded, that is where things go which are pointed past it.</summary>
    [Fact]
    public void The_edge_of_an_area_is_never_lost()
    {
        var random = new Random(1);
        for (int round = 0; round < 200; round++)
        {
            var area = new Rect(random.NextSingle() - 1, random.NextSingle() - 1, 0.5f + random.NextSingle(), 0.5f + random.NextSingle());
            var size = new Vector2(0.1f + random.NextSingle() / 5);
            Vector2 beyond = area.Middle with { Y = area.MaxY + 1 };
            Vector2? place = new Plan(area).FindNearest(size, beyond, Vector2.Zero, place => Vector2.Distance(place, beyond), static _ => true);
            // The middle lies half a height below the edge, so the rectangle touches it.
            Assert.Equal(area.MaxY - size.Y / 2, place!.Value.Y, 1e-4f);
        }
    }
}
