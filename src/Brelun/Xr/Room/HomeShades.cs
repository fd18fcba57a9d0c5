/*
 * Makes flat meshes that fade out at their rims, to be laid just off floors, furniture, walls and
 * grass as if they were shadows. Make gathers those of all furniture into one mesh, MakeBehind
 * makes one for a picture, and MakeBelow computes where the sun throws the table's. All of them
 * end in AddSoft, which writes only opacity into white vertices; the dark colour comes from the
 * material.
 */
namespace Brelun.Xr;

/// <summary>Soft darkness where furniture stands close to walls and floor, finer than their own corners could show it.</summary>
internal static class HomeShades
{
    internal static readonly Material s_material = new(Shading.Unlit, Colour.Hex("#2A1C14").WithAlpha(0.3f)) { IsTransparent = true, DrawOrder = 2505 };

    internal static Mesh Make()
    {
        const float off = 0.002f;
        var builder = new MeshBuilder();
        foreach (Furniture piece in HomeFurniture.s_all)
        {
            if (piece.ShadeOnFloor is { } shade)
            {
                // Soft as they are, quarters of a turn do.
                Quaternion turn = Rotation.FromEuler(0, MathF.Round(piece.Turn / 90) * 90, 0);
                // Half as high as the shades on furniture, and below the rug, which begins at
                // 0.003. A turn of 38 degrees counts as 0 here, one of 130 as 90.
                AddSoft(builder, piece.Place with { Y = off / 2 }, turn.Rotate(Vector3.UnitX), turn.Rotate(Vector3.UnitZ), shade);
            }
            Quaternion turned = Rotation.FromEuler(0, piece.Turn, 0);
            foreach ((Vector3 middle, SoftShade below) in piece.ShadesOnTop)
                AddSoft(builder, piece.Place + turned.Rotate(middle) + Vector3.UnitY * off, turned.Rotate(Vector3.UnitX), turned.Rotate(Vector3.UnitZ), below);
            // Only shades on a wall need one, so this has to stay behind those for floor and tops.
            if (Furniture.FindWallAt(piece.Place) is not { } wall)
                continue;
            // In this order the cross product makes the normal in AddSoft come out as wall.Inward,
            // into the room.
            Vector3 right = Vector3.Cross(wall.Inward, Vector3.UnitY);
            foreach ((Vector2 middle, SoftShade behind) in piece.ShadesOnWall)
                AddSoft(builder, wall.Point + wall.Inward * off + right * middle.X + Vector3.UnitY * middle.Y, right, Vector3.UnitY, behind);
        }
        return builder.ToMesh("Shades");
    }

    /// <summary>For a picture that hangs there.</summary>
    internal static Mesh MakeBehind(Vector2 picture)
    {
        var builder = new MeshBuilder();
        AddSoft(builder, new(0, -0.01f, 0), Vector3.UnitX, Vector3.UnitY, new SoftShade(picture / 2, 0.03f, 0.45f));
        return builder.ToMesh("Shade of a picture");
    }

    /// <summary>On grass, which is painted and takes no shadows.</summary>
    /// <param name="table">How it is turned. The shade begins below its middle.</param>
    internal static Mesh MakeBelow(Quaternion table, Vector3 top, Vector2 topSize, Vector3 toSun)
    {
        const float leg = 0.025f, inset = 0.09f, step = 0.05f;
        var builder = new MeshBuilder();
        // How far the shade of the top is shifted on the ground: with toSun (0.6, 0.8, 0) and a
        // top at 0.92, way is (-0.69, 0, 0). The sun has to be above the horizon and not straight
        // overhead, since the height divides and the direction of way is normalized.
        Vector3 way = toSun with { Y = 0 } * (-top.Y / toSun.Y), aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, way)) * leg;
        Vector3 right = table.Rotate(Vector3.UnitX) * topSize.X / 2, deep = table.Rotate(Vector3.UnitZ) * topSize.Y / 2;
        // With behind at 1 the inner ring shrinks to a line in the middle, so the rectangle is
        // filled.
        AddSoft(builder, way, right, deep, 0.12f, behind: 1);
        for (int i = 0; i < 4; i++)
        {
            Vector3 foot = right * (1 - inset) * (i % 2 * 2 - 1) + deep * (1 - 2 * inset) * (i / 2 * 2 - 1);
            float length = step;
            // The shade of a leg runs from its foot along way, and length is the share of way it
            // covers. It ends at the first step inside the shade of the top, so that they hardly
            // overlap. In the example above, with the table unturned, the legs at +x stop at 0.9
            // and those at -x at 0.05.
            while (length < 1 && !IsBelowTop(foot - way * (1 - length)))
                length += step;
            AddSoft(builder, foot + way * (length / 2), way * (length / 2), -aside, 0.03f, behind: 1);
        }
        return builder.ToMesh("Shade of the table");

        // Both vectors are half sides, so comparing with their squared length tests the distance
        // along each without normalizing.
        bool IsBelowTop(Vector3 place) =>
            MathF.Abs(Vector3.Dot(place, right)) < right.LengthSquared() && MathF.Abs(Vector3.Dot(place, deep)) < deep.LengthSquared();
    }

    /// <summary>
    /// Takes right and up as unit vectors, because the half sizes scale them.
    /// </summary>
    private static void AddSoft(MeshBuilder builder, Vector3 middle, Vector3 right, Vector3 up, SoftShade shade) =>
        AddSoft(builder, middle, right * shade.Half.X, up * shade.Half.Y, shade.Margin, shade.Strength, shade.Behind);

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
                // Strength has to stay within 0 and 1 to fit a byte.
                builder.Colour = Colour32.White with { A = (byte)(255 * alpha) };
                builder.AddVertex(middle + (side + sideWay * reach) * x + (up + upWay * reach) * y, normal);
            }
        for (int i = 0; i < 12; i += 3)
            for (int ring = 0; ring < 2; ring++)
            {
                // Three vertices to a corner: inner, edge and rim. The remainder leads from the
                // fourth corner back to the first.
                int at = first + i + ring, next = first + (i + 3) % 12 + ring;
                builder.AddQuad(at + 1, next + 1, next, at);
            }
    }
}
