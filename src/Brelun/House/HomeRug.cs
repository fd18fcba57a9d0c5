/*
 * Builds the rug as one mesh of flat coloured shapes, and tells how high its top lies so that
 * wheels can be set on it. Make works downwards through a shared layer counter: the dashes take
 * the highest layer, then each patch steps one lower. The ovals come first, then nested rounded
 * rectangles, where each takes the edge of the one before as its hole. The points hold the rug's
 * place in the room already, as s_middle is added to them.
 */
namespace Brelun.House;

/// <summary>A rug to drive on: a road round a pond and meadows.</summary>
internal static class HomeRug
{
    /// <summary>Height from the floor to its top, which wheels don't notice, and of each layer.</summary>
    private const float k_height = 0.001f, k_layer = 0.0002f;
    /// <summary>
    /// As many as Make adds patches: eight small ovals, two for the pond and six nested ones, so
    /// the last lies on layer 0. Another patch without a higher count here would sink below
    /// k_height.
    /// </summary>
    private const int k_layers = 16;

    private const int k_steps = 8;
    private const float k_road = 0.32f;

    private static readonly Vector2 s_size = new(2.8f, 1.96f);
    private static readonly Vector3 s_middle = new(0.30f, k_height, -1.35f);

    /// <summary>How far its top lies above the floor within a reach of a point that may be on it.</summary>
    internal static float HeightNear(Vector3 point, float reach)
    {
        Vector3 away = Vector3.Abs(point - s_middle);
        // Corners count as square here, though the mesh rounds them. The top is 0.001 + 16 *
        // 0.0002 = 0.0042, the height of the dashes.
        return away.X < s_size.X / 2 + reach && away.Z < s_size.Y / 2 + reach && away.Y < 0.01f ? k_height + k_layer * k_layers : 0;
    }

