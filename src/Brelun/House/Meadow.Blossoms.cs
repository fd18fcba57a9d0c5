namespace Brelun.House;

/// <summary>Flowers that one drives past: each petal is a little cushion, around a heart that is round, too.</summary>
internal static partial class Meadow
{
    /// <summary>Parts of a mesh while it is made: what everybody sees, what is only seen from near by, and what others see in its place.</summary>
    private const int k_always = 0, k_nearBy = 1, k_fromAfar = 2;

    /// <summary>Metres by which a flower strays that is seen from afar.</summary>
    private const float k_strayingAfar = 0.0016f;

    /// <summary>Sides of a petal and of a heart, and which of them are left from afar.</summary>
    private const int k_sidesOfDome = 30, k_sidesBetween = 5;

    /// <summary>Short blades around a stem, which hide where it comes out of the ground.</summary>
    private const int k_bladesAtFoot = 7;

    private static readonly Colour s_leaf = Colour.Hex("#7CAF62");

    private readonly record struct Blossom(Flower Kind, Vector3 Foot, Vector3 Face, float Size);

    /// <summary>Makes flowers that grow together, with a simpler shape for those who see them from afar.</summary>
    private static Mesh MakeBlossoms(IEnumerable<Blossom> blossoms)
    {
        var builder = new MeshBuilder();
        foreach (Blossom blossom in blossoms)
            AddBlossom(builder, blossom);
        Mesh mesh = builder.ToMesh("Flowers");
        int[][] parts = mesh.SubMeshes;
        mesh.SubMeshes = [[.. parts[k_always], .. parts[k_nearBy]]];
        mesh.Coarser = [new CoarseShape([[.. parts[k_always], .. parts[k_fromAfar]]], k_strayingAfar)];
        return mesh;
    }

    /// <summary>Makes the flowers that are seen through the windows, all in one: nobody comes near them.</summary>
    private static Mesh MakeFlowersBehindWindows()
    {
        var builder = new MeshBuilder();
        foreach (Mesh patch in Flowers)
            if (patch.Bounds.Center.X < 0)
                builder.Add(new Mesh { Vertices = patch.Vertices, Normals = patch.Normals, Colours = patch.Colours, SubMeshes = patch.Coarser[0].SubMeshes });
        return builder.ToMesh("Flowers");
    }

    private static void AddBlossom(MeshBuilder builder, Blossom blossom)
    {
        // In parts of its radius: where a petal's middle is, and how far it reaches from there.
        const float middle = 0.58f, half = 0.42f, heart = 0.27f;
        (Flower kind, Vector3 foot, Vector3 face, float size) = blossom;
        Vector3 head = foot + face * (kind.Height * size);
        AddStalk(builder, foot, head);
        Quaternion turn = Rotation.LookRotation(face, s_middle - foot);
        float radius = kind.Radius * size, width = MathF.Min(1.12f * middle * MathF.Tan(MathF.PI / kind.Count), half);
        Colour petals = Colour.Hex(kind.Petals), hearts = Colour.Hex(kind.Heart), root = Colour.Lerp(petals, hearts, 0.45f) * 0.84f;
        for (int i = 0; i < kind.Count; i++)
        {
            Quaternion way = turn * Rotation.FromEuler(0, 0, 360f * i / kind.Count);
            int first = builder.VertexCount;
            AddDome(builder, foot, OnPetal, at => Colour.Lerp(root, petals, Scalar.Ease((middle + half * at.X) / 0.8f)));
            AddUnderside(builder, first, InAir(petals * 0.72f, foot));

            // One side lies over the next petal, the other one under that before.
            Vector3 OnPetal(Vector2 at)
            {
                (float along, float aside) = (middle + half * at.X, width * at.Y * (1 + 0.16f * at.X));
                return head + way.Rotate(new Vector3(along, aside, 0.04f + 0.2f * along * along + 0.13f * (1 - at.LengthSquared()) + 0.13f * aside)) * radius;
            }
        }
        AddDome(builder, foot, at => head + turn.Rotate(new Vector3(heart * at, 0.17f + 0.2f * MathF.Sqrt(MathF.Max(1 - at.LengthSquared(), 0)))) * radius,
            at => hearts * (1 - 0.14f * at.LengthSquared()));
    }

