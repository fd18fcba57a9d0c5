/*
 * Builds closed shapes from rings of points, joined by quads and shut at both ends by fans of
 * triangles. Add does this for given rings, which must run towards greater z, or the faces turn
 * inside out. Smooth makes a finer row of rings to pass to it, and AddCapsule computes rings for
 * two round ends and calls it.
 */
namespace Brelun.Xr;

/// <summary>Adds closed shapes to a mesh that run along z through rings of changing size.</summary>
internal static class Loft
{
    /// <param name="Size">Width and height.</param>
    internal readonly record struct Ring(float Z, float Y, Vector2 Size);

    /// <param name="exponent">2 gives ellipses, more than that rounded boxes.</param>
    internal static void Add(MeshBuilder builder, ReadOnlySpan<Ring> rings, float exponent = 2, int around = 10)
    {
        // Indices count from here, so the builder may already hold other shapes.
        int first = builder.VertexCount;
        foreach (Ring ring in rings)
            for (int i = 0; i < around; i++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / around);
                var point = new Vector2(Flatten(cos), Flatten(sin)) * ring.Size / 2;
                builder.AddVertex(new Vector3(point.X, ring.Y + point.Y, ring.Z), Vector3.Zero);
            }
        for (int row = 1; row < rings.Length; row++)
            for (int i = 0; i < around; i++)
            {
                // The remainder joins the last point to the first: with 10 around, point 9 goes
                // with point 0.
                int a = first + (row - 1) * around + i, b = first + (row - 1) * around + (i + 1) % around;
                builder.AddQuad(a, b, b + around, a + around);
            }
        Close(builder, rings[0], first, around, isFront: true);
        Close(builder, rings[^1], first + (rings.Length - 1) * around, around, isFront: false);

        // With exponent 4, 0.707 becomes 0.841, which pushes the corners out. The sign is put back
        // afterwards, since a fractional power of a negative number is NaN.
        float Flatten(float x) => MathF.CopySign(MathF.Pow(MathF.Abs(x), 2 / exponent), x);
    }

    /// <summary>Rows between the given ones, on a smooth curve through them.</summary>
    internal static Ring[] Smooth(params ReadOnlySpan<Ring> rows)
    {
        const int steps = 3;
        // Five rows give 13 rings; fewer than two rows fail.
        var rings = new Ring[(rows.Length - 1) * steps + 1];
        for (int i = 0; i < rings.Length; i++)
        {
            // The last ring stays in the last section: with five rows, ring 12 gets row 3 and f 1,
            // which is exactly the last row.
            int row = Math.Min(i / steps, rows.Length - 2);
            float f = i / (float)steps - row;
            (Vector4 a, Vector4 b) = (Pack(rows[row]), Pack(rows[row + 1]));
            Vector4 before = Pack(rows[Math.Max(row - 1, 0)]), after = Pack(rows[Math.Min(row + 2, rows.Length - 1)]);
            // Catmull-Rom curve: it meets a at f 0 and b at f 1. At the ends the outermost row
            // serves as its own neighbour.
            Vector4 p = a + 0.5f * f * (b - before + f * (2 * before - 5 * a + 4 * b - after + f * (3 * (a - b) + after - before)));
            rings[i] = new Ring(p.X, p.Y, new Vector2(p.Z, p.W));
        }
        return rings;

        static Vector4 Pack(Ring ring) => new(ring.Z, ring.Y, ring.Size.X, ring.Size.Y);
    }

    /// <summary>From one ball to another one farther along z.</summary>
    internal static void AddCapsule(MeshBuilder builder, float length, float startRadius, float endRadius, int around = 10)
    {
        const int rows = 4;
        Span<Ring> rings = stackalloc Ring[2 * rows];
        for (int i = 0; i < rows; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI / 2 * (i + 0.3f) / (rows - 0.7f));
            // The angle grows from about 8 to 90 degrees, so each end starts as a small ring that
            // Close can shut and widens to the full radius at the ball's centre. Filling the far
            // end from the back keeps z rising.
            rings[i] = new Ring(-cos * startRadius, 0, new Vector2(2 * sin * startRadius));
            rings[^(i + 1)] = new Ring(length + cos * endRadius, 0, new Vector2(2 * sin * endRadius));
        }
        Add(builder, rings, around: around);
    }

    private static void Close(MeshBuilder builder, Ring ring, int first, int around, bool isFront)
    {
        int middle = builder.AddVertex(new Vector3(0, ring.Y, ring.Z), Vector3.Zero);
        for (int i = 0; i < around; i++)
        {
            int a = first + i, b = first + (i + 1) % around;
            if (isFront)
                builder.AddTriangle(middle, b, a);
            else
                builder.AddTriangle(middle, a, b);
        }
    }
}
