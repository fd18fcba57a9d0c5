using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Core;

public sealed class StatisticsTests : WorldTest
{
    [Fact]
    public void A_window_forgets_what_is_older()
    {
        var statistics = new RollingStatisticsFloat();
        statistics.AddSample(100);
        statistics.Init(3);
        foreach (float value in (ReadOnlySpan<float>)[1, 2, 3, 4])
            statistics.AddSample(value);
        Assert.Equal((3f, 3), (statistics.Average, statistics.ActualSampleCount));
        float deviation = MathF.Sqrt(2 / 3f);
        Assert.Equal(deviation, statistics.CurrentStandardDeviation, 1e-5f);
        Assert.Equal((2 - 4) / deviation, statistics.StandardDeviationsAwayOfLatestSample, 1e-5f);
        statistics.Reset();
        statistics.AddSample(7);
        Assert.Equal((7f, 0f), (statistics.Average, statistics.StandardDeviationsAwayOfLatestSample));
    }

    [Fact]
    public void A_still_pointer_far_away_does_not_seem_to_shake()
    {
        var statistics = new RollingStatisticsVector();
        statistics.Init(20);
        var random = new Random(1);
        for (int i = 0; i < 100_000; i++)
            statistics.AddSample(new Vector3(100 + random.NextSingle(), 50 * random.NextSingle(), 3));
        for (int i = 0; i < 20; i++)
            statistics.AddSample(new Vector3(100.3f, 1.7f, 3));
        Assert.InRange(statistics.CurrentStandardDeviation, 0, 1e-4f);
    }

    [Fact]
    public void A_cooldown_runs_in_game_time()
    {
        using World.Visit visit = World.Enter();
        var cooldown = new Cooldown();
        Assert.False(cooldown.IsOnCooldown());
        cooldown.StartCooldown(0.5f);
        Step(4, 0.1f);
        Assert.True(cooldown.IsOnCooldown());
        Step(2, 0.1f);
        Assert.False(cooldown.IsOnCooldown());
    }

    [Fact]
    public void A_queue_keeps_the_latest_items()
    {
        var queue = new FixedSizeQueue<int> { Limit = 15 };
        for (int i = 1; i <= 20; i++)
            queue.Enqueue(i);
        Assert.True(queue.TryPeek(out int oldest));
        Assert.Equal((6, 15), (oldest, queue.Count));
    }

    [Fact]
    public void Debug_lines_last_one_frame()
    {
        using World.Visit visit = World.Enter();
        var lines = World.CreateObject("Lines").Add<DebugDrawUtility>();
        lines.DrawLine(Vector3.Zero, Vector3.One, Colour.White);
        lines.DrawLine(Vector3.Zero, Vector3.UnitX, Colour.White);
        Assert.Equal(2, Shown());
        Step();
        Assert.Equal(0, Shown());
        lines.DrawLine(Vector3.Zero, Vector3.UnitY, Colour.White);
        Assert.Equal(1, Shown());

        int Shown() => lines.SceneObject.GetAllBelow<LineRenderer>().Count(line => line.IsEnabled);
    }
}
