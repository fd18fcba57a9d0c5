/*
 * Builds unit-sized basic meshes in code and hands out one shared instance of each. A property
 * reads its Lazy field, whose first use runs a Make method; that fills a MeshBuilder and turns it
 * into a Mesh. Round shapes add rings of vertices from the top down and let Stitch join them by
 * index, so the order of adding matters. Flat faces list their corners clockwise as seen from the
 * visible side.
 */
namespace Platform.Graphics;

/// <summary>Simple meshes that everybody shares: never change or destroy them.</summary>
public static class Primitives
{
    /// <summary>
    /// Lazy runs its factory once even when several threads ask at the same time, and later callers
    /// get the same mesh.
    /// </summary>
    private static readonly Lazy<Mesh> s_box = new(MakeBox);
    private static readonly Lazy<Mesh> s_sphere = new(() => MakeRound("Sphere", 0));
    private static readonly Lazy<Mesh> s_capsule = new(() => MakeRound("Capsule", 0.5f));
    private static readonly Lazy<Mesh> s_cylinder = new(MakeCylinder);
    private static readonly Lazy<Mesh> s_quad = new(MakeQuad);
    private static readonly Lazy<Mesh> s_picture = new(MakePicture);
    private static readonly Lazy<Mesh> s_plane = new(MakePlane);

    /// <summary>A cube with edges of 1.</summary>
    public static Mesh Box => s_box.Value;

    /// <summary>A ball with a diameter of 1.</summary>
    public static Mesh Sphere => s_sphere.Value;

    /// <summary>Along y, 2 high over all, diameter 1.</summary>
    public static Mesh Capsule => s_capsule.Value;

    /// <summary>Along y, 2 high, diameter 1.</summary>
    public static Mesh Cylinder => s_cylinder.Value;

    /// <summary>1 by 1, upright, seen from where z is less.</summary>
    public static Mesh Quad => s_quad.Value;

    /// <summary>A quad on which a texture stands upright.</summary>
    public static Mesh Picture => s_picture.Value;

    /// <summary>10 by 10, flat, seen from above.</summary>
    public static Mesh Plane => s_plane.Value;

    private static Mesh MakeBox()
    {
        var builder = new MeshBuilder();
        for (int axis = 0; axis < 3; axis++)
            for (int sign = -1; sign <= 1; sign += 2)
            {
                Vector3 normal = Axes.Along(axis, sign * 0.5f), up = Axes.Along(axis == 1 ? 2 : 1, 0.5f);
                // Two half-length vectors give a product 0.25 long, so doubling it brings right
                // back to 0.5. For axis 2 and sign -1, up is (0, 0.5, 0) and right becomes (0.5,
                // 0, 0).
                Vector3 right = Vector3.Cross(up, -normal) * 2;
                builder.AddFace(normal - right - up, normal - right + up, normal + right + up, normal + right - up);
            }
        return builder.ToMesh("Box");
    }

    private static Mesh MakeRound(string name, float halfLength)
    {
        const int around = 24, rows = 12;
        var builder = new MeshBuilder();
        // The ring at the equator is added twice, once for each half: 14 rings for 12 rows. Moving
        // the halves apart by halfLength leaves a straight wall between them, 1 high for the
        // capsule and of no height for the sphere.
        for (int half = 0; half < 2; half++)
            for (int row = 0; row <= rows / 2; row++)
            {
                float angle = MathF.PI * (row + half * rows / 2) / rows;
                float y = MathF.Cos(angle), radius = MathF.Sin(angle);
                // The last vertex lies where the first does but has 1 instead of 0 as its texture
                // coordinate, so that the texture doesn't run backwards across the seam.
                for (int i = 0; i <= around; i++)
                {
                    (float sin, float cos) = MathF.SinCos(MathF.Tau * i / around);
                    var normal = new Vector3(cos * radius, y, sin * radius);
                    builder.AddVertex(normal / 2 + new Vector3(0, half == 0 ? halfLength : -halfLength, 0), normal, new Vector2((float)i / around, 1 - angle / MathF.PI));
                }
            }
        // 14 rings have 13 bands between them, hence one more than rows.
        Stitch(builder, around, rows + 1);
        return builder.ToMesh(name);
    }

    private static Mesh MakeCylinder()
    {
        const int around = 24;
        var builder = new MeshBuilder();
        foreach (float y in (ReadOnlySpan<float>)[1, -1])
            for (int i = 0; i <= around; i++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / around);
                builder.AddVertex(new Vector3(cos / 2, y, sin / 2), new Vector3(cos, 0, sin), new Vector2((float)i / around, (y + 1) / 2));
            }
        Stitch(builder, around, 1);
        foreach (float y in (ReadOnlySpan<float>)[1, -1])
        {
            // The lids need vertices of their own, because their normals point along y and those
            // of the wall sideways.
            int first = builder.VertexCount;
            for (int i = 0; i < around; i++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / around * -y);
                builder.AddVertex(new Vector3(cos / 2, y, sin / 2), new Vector3(0, y, 0), new Vector2(cos + 1, sin + 1) / 2);
            }
            // A fan from the first rim point: 24 points make 22 triangles.
            for (int i = 1; i + 1 < around; i++)
                builder.AddTriangle(first, first + i, first + i + 1);
        }
        return builder.ToMesh("Cylinder");
    }

    /// <summary>Joins rows of vertices, from the top down, that each go round once.</summary>
    private static void Stitch(MeshBuilder builder, int around, int rows)
    {
        for (int row = 0; row < rows; row++)
            for (int i = 0; i < around; i++)
            {
                // Each ring holds around + 1 vertices, and the first must be vertex 0 of the
                // builder. With 24 around, row 1 begins at 25 and the one below it at 50.
                int a = row * (around + 1) + i, below = a + around + 1;
                builder.AddQuad(a, a + 1, below + 1, below);
            }
    }

    private static Mesh MakeQuad()
    {
        var builder = new MeshBuilder();
        builder.AddFace(new Vector3(-0.5f, -0.5f, 0), new Vector3(-0.5f, 0.5f, 0), new Vector3(0.5f, 0.5f, 0), new Vector3(0.5f, -0.5f, 0));
        return builder.ToMesh("Quad");
    }

    private static Mesh MakePicture()
    {
        // Makes a new quad rather than taking the shared one, whose texture points would otherwise
        // be flipped for everybody.
        Mesh quad = MakeQuad();
        quad.TexturePoints = [.. quad.TexturePoints.Select(point => point with { Y = 1 - point.Y })];
        return quad;
    }

    private static Mesh MakePlane()
    {
        var builder = new MeshBuilder();
        builder.AddFace(new Vector3(-5, 0, -5), new Vector3(-5, 0, 5), new Vector3(5, 0, 5), new Vector3(5, 0, -5));
        return builder.ToMesh("Plane");
    }
}