    internal static Mesh Make()
    {
        var builder = new MeshBuilder();
        // From above to below: what lies under another colour is then never painted.
        int layer = k_layers;
        AddDashes();
        foreach ((float x, float z, float size) in (ReadOnlySpan<(float, float, float)>)[(0.05f, -0.2f, 0.18f), (0.22f, 0.14f, 0.24f),
            (0.46f, -0.16f, 0.24f), (0.6f, 0.16f, 0.28f)])
        {
            AddOval("B2C9A6", new Vector2(size, size * 0.7f) * 0.55f, new Vector2(x, z));
            AddOval("9FBC98", new Vector2(size, size * 0.7f), new Vector2(x, z));
        }
        AddOval("B9DBE8", new Vector2(0.36f, 0.20f), new Vector2(-0.45f, 0.05f));
        AddOval("A5D0E4", new Vector2(0.58f, 0.38f), new Vector2(-0.45f, 0.05f));
        // One round the other.
        Vector3[] edge = [];
        // Margins shrink, so each outline encloses the last. The road lies between 0.36 + 2 *
        // k_road and 0.36, which leaves k_road on each side.
        foreach ((string colour, float margin, float radius) in (ReadOnlySpan<(string, float, float)>)
            [("BFD3AE", 0.38f + 2 * k_road, 0.24f), ("E9DCC3", 0.36f + 2 * k_road, 0.25f), ("A3A0BC", 0.36f, 0.55f),
                ("E9DCC3", 0.34f, 0.56f), ("BFD3AE", 0.1f, 0.2f), ("E9DCC3", 0, 0.24f)])
            edge = AddPatch(colour, s_size - new Vector2(margin), new Vector2(radius), default, edge);
        return builder.ToMesh("Rug");

        void AddOval(string colour, Vector2 size, Vector2 at) => AddPatch(colour, size, size / 2, at, []);

        // Outside of an inner edge, if there is one. Answers with its own.
        Vector3[] AddPatch(string colour, Vector2 size, Vector2 radius, Vector2 at, Vector3[] inner)
        {
            builder.Colour = Colour.Hex(colour).ToBytes();
            Vector3 middle = s_middle + new Vector3(at.X, k_layer * --layer, at.Y);
            var outer = new List<Vector3>();
            foreach ((float x, float z, float from) in (ReadOnlySpan<(float, float, float)>)[(1, 1, 0), (1, -1, 90), (-1, -1, 180), (-1, 1, 270)])
                for (int step = 0; step <= k_steps; step++)
                {
                    (float sine, float cosine) = MathF.SinCos((from + 90f * step / k_steps) * Scalar.k_degToRad);
                    // With a radius of half the size the first term is zero, which makes an oval;
                    // otherwise straight edges join the four arcs.
                    Vector2 corner = new Vector2(x, z) * (size / 2 - radius) + new Vector2(sine, cosine) * radius;
                    outer.Add(middle + new Vector3(corner.X, 0, corner.Y));
                }
            int count = outer.Count, first = builder.VertexCount;
            for (int i = 0; i < count; i++)
            {
                // Inner and outer points pair up by index, which works because every outline has 4
                // * (k_steps + 1) = 36 points in the same order.
                builder.AddVertex(inner.Length > 0 ? inner[i] : middle, Vector3.UnitY);
                builder.AddVertex(outer[i], Vector3.UnitY);
            }
            for (int i = 0; i < count; i++)
            {
                int here = first + 2 * i, next = first + 2 * ((i + 1) % count);
                if (inner.Length > 0)
                    builder.AddQuad(here, here + 1, next + 1, next);
                else
                    builder.AddTriangle(here, here + 1, next + 1);
            }
            return [.. outer];
        }

        // In the middle of the road, all the way round, with a crossing on the side of the door.
        void AddDashes()
        {
            const float bend = 0.4f, crossing = 0.16f;
            builder.Colour = Colour.Hex("E9DCC3").ToBytes();
            // Half of the rectangle along the middle of the road: (1.06, 0.64). The bend of 0.4
            // lies midway between the road's corner radii, 0.25 and 0.55.
            Vector2 way = (s_size - new Vector2(0.36f + k_road)) / 2, straight = way - new Vector2(bend);
            // Nine dashes, 0.165 apart; the 0.01 keeps rounding from dropping the last. Only the
            // one at 0 falls within the crossing.
            for (float at = -straight.X; at <= straight.X + 0.01f; at += straight.X / 4)
                for (int side = -1; side <= 1; side += 2)
                    if (side > 0 || MathF.Abs(at) > crossing)
                        AddStripe(new Vector2(at, side * way.Y), Vector2.UnitX);
            for (int side = -1; side <= 1; side += 2)
                AddStripe(new Vector2(side * way.X, 0), Vector2.UnitY);
            for (int corner = 0; corner < 4; corner++)
                for (int i = 1; i <= 3; i++)
                {
                    (float sine, float cosine) = MathF.SinCos(i * MathF.PI / 8);
                    Vector2 sign = new((corner & 1) * 2 - 1, (corner & 2) - 1);
                    AddStripe((straight + new Vector2(sine, cosine) * bend) * sign, new Vector2(cosine, -sine) * sign);
                }
            // Six stripes with gaps as wide as themselves, from -0.12 to 0.12 across the road.
            for (float across = -0.12f; across < 0.13f; across += 0.048f)
                AddStripe(new Vector2(0, across - way.Y), Vector2.UnitX, 0.2f, 0.024f);
        }

        void AddStripe(Vector2 at, Vector2 way, float length = 0.11f, float width = 0.012f)
        {
            Vector3 middle = s_middle + new Vector3(at.X, k_layer * layer, at.Y);
            // The second side is the first one turned, not mirrored, so stripes keep their winding
            // in all four corners.
            Vector3 x = new Vector3(way.X, 0, way.Y) * (length / 2), z = new Vector3(-way.Y, 0, way.X) * (width / 2);
            builder.AddFace(middle - x - z, middle - x + z, middle + x + z, middle + x - z);
        }
    }
}