    /// <summary>Adds a stem with three sides, which is seen from everywhere, and two leaves at its foot, among short grass.</summary>
    private static void AddStalk(MeshBuilder builder, Vector3 foot, Vector3 head)
    {
        // Farther away it would be thinner than a point of the picture.
        float half = Scalar.Lerp(0.002f, 0.004f, (Vector3.Distance(foot, s_middle) - 8) / 3);
        int first = builder.VertexCount;
        // It comes out of the ground, which hides its end.
        foreach (Vector3 end in (ReadOnlySpan<Vector3>)[foot - 0.01f * Vector3.UnitY, head])
            for (int i = 0; i < 3; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / 3);
                var aside = new Vector3(sine, 0, cosine);
                builder.Colour = Paint(s_stem * 1.12f, aside, foot);
                builder.AddVertex(end + half * aside, aside);
            }
        for (int i = 0; i < 3; i++)
            builder.AddQuad(first + i, first + i + 3, first + (i + 1) % 3 + 3, first + (i + 1) % 3);
        Vector3 side = SideOf(foot), from = Vector3.Lerp(foot, head, 0.03f), width = 0.017f * Vector3.Cross(side, Vector3.UnitY);
        builder.Colour = InAir(s_leaf, foot);
        AddBlade(builder, from, from + 0.042f * side + 0.026f * Vector3.UnitY, width);
        AddBlade(builder, from, from - 0.036f * side + 0.034f * Vector3.UnitY, width);
        builder.Part = k_nearBy;
        builder.Colour = InAir(Colour.Lerp(GrassAt(foot), s_stem, 0.8f), foot);
        for (int i = 0; i < k_bladesAtFoot; i++)
        {
            Vector3 lean = Rotation.FromEuler(0, 360f * i / k_bladesAtFoot, 0).Rotate(side);
            AddBlade(builder, foot + 0.004f * lean, foot + 0.011f * lean + (0.016f + 0.005f * (i % 3)) * Vector3.UnitY, 0.007f * Vector3.Cross(lean, Vector3.UnitY));
        }
        builder.Part = k_always;
    }

    /// <summary>Adds something round that is bowed outward.</summary>
    /// <param name="placeAt">Gets places on a disc of radius 1, around whose middle it goes on clockwise for those who see the thing from outside.</param>
    private static void AddDome(MeshBuilder builder, Vector3 foot, Func<Vector2, Vector3> placeAt, Func<Vector2, Colour> colourAt)
    {
        int middle = Add(default), inner = middle + 1, outer = inner + k_sidesOfDome;
        foreach (float reach in (ReadOnlySpan<float>)[0.62f, 1])
            for (int i = 0; i < k_sidesOfDome; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / k_sidesOfDome);
                Add(new Vector2(cosine, sine) * reach);
            }
        for (int i = 0; i < k_sidesOfDome; i++)
        {
            int next = (i + 1) % k_sidesOfDome;
            builder.Part = k_nearBy;
            builder.AddTriangle(middle, inner + i, inner + next);
            builder.AddQuad(inner + i, outer + i, outer + next, inner + next);
            builder.Part = k_fromAfar;
            if (i % k_sidesBetween == 0)
                builder.AddTriangle(middle, outer + i, outer + (i + k_sidesBetween) % k_sidesOfDome);
        }
        builder.Part = k_always;

        int Add(Vector2 at)
        {
            const float step = 0.05f;
            // At the rim it is steeper than anywhere: that is looked at a little further in.
            Vector2 near = at * 0.9f;
            Vector3 place = placeAt(near), right = placeAt(near + step * Vector2.UnitX) - place, up = placeAt(near + step * Vector2.UnitY) - place;
            Vector3 normal = Vector3.Normalize(Vector3.Cross(right, up));
            builder.Colour = InAir(colourAt(at) * (0.78f + 0.27f * MathF.Max(Vector3.Dot(normal, s_toSun), 0)), foot);
            return builder.AddVertex(placeAt(at), normal);
        }
    }

    /// <summary>Closes the dome that was added last from below.</summary>
    private static void AddUnderside(MeshBuilder builder, int dome, Colour32 colour)
    {
        int first = builder.VertexCount, rim = dome + 1 + k_sidesOfDome;
        builder.Colour = colour;
        for (int i = 0; i < k_sidesOfDome; i += k_sidesBetween)
            builder.AddVertex(builder.Vertices[rim + i], -builder.Normals[rim + i]);
        for (int i = first + 1; i + 1 < builder.VertexCount; i++)
            builder.AddTriangle(first, i + 1, i);
    }
}
