namespace Brelun.Xr;

/// <summary>Soft darkness where furniture stands close to walls and floor, finer than their own corners could show it.</summary>
internal static class HomeShades
{
    internal static readonly Material s_material = new(Shading.Unlit, Colour.Hex("#2A1C14").WithAlpha(0.3f)) { IsTransparent = true, DrawOrder = 2505 };

    internal static Mesh Make()
    {
        const float wall = 3.898f, floor = 0.001f;
        var builder = new MeshBuilder();
        Vector3 right = Vector3.UnitX, up = Vector3.UnitY, deep = Vector3.UnitZ;
        AddSoft(builder, new(0.42f, 1.51f, wall), right * 0.23f, up * 0.29f, 0.03f, 0.45f);
        AddSoft(builder, new(0.98f, 1.45f, wall), right * 0.18f, up * 0.23f, 0.03f, 0.45f);
        AddSoft(builder, new(1.50f, 1.51f, wall), right * 0.20f, up * 0.26f, 0.03f, 0.45f);
        AddSoft(builder, new(0.93f, 0.40f, wall), right * 0.98f, up * 0.36f, 0.16f);
        AddSoft(builder, new(2.72f, 0.93f, wall), right * 0.50f, up * 0.92f, 0.12f, 0.7f, behind: 1);
        AddSoft(builder, new(0.93f, floor, 3.36f), right * 0.96f, deep * 0.40f, 0.12f);
        AddSoft(builder, new(2.72f, floor, 3.72f), right * 0.48f, deep * 0.14f, 0.08f);
        AddSoft(builder, new(-2.32f, floor, 3.50f), right * 0.07f, deep * 0.07f, 0.12f);
        AddSoft(builder, new(3.07f, floor, -0.55f), right * 0.20f, deep * 0.83f, 0.10f);
        AddSoft(builder, new(HomeShell.s_max.X - 0.002f, 0.45f, -0.55f), deep * 0.85f, up * 0.26f, 0.12f, 0.7f, behind: 0.02f);
        AddSoft(builder, new(-2, floor, -2.2f), right * 0.42f, deep * 0.42f, 0.12f);
        AddSoft(builder, new(-1.28f, floor, -2.62f), right * 0.10f, deep * 0.10f, 0.07f, 0.8f);
        AddSoft(builder, new(-1.2f, floor, -1.98f), right * 0.12f, deep * 0.12f, 0.12f, 0.6f);
        AddSoft(builder, new(-2.32f, floor, 1.3f), right * 0.07f, deep * 0.07f, 0.12f);
        return builder.ToMesh("Shades");
    }

    /// <summary>For a picture that hangs there.</summary>
    internal static Mesh MakeBehind(Vector2 picture)
    {
        var builder = new MeshBuilder();
        AddSoft(builder, new(0, -0.01f, 0), Vector3.UnitX * picture.X / 2, Vector3.UnitY * picture.Y / 2, 0.03f, 0.45f);
        return builder.ToMesh("Shade of a picture");
    }

    /// <summary>On grass, which is painted and takes no shadows.</summary>
    /// <param name="table">How it is turned. The shade begins below its middle.</param>
    internal static Mesh MakeBelow(Quaternion table, Vector3 top, Vector2 topSize, Vector3 toSun)
    {
        const float leg = 0.025f, inset = 0.09f, step = 0.05f;
        var builder = new MeshBuilder();
        Vector3 way = toSun with { Y = 0 } * (-top.Y / toSun.Y), aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, way)) * leg;
        Vector3 right = table.Rotate(Vector3.UnitX) * topSize.X / 2, deep = table.Rotate(Vector3.UnitZ) * topSize.Y / 2;
        AddSoft(builder, way, right, deep, 0.12f, behind: 1);
        for (int i = 0; i < 4; i++)
        {
            Vector3 foot = right * (1 - inset) * (i % 2 * 2 - 1) + deep * (1 - 2 * inset) * (i / 2 * 2 - 1);
            float length = step;
            while (length < 1 && !IsBelowTop(foot - way * (1 - length)))
                length += step;
            AddSoft(builder, foot + way * (length / 2), way * (length / 2), -aside, 0.03f, behind: 1);
        }
        return builder.ToMesh("Shade of the table");

        bool IsBelowTop(Vector3 place) =>
            MathF.Abs(Vector3.Dot(place, right)) < right.LengthSquared() && MathF.Abs(Vector3.Dot(place, deep)) < deep.LengthSquared();
    }

    /// <summary>The margin around a rectangle, given by its middle and half sides; what casts the shade hides the rest.</summary>
    private static void AddSoft(MeshBuilder builder, Vector3 middle, Vector3 side, Vector3 up, float margin, float strength = 1, float behind = 0.12f)
    {
        ReadOnlySpan<(float X, float Y)> corners = [(-1, -1), (-1, 1), (1, 1), (1, -1)];
        Vector3 normal = Vector3.Normalize(Vector3.Cross(up, side)), sideWay = Vector3.Normalize(side), upWay = Vector3.Normalize(up);
        int first = builder.VertexCount;
        // Whoever looks from the side sees a little behind the thing.
        float inner = -MathF.Min(behind, MathF.Min(side.Length(), up.Length()));
        foreach ((float x, float y) in corners)
            foreach ((float reach, float alpha) in (ReadOnlySpan<(float, float)>)[(inner, strength), (0, strength), (margin * 0.7f, 0)])
            {
                builder.Colour = Colour32.White with { A = (byte)(255 * alpha) };
                builder.AddVertex(middle + (side + sideWay * reach) * x + (up + upWay * reach) * y, normal);
            }
        for (int i = 0; i < 12; i += 3)
            for (int ring = 0; ring < 2; ring++)
            {
                int at = first + i + ring, next = first + (i + 3) % 12 + ring;
                builder.AddQuad(at + 1, next + 1, next, at);
            }
    }
}
