/*
 * Checks that each net of a RoundNet is a closed surface of triangles that face outward.
 */
using System.Numerics;
using Platform.Graphics;

namespace Platform.Tests.Graphics;

public sealed class RoundNetTests
{
    /// <summary>A triangle that looks inward, or a gap between two, would be a hole.</summary>
    [Fact]
    public void Each_net_is_closed_and_looks_outward()
    {
        var round = new RoundNet(2);
        for (int step = 0; step < round.Nets.Length; step++)
        {
            int[] net = round.Nets[step];
            var edges = new HashSet<(int, int)>();
            for (int i = 0; i < net.Length; i += 3)
            {
                (int a, int b, int c) = (net[i], net[i + 1], net[i + 2]);
                // Three times the triangle's middle, which serves as well, since just the sign of
                // the product counts.
                Vector3 middle = round.Corners[a] + round.Corners[b] + round.Corners[c];
                Assert.True(Vector3.Dot(Vector3.Cross(round.Corners[b] - round.Corners[a], round.Corners[c] - round.Corners[a]), middle) > 0);
                // Add fails when an edge is run twice in the same direction, as by a triangle
                // turned over.
                Assert.True(edges.Add((a, b)) && edges.Add((b, c)) && edges.Add((c, a)));
            }
            // 180 triangles with three edges each at step 0, then four times as many per step:
            // 540, 2160 and so on.
            Assert.Equal(540 << 2 * step, edges.Count);
            Assert.All(edges, edge => Assert.Contains((edge.Item2, edge.Item1), edges));
            // Corner numbers have no holes, so a net needs just the first part of the shared
            // corners.
            Assert.Equal(Enumerable.Range(0, net.Max() + 1), net.Distinct().Order());
        }
    }
}
