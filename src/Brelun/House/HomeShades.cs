namespace Brelun.House;

/// <summary>Soft darkness where furniture stands close to walls and floor, finer than their own corners could show it.</summary>
internal static class HomeShades
{
    internal static readonly Material s_material = new(Shading.Unlit, Colour.Hex("#2A1C14").WithAlpha(0.3f)) { IsTransparent = true, DrawOrder = 2505 };

    internal static Mesh Make(IEnumerable<Furniture> furniture)
    {
        const float off = 0.002f;
        var builder = new MeshBuilder();
        foreach (Furniture piece in furniture)
        {
            if (piece.ShadeOnFloor is { } shade)
            {
                // Soft as they are, quarters of a turn do.
                Quaternion turn = Rotation.FromEuler(0, MathF.Round(piece.Turn / 90) * 90, 0);
                AddSoft(builder, piece.Place with { Y = off / 2 }, turn.Rotate(Vector3.UnitX), turn.Rotate(Vector3.UnitZ), shade with { Behind = 1 });
            }
            Quaternion turned = Rotation.FromEuler(0, piece.Turn, 0);
            foreach ((Vector3 middle, SoftShade below) in piece.ShadesOnTop)
                AddSoft(builder, piece.Place + turned.Rotate(middle) + Vector3.UnitY * off, turned.Rotate(Vector3.UnitX), turned.Rotate(Vector3.UnitZ), below);
            if (Furniture.FindWallAt(piece.Place) is not { } wall)
                continue;
            Vector3 right = Vector3.Cross(wall.Inward, Vector3.UnitY);
            foreach ((Vector2 middle, SoftShade behind) in piece.ShadesOnWall)
                AddSoft(builder, wall.Point + wall.Inward * off + right * middle.X + Vector3.UnitY * middle.Y, right, Vector3.UnitY, behind);
        }
        return builder.ToMesh("Shades");
    }

    /// <summary>Makes the shade behind a picture on the wall.</summary>
    internal static Mesh MakeBehind(Vector2 picture)
    {
        var builder = new MeshBuilder();
        AddSoft(builder, new(0, -0.01f, 0), Vector3.UnitX, Vector3.UnitY, new SoftShade(picture / 2, 0.03f, 0.45f));
        return builder.ToMesh("Shade of a picture");
    }

    /// <summary>Adds a rectangle with a soft margin around it. What casts the shade may hide its inner part, which is left out then.</summary>
    private static void AddSoft(MeshBuilder builder, Vector3 middle, Vector3 right, Vector3 up, SoftShade shade)
    {
        (Vector3 side, Vector3 top) = (right * shade.Half.X, up * shade.Half.Y);
        ReadOnlySpan<(float X, float Y)> corners = [(-1, -1), (-1, 1), (1, 1), (1, -1)];
        Vector3 normal = Vector3.Cross(up, right);
        int first = builder.VertexCount;
        // Whoever looks from the side sees a little behind the thing.
        float inner = -MathF.Min(shade.Behind, MathF.Min(shade.Half.X, shade.Half.Y));
        foreach ((float x, float y) in corners)
            foreach ((float reach, float alpha) in (ReadOnlySpan<(float, float)>)[(inner, shade.Strength), (0, shade.Strength), (shade.Margin * 0.7f, 0)])
            {
                builder.Colour = Colour32.White with { A = (byte)(255 * alpha) };
                builder.AddVertex(middle + (side + right * reach) * x + (top + up * reach) * y, normal);
            }
        for (int i = 0; i < 12; i += 3)
            for (int ring = 0; ring < 2; ring++)
            {
                int at = first + i + ring, next = first + (i + 3) % 12 + ring;
                builder.AddQuad(at + 1, next + 1, next, at);
            }
    }
}
