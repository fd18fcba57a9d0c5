/*
 * Builds the rug as one flat mesh in the room's own coordinates, with its colours held in the
 * vertices. Make stacks six rounded patches, later ones covering part of earlier ones, and then
 * lays dashes on the ring of road that stays visible. The local functions share one builder and
 * one layer counter, so the order of the calls decides what covers what, and the dashes have to
 * come after the patches.
 */
namespace Brelun.Xr;

/// <summary>A rug to drive on: a road round a pond and meadows.</summary>
internal static class HomeRug
{
    /// <summary>From the floor to its top: wheels don't notice it.</summary>
    private const float k_height = 0.003f, k_layer = 0.0004f;

    private const int k_steps = 8;
    private const float k_road = 0.32f;

    private static readonly Vector2 s_size = new(2.8f, 1.96f);
    private static readonly Vector3 s_middle = new(0.30f, k_height, -1.35f);

    internal static Mesh Make()
    {
        var builder = new MeshBuilder();
        int layer = 0;
        AddPatch("E9DCC3", s_size, 0.24f, default);
        AddPatch("BFD3AE", s_size - new Vector2(0.10f), 0.20f, default);
        // The next patch is 2 * k_road smaller, so a ring 0.32 wide stays visible, from 0.90 to
        // 1.22 along x.
        AddPatch("A3A0BC", s_size - new Vector2(0.36f), 0.55f, default);
        AddPatch("BFD3AE", s_size - new Vector2(0.36f + 2 * k_road), 0.25f, default);
        // A radius may be at most half the shorter side. Here 0.21 is just half of 0.42, so the
        // ends become half circles.
        AddPatch("E9DCC3", new Vector2(0.62f, 0.42f), 0.21f, new Vector2(-0.45f, 0.05f));
        AddPatch("A5D0E4", new Vector2(0.54f, 0.34f), 0.17f, new Vector2(-0.45f, 0.05f));
        AddDashes();
        return builder.ToMesh("Rug");

        void AddPatch(string colour, Vector2 size, float radius, Vector2 at)
        {
            builder.Colour = Colour.Hex(colour).ToBytes();
            Vector3 middle = s_middle + new Vector3(at.X, k_layer * layer++, at.Y);
            int first = builder.AddVertex(middle, Vector3.UnitY);
            // Each corner begins at the angle where the last one ended, so the 36 points go round
            // the rim once, in order.
            foreach ((float x, float z, float from) in (ReadOnlySpan<(float, float, float)>)[(1, 1, 0), (1, -1, 90), (-1, -1, 180), (-1, 1, 270)])
                for (int step = 0; step <= k_steps; step++)
                {
                    (float sine, float cosine) = MathF.SinCos((from + 90f * step / k_steps) * Scalar.k_degToRad);
                    Vector2 corner = new Vector2(x, z) * (size / 2 - new Vector2(radius)) + new Vector2(sine, cosine) * radius;
                    builder.AddVertex(middle + new Vector3(corner.X, 0, corner.Y), Vector3.UnitY);
                }
            int count = builder.VertexCount - first - 1;
            // A fan from the middle; the remainder joins the last rim point to the first.
            for (int i = 0; i < count; i++)
                builder.AddTriangle(first, first + 1 + i, first + 1 + (i + 1) % count);
        }

        void AddDashes()
        {
            const float length = 0.11f, width = 0.012f;
            builder.Colour = Colour.Hex("E9DCC3").ToBytes();
            // The middle of the road, (1.06, 0.64) from that of the rug.
            Vector2 way = (s_size - new Vector2(0.36f + k_road)) / 2;
            for (int side = -1; side <= 1; side += 2)
                for (float at = -0.72f; at < 0.73f; at += 0.24f)
                {
                    AddStripe(new Vector2(at, side * way.Y), new Vector2(length, width));
                    // Of the seven places only -0.24, 0 and 0.24 fit the short sides, whose
                    // corners begin soon after.
                    if (MathF.Abs(at) < 0.4f)
                        AddStripe(new Vector2(side * way.X, at), new Vector2(width, length));
                }
        }

        void AddStripe(Vector2 at, Vector2 size)
        {
            // The counter stands at 6 by now, so dashes lie one layer above the last patch.
            Vector3 middle = s_middle + new Vector3(at.X, k_layer * layer, at.Y), x = new(size.X / 2, 0, 0), z = new(0, 0, size.Y / 2);
            builder.AddFace(middle - x - z, middle - x + z, middle + x + z, middle + x - z);
        }
    }
}
