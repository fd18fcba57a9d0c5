using Brelun.House;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.House;

public sealed class FlowersTests : WorldTest
{
    /// <summary>A large one is hidden by its middle only.</summary>
    [Theory]
    [InlineData(0.035f)]
    [InlineData(0.08f)]
    public void A_ball_comes_to_the_grass_beside_the_blossom_that_would_hide_it(float radius)
    {
        Vector3 eye = new(0, 1.6f, 0);
        var ball = new Bounds(new Vector3(0, radius, 0), new Vector3(radius));
        foreach (Mesh patch in Meadow.Flowers)
        {
            Vector3 blossom = patch.Vertices.MaxBy(static point => point.Y), behind = eye + (blossom - eye) * ((eye.Y - radius) / (eye.Y - blossom.Y)) - ball.Center;
            Vector3 place = Meadow.BesideFlowers(behind, ball, eye, World.Physics.Baked);
            Assert.InRange(Vector3.Distance(behind, place), 0.03f, 0.8f);
            Assert.Equal(place, Meadow.BesideFlowers(place, ball, eye, World.Physics.Baked));
        }
    }
}
