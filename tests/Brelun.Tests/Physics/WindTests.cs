/*
 * Puts the wind of a test room to the proof in three ways: how its gusts vary over many places,
 * how its noise pattern drifts with time, and how it pushes a rigid body. Each test reports a wind
 * to the WindManager through In, with the world that the constructor started. Where something has
 * to move, Run lets time pass between the report and the check.
 */
using Brelun.Physics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public class WindTests : RoomTest
{
    private readonly World m_world;

    public WindTests() => m_world = Start();

    [Fact]
    public void Gusts_turn_and_swell_the_wind_and_travel_with_it() => In(m_world, () =>
    {
        WindManager wind = WindManager.Instance;
        // Has to come before the first report: without one there is neither wind nor gust.
        Assert.Equal(default, wind.GetWindAt(Vector3.One));
        Assert.Equal(0, wind.GetWindGustMultAt(Vector3.One));

        wind.WindReport(new Vector3(0, 0, 2), noiseScale: 0.5f, gustIntensity: 9);
        Vector3[] places = [.. Enumerable.Range(0, 200).Select(i => new Vector3(i * 0.37f, i % 7, 5 - i * 0.21f))];
        float weakest = 9, strongest = 0, farthestTurn = 0;
        foreach (Vector3 place in places)
        {
            Vector3 here = wind.GetWindAt(place);
            // The wind is reported with a speed of 2, so a gust factor of 1.1 has to give a length
            // of 2.2, however far the gust turns it.
            Assert.Equal(2 * wind.GetWindGustMultAt(place), here.Length(), 0.001f);
            (weakest, strongest) = (MathF.Min(weakest, here.Length()), MathF.Max(strongest, here.Length()));
            farthestTurn = MathF.Max(farthestTurn, Vector3.UnitZ.AngleTo(here));
        }
        // At a speed of 2 these are factors from 0.75 to 0.925, and below from 1.075 to 1.25, so
        // the gusts must both weaken and strengthen the wind.
        Assert.InRange(weakest, 1.5f, 1.85f);
        Assert.InRange(strongest, 2.15f, 2.5f);
        Assert.InRange(farthestTurn, 2, 10);
    });

    [Fact]
    public void The_pattern_moves_along()
    {
        In(m_world, () => WindManager.Instance.WindReport(new Vector3(1, 0, 0), noiseScale: 0.5f, gustIntensity: 0));
        float before = In(m_world, () => WindManager.Instance.GetNoise(default, mirror: false));
        // A wind of 1 m/s carries the pattern 2 m in that time, so the noise of the origin is
        // found again at x = 2.
        Run(2);
        Assert.Equal(before, In(m_world, () => WindManager.Instance.GetNoise(new Vector3(2, 0, 0), mirror: false)), 0.05f);
        Assert.NotEqual(before, In(m_world, () => WindManager.Instance.GetNoise(default, mirror: false)), 0.05f);
    }

    [Fact]
    public void A_standing_airplane_feels_the_wind_and_sleeps_in_a_breath()
    {
        RigidBody glider = SpawnToy<RigidBody>(m_world, ToysItems.Glider, new Vector3(-2, 0.05f, -1));
        Run(2);
        Assert.True(glider.IsSleeping);
        Vector3 place = glider.Position;
        // Too weak to wake a sleeping body. The same body then has to move in a wind of 5, which
        // shows that the first check didn't pass for want of any wind.
        Blow(0.125f);
        Run(1);
        Assert.True(glider.IsSleeping);
        Blow(5);
        Run(1);
        Assert.True(Vector3.Distance(place, glider.Position) > 0.05f, $"{glider.Position}");

        void Blow(float speed) => In(m_world, () => WindManager.Instance.WindReport(new Vector3(0, 0, -speed), noiseScale: 0, gustIntensity: 0));
    }
}
