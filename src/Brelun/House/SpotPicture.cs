namespace Brelun.House;

/// <summary>Draws the soft shadow of a thing as it falls straight down: what flies is known by its wings.</summary>
internal static class SpotPicture
{
    /// <summary>How much larger than the thing the picture is, so that its edges are soft all around.</summary>
    internal const float k_around = 1.3f;

    private const int k_side = 64;

    /// <summary>Triangles up to which it is worth the time: more are no toy.</summary>
    private const int k_mostTriangles = 40_000;

    /// <summary>Times that each point is mixed with its neighbours, along both axes.</summary>
    private const int k_softness = 3;

    /// <summary>Makes a picture of all looks from above, in the frame of the thing: its rows follow each other along z. Null for what isn't worth it.</summary>
    /// <param name="box">Around all of them.</param>
    internal static Texture? Make(IEnumerable<MeshRenderer> looks, in Matrix4x4 toThing, Bounds box)
    {
        float[] covered = new float[k_side * k_side];
        int triangles = 0;
        foreach (MeshRenderer look in looks)
        {
            if ((triangles += look.Mesh!.TriangleCount) > k_mostTriangles)
                return null;
            Matrix4x4 toBox = look.Transform.ToWorld * toThing;
            Vector2[] places = Array.ConvertAll(look.Mesh.Vertices, corner => PlaceOf(Vector3.Transform(corner, toBox) - box.Center, box.Extents));
            foreach (int[] corners in look.Mesh.SubMeshes)
                for (int i = 0; i + 2 < corners.Length; i += 3)
                    Cover(covered, places[corners[i]], places[corners[i + 1]], places[corners[i + 2]]);
        }
        for (int i = 0; i < k_softness; i++)
            covered = Soften(Soften(covered, 1), k_side);
        byte[] pixels = new byte[4 * covered.Length];
        pixels.AsSpan().Fill(255);
        for (int i = 0; i < covered.Length; i++)
            pixels[4 * i + 3] = (byte)(255 * covered[i]);
        return new Texture(k_side, k_side, pixels);
    }

    private static Vector2 PlaceOf(Vector3 fromMiddle, Vector3 extents) =>
        (Vector2.One + new Vector2(fromMiddle.X / extents.X, fromMiddle.Z / extents.Z) / k_around) * (k_side / 2f);

    /// <summary>Covers all points whose middles lie within a triangle, whichever way it is turned.</summary>
    private static void Cover(float[] covered, Vector2 a, Vector2 b, Vector2 c)
    {
        Vector2 min = Vector2.Min(a, Vector2.Min(b, c)), max = Vector2.Max(a, Vector2.Max(b, c));
        float area = Cross(b - a, c - a);
        if (area == 0)
            return;
        for (int y = Math.Max((int)min.Y, 0); y <= Math.Min((int)max.Y, k_side - 1); y++)
            for (int x = Math.Max((int)min.X, 0); x <= Math.Min((int)max.X, k_side - 1); x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f);
                if (Cross(b - a, point - a) * area >= 0 && Cross(c - b, point - b) * area >= 0 && Cross(a - c, point - c) * area >= 0)
                    covered[y * k_side + x] = 1;
            }

        static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
    }

    /// <param name="step">From a point to its neighbour.</param>
    private static float[] Soften(float[] from, int step)
    {
        float[] soft = new float[from.Length];
        for (int i = step; i < from.Length - step; i++)
            soft[i] = 0.25f * from[i - step] + 0.5f * from[i] + 0.25f * from[i + step];
        return soft;
    }
}
