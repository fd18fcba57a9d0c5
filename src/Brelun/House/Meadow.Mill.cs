/*
 * Builds the mill around the origin in units of its own, then scales it, sets it on the ground at
 * s_mill and paints it. AddMill turns door, windows and hub by one angle, and AddSail hangs each
 * of four sails on that hub. The builder may already hold other things, so just the corners from
 * first on are moved and painted.
 */
namespace Brelun.House;

/// <summary>The mill on its hill: the way leads to its door.</summary>
internal static partial class Meadow
{
    /// <summary>Adds the mill. Its door and its sails look towards the table.</summary>
    private static void AddMill(MeshBuilder builder)
    {
        // The wall's radius shrinks from 1.15 to 0.75 over a height of 3.6, hence narrowing: it
        // must follow the outline below. The angle facing is in degrees and fixed, so it does not
        // follow s_mill.
        const float size = 0.68f, facing = 25, foot = 1.15f, narrowing = 0.4f / 3.6f, thick = 0.055f;
        Colour32 dark = Colour.Hex("#8C6A58").ToBytes();
        int first = builder.VertexCount;
        builder.Colour = Colour.Hex("#F6EDDF").ToBytes();
        Solids.AddLathe(builder, [new(foot, -0.2f), new(0.75f, 3.4f)], default, Quaternion.Identity, 20);
        builder.Colour = Colour.Hex("#E09A88").ToBytes();
        Solids.AddLathe(builder, [new(0, 3.4f), new(0.85f, 3.4f), new(0, 4.3f)], default, Quaternion.Identity, 20);
        foreach ((float aside, float height, float width, float tall) in (ReadOnlySpan<(float, float, float, float)>)
            [(0, 0.42f, 0.56f, 1.05f), (-24, 1.75f, 0.32f, 0.42f), (26, 2.35f, 0.3f, 0.4f), (150, 1.9f, 0.32f, 0.42f)])
        {
            // Leaning by atan(0.4 / 3.6), about 6.3 degrees, lays the boxes along the sloping
            // wall. At the door's height of 0.42 the wall's radius is 1.15 - 0.62 / 9, about 1.08.
            Quaternion round = Rotation.FromEuler(0, facing + aside, 0), turn = round * Rotation.FromEuler(MathF.Atan(narrowing) * Scalar.k_radToDeg, 0, 0);
            Vector3 wall = round.Rotate(new Vector3(0, height, (height + 0.2f) * narrowing - foot));
            builder.Colour = Colour.Hex("#E3CDAE").ToBytes();
            Solids.AddBox(builder, new Vector3(width + 0.12f, tall + 0.12f, thick), wall, turn);
            builder.Colour = dark;
            Solids.AddBox(builder, new Vector3(width, tall, thick), wall - turn.Rotate(new Vector3(0, 0, thick / 2)), turn);
        }
        // No sail reaches farther than 2.15 from the hub, so none comes below 1.35, where the
        // wall's radius is 0.98: at 1.02 they pass before it.
        Vector3 hub = Rotation.FromEuler(0, facing, 0).Rotate(new Vector3(0, 3.5f, -1.02f));
        for (int i = 0; i < 4; i++)
            AddSail(builder, hub, Rotation.FromEuler(0, facing, 20 + 90 * i));
        builder.Colour = dark;
        Solids.AddBall(builder, new Vector3(0.13f), hub, 10);
        // Painting comes after this, as it needs the final places.
        builder.Transform(Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(s_mill with { Y = Hills.HeightAt(s_mill) }), first);
        PaintFrom(builder, first);
    }

    /// <summary>Adds a sail: cloth between laths, on a pole. It is flat: thinner sides would break into dots from afar.</summary>
    private static void AddSail(MeshBuilder builder, Vector3 hub, Quaternion turn)
    {
        const float from = 0.45f, length = 1.65f, width = 0.44f, lath = 0.045f;
        const int rows = 5, columns = 2;
        builder.Colour = Colour.Hex("#B08A6A").ToBytes();
        AddBothSides(new Vector2(-0.05f, 0), new Vector2(0.05f, from + length), 0.01f);
        AddBothSides(new Vector2(0, from), new Vector2(width, from + length), 0);
        builder.Colour = Colour.Hex("#F7EEDC").ToBytes();
        var cell = new Vector2((width - 0.05f) / columns, length / rows);
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                // Cells are 0.195 by 0.33; half a lath is left free on each side, so 0.045 of
                // brown shows between two cloths.
                Vector2 corner = new Vector2(0.05f, from) + cell * new Vector2(column, row);
                AddBothSides(corner + new Vector2(lath / 2), corner + cell - new Vector2(lath / 2), 0.01f);
            }

        void AddBothSides(Vector2 min, Vector2 max, float before)
        {
            // The second face has its corners in reverse order, to be seen from behind.
            builder.AddFace(At(min.X, min.Y, -before), At(min.X, max.Y, -before), At(max.X, max.Y, -before), At(max.X, min.Y, -before));
            builder.AddFace(At(max.X, min.Y, before), At(max.X, max.Y, before), At(min.X, max.Y, before), At(min.X, min.Y, before));
        }

        Vector3 At(float x, float y, float z) => hub + turn.Rotate(new Vector3(x, y, z));
    }
}
