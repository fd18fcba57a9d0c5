/*
 * Builds the disc in the plane y = 0 from one middle vertex followed by the rings' vertices in
 * order, so that the triangles can find a neighbour on the next ring by adding the number of
 * sides.
 */
namespace Platform.Graphics;

/// <summary>A flat white disc, seen from above, that grows more transparent from ring to ring.</summary>
public static class SoftDisc
{
    /// <param name="rings">From the inside outward.</param>
    public static Mesh Make(string name, int sides, params ReadOnlySpan<(float Radius, float Alpha)> rings)
    {
        var builder = new MeshBuilder();
        int middle = builder.AddVertex(default, Vector3.UnitY);
        foreach ((float radius, float alpha) in rings)
        {
            builder.Colour = Colour32.White with { A = (byte)(255 * alpha) };
            for (int i = 0; i < sides; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / sides);
                builder.AddVertex(new Vector3(sine, 0, cosine) * radius, Vector3.UnitY);
            }
        }
        for (int i = 0; i < sides; i++)
        {
            int next = (i + 1) % sides;
            builder.AddTriangle(middle, middle + 1 + i, middle + 1 + next);
            // Starts at each ring that has another outside it: 8 sides and 2 rings make 17
            // vertices, so only first = 1 passes.
            for (int first = middle + 1; first + sides < builder.VertexCount; first += sides)
                builder.AddQuad(first + i, first + sides + i, first + sides + next, first + next);
        }
        return builder.ToMesh(name);
    }
}
