/*
 * Builds the compound shapes that ShapeLine asks for and appends them to the builder it is given.
 * Wings and plates are rings of points joined by Loft, blades are turned wings, and wheels, pegs
 * and dotted balls are put together from drums, lathes and balls of Solids. Cubes, spikes and webs
 * are flat faces whose corners get vertices of their own, with AddOutward choosing the winding
 * from the normals. Colour is state of the builder: parts with several colours set it before each
 * piece and leave the last one set, while AddCubes puts the first one back.
 */
namespace Platform.Graphics;

/// <summary>Parts that toys have in common.</summary>
internal static class ToyParts
{
    private const float k_tipFrom = 0.8f;

    /// <summary>Adds half a wing from its root outward along the x axis of the frame.</summary>
    /// <param name="colours">The last one is the outer fifth's, the others share the rest.</param>
    internal static void AddWing(MeshBuilder builder, float length, float chord, float thickness, float taper, Vector3 root, Quaternion turn,
        params IReadOnlyList<Colour32> colours)
    {
        // Three colours give bands of 0.4: pieces from 0 to 0.4 and from 0.4 to 0.8, then the tip.
        // The lower limit of 1 avoids a division by zero when there is a single colour.
        float band = k_tipFrom / Math.Max(colours.Count - 1, 1);
        // Runs once even for a single colour, which then paints both the inner piece and the tip;
        // otherwise the wing would begin at 0.8 of its length.
        for (int i = 0; i == 0 || i < colours.Count - 1; i++)
            AddPiece(colours[i], [band * i, band * (i + 1)]);
        AddPiece(colours[^1], [k_tipFrom, 0.93f, 0.985f]);

        void AddPiece(Colour32 colour, ReadOnlySpan<float> places)
        {
            builder.Colour = colour;
            var rings = new List<Vector3[]>();
            foreach (float place in places)
            {
                // Only the last two rings of the tip shrink, at 0.93 and 0.985, so that the end
                // closes softly. The ring at 0.8 keeps its full size and meets the piece before
                // it.
                float round = place > 0.95f ? 0.55f : place > 0.9f ? 0.86f : 1;
                float width = chord * Scalar.Lerp(1, taper, place) * round, height = thickness * Scalar.Lerp(1, taper, place) * round;
                rings.Add(Solids.Ring(10, around => root + turn.Rotate(new Vector3(place * length, around.Y * height / 2, around.X * width / 2))));
            }
            // Only the piece at the root and the tip, the one with three places, are closed by a
            // point. The ends between pieces stay open, as the next piece goes on from there.
            Loft.Add(builder, rings, places[0] == 0 ? root : null, places.Length > 2 ? root + turn.Rotate(new Vector3(length, 0, 0)) : null);
        }
    }

    /// <summary>Adds blades that turn about z.</summary>
    internal static void AddBlades(MeshBuilder builder, int count, float length, float chord, Vector3 hub)
    {
        const float pitch = 32;
        for (int i = 0; i < count; i++)
        {
            // The right factor works first: a blade is turned by 58 degrees about its own length,
            // which leaves its chord 32 degrees off the plane it sweeps, and is then spread about
            // z. Three blades stand at 20, 140 and 260 degrees.
            Quaternion turn = Rotation.AngleAxis(360f * i / count + 20, Vector3.UnitZ) * Rotation.AngleAxis(90 - pitch, Vector3.UnitX);
            AddWing(builder, length, chord, chord * 0.28f, 0.9f, hub, turn, builder.Colour);
        }
    }

    /// <summary>Adds a wheel that rolls along z: a tyre, a hub and its cap.</summary>
    internal static void AddWheel(MeshBuilder builder, float radius, float width, Vector3 center, Colour32 tyre, Colour32 hub, Colour32 cap)
    {
        // Lays the drums' y axis along x, the axle. The three share a centre, and each is narrower
        // in radius but longer than the one before, so its ends stand out: for a width of 0.1 they
        // lie at 0.05, 0.056 and 0.065. Equal lengths would put the faces in one plane.
        Quaternion turn = Rotation.AngleAxis(-90, Vector3.UnitZ);
        builder.Colour = tyre;
        Solids.AddDrum(builder, radius, width, center, turn);
        builder.Colour = hub;
        Solids.AddDrum(builder, radius * 0.55f, width * 1.12f, center, turn);
        builder.Colour = cap;
        Solids.AddDrum(builder, radius * 0.2f, width * 1.3f, center, turn);
    }

    /// <summary>A little passenger's head, looking ahead.</summary>
    internal static void AddPeg(MeshBuilder builder, float radius, Vector3 center, Colour32 skin, Colour32 cap, Colour32 eyes)
    {
        builder.Colour = skin;
        Solids.AddBall(builder, new Vector3(radius), center);
        builder.Colour = cap;
        // The outline runs from the rim up to the axis, so that its normals point outward. Its
        // points lie 1.11 to 1.17 radii from the centre, which keeps the cap clear of the head.
        Solids.AddLathe(builder,
            [new(radius * 1.08f, radius * 0.25f), new(radius * 0.95f, radius * 0.68f), new(radius * 0.55f, radius), new(0, radius * 1.12f)], center,
            Quaternion.Identity, 12);
        builder.Colour = eyes;
        // The eyes' centres lie at 0.97 of the radius, just under the skin, so about half of each
        // ball shows.
        for (int side = -1; side <= 1; side += 2)
            Solids.AddBall(builder, new Vector3(radius * 0.14f), center + new Vector3(side * 0.36f, 0.02f, 0.9f) * radius);
    }

    /// <summary>A football: spots of an angle at the twelve corners of an icosahedron.</summary>
    internal static void AddDottedBall(MeshBuilder builder, float radius, float spot, Colour32 colour, Colour32 dots)
    {
        builder.Colour = colour;
        Solids.AddBall(builder, new Vector3(radius), default, sides: 24);
        builder.Colour = dots;
        float golden = (1 + MathF.Sqrt(5)) / 2;
        for (int corner = 0; corner < 12; corner++)
        {
            // The two low bits choose the signs and corner / 4 one of three upright planes of four
            // corners each: corner 5 gives a = 1, b = -golden and the direction (1, -golden, 0).
            float a = (corner & 1) * 2 - 1, b = ((corner & 2) - 1) * golden;
            Vector3 way = (corner / 4) switch { 0 => new(0, a, b), 1 => new(a, b, 0), _ => new(b, 0, a) };
            // Lifted by 0.4 percent of the radius, so that a spot doesn't share the ball's
            // surface.
            AddSpot(builder, radius * 1.004f, spot, Rotation.FromTo(Vector3.UnitY, way));
        }
    }

    /// <summary>A cap that lies on a ball.</summary>
    private static void AddSpot(MeshBuilder builder, float radius, float degrees, Quaternion turn)
    {
        Span<Vector2> profile = stackalloc Vector2[4];
        for (int i = 0; i < profile.Length; i++)
        {
            (float sin, float cos) = MathF.SinCos(degrees * Scalar.k_degToRad * (1 - i / 3f));
            // Goes from the rim to the pole, for 30 degrees at 30, 20, 10 and 0, since the order
            // of the points makes the normals point outward.
            profile[i] = new Vector2(sin, cos) * radius;
        }
        Solids.AddLathe(builder, profile, default, turn, 16);
    }

    /// <summary>A block of cells, from the first to the last, each a little lighter or darker than its neighbours.</summary>
    internal static void AddCubes(MeshBuilder builder, float size, Vector3 first, Vector3 last)
    {
        // Kept because each cell overwrites the builder's colour. Without putting it back at the
        // end, a further block would start from a shaded colour.
        Colour32 colour = builder.Colour;
        Span<Vector3> ways = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];
        for (float x = first.X; x <= last.X; x++)
            for (float y = first.Y; y <= last.Y; y++)
                for (float z = first.Z; z <= last.Z; z++)
                {
                    var cell = new Vector3(x, y, z);
                    // Cells that share a face differ by one in this sum, so they never get the
                    // same shade.
                    float shade = ((int)(x + y + z) & 1) == 0 ? 1 : 0.93f;
                    builder.Colour = new Colour32((byte)(colour.R * shade), (byte)(colour.G * shade), (byte)(colour.B * shade), colour.A);
                    // A side is added only where the next cell would lie outside the block, which
                    // Clamp shows by moving it. A block of 3 by 3 by 3 gets 54 sides instead of
                    // 162.
                    foreach (Vector3 way in ways)
                        if (Vector3.Clamp(cell + way, first, last) != cell + way)
                            AddSide(builder, (cell + new Vector3(0.5f) + way / 2) * size, way, size / 2);
                }
        builder.Colour = colour;
    }

    private static void AddSide(MeshBuilder builder, Vector3 middle, Vector3 outward, float half)
    {
        // Must not be parallel to the outward direction, or the cross product would be zero and
        // the side would collapse; hence z for the top and bottom.
        Vector3 up = (MathF.Abs(outward.Y) > 0.5f ? Vector3.UnitZ : Vector3.UnitY) * half, right = Vector3.Cross(up, outward);
        int a = builder.AddVertex(middle - up - right, outward), b = builder.AddVertex(middle + up - right, outward);
        int c = builder.AddVertex(middle + up + right, outward), d = builder.AddVertex(middle - up + right, outward);
        builder.AddOutward(a, b, c);
        builder.AddOutward(a, c, d);
    }

    /// <summary>A flat triangle that leans back.</summary>
    internal static void AddSpike(MeshBuilder builder, Vector3 foot, float lean, float height)
    {
        const float thickness = 0.005f;
        (float sin, float cos) = MathF.SinCos(lean * Scalar.k_degToRad);
        // A lean of 0 points the tip along y and 90 along -z. With 30 degrees and a height of 0.1
        // the tip lies 0.087 above the foot and 0.05 behind it.
        Vector3 up = new(0, cos, -sin), along = new Vector3(0, sin, cos) * (height * 0.55f), side = new(thickness / 2, 0, 0);
        // The two lower corners are sunk by a fifth of the height, so that the base, which gets no
        // triangle, lies below the foot.
        Vector3 tip = foot + up * height, front = foot + along - up * (height * 0.2f), back = foot - along - up * (height * 0.2f);
        AddTriangle(builder, front - side, tip, back - side, -Vector3.UnitX);
        AddTriangle(builder, front + side, tip, back + side, Vector3.UnitX);
        AddTriangle(builder, front - side, front + side, tip, along);
        AddTriangle(builder, back - side, back + side, tip, -along);
    }

    /// <summary>
    /// Only the sign of the outward direction against the face counts, so a rough one will do. The
    /// corners are not shared with other triangles, which keeps the face flat in the light.
    /// </summary>
    private static void AddTriangle(MeshBuilder builder, Vector3 a, Vector3 b, Vector3 c, Vector3 outward)
    {
        Vector3 normal = Vector3.Cross(b - a, c - a).NormalisedOrZero();
        if (Vector3.Dot(normal, outward) < 0)
            normal = -normal;
        builder.AddOutward(builder.AddVertex(a, normal), builder.AddVertex(b, normal), builder.AddVertex(c, normal));
    }

    /// <summary>A thin skin between a point and those that follow, seen from both sides.</summary>
    internal static void AddWeb(MeshBuilder builder, float thickness, ReadOnlySpan<Vector3> points)
    {
        // Each cross product is as long as twice its triangle's area, so large triangles weigh
        // more in the common direction. Fewer than three points add nothing.
        Vector3 lift = default;
        for (int i = 1; i + 1 < points.Length; i++)
            lift += Vector3.Cross(points[i] - points[0], points[i + 1] - points[0]);
        // One for all, or the skin would crack where it bends.
        lift = lift.NormalisedOrZero() * (thickness / 2);
        for (int i = 1; i + 1 < points.Length; i++)
        {
            AddTriangle(builder, points[0] + lift, points[i] + lift, points[i + 1] + lift, lift);
            AddTriangle(builder, points[0] - lift, points[i] - lift, points[i + 1] - lift, -lift);
        }
    }

    /// <summary>An outline in x and z with a thickness along y, in a frame of its own.</summary>
    internal static void AddPlate(MeshBuilder builder, float thickness, Vector3 origin, Quaternion turn, ReadOnlySpan<Vector2> outline)
    {
        // The mean of the corners. The outer rings shrink towards it and the fans that close the
        // plate spread from it, so it must see each edge of the outline from inside, or they would
        // reach beyond it.
        Vector2 middle = default;
        foreach (Vector2 point in outline)
            middle += point / outline.Length;
        var rings = new List<Vector3[]>();
        // For a thickness of 0.1 the rings lie at -0.05, -0.02, 0.02 and 0.05; the outer two are
        // drawn in to 94 percent, which slants the rim.
        foreach ((float height, float size) in (ReadOnlySpan<(float, float)>)[(-0.5f, 0.94f), (-0.2f, 1), (0.2f, 1), (0.5f, 0.94f)])
        {
            var ring = new Vector3[outline.Length];
            for (int i = 0; i < ring.Length; i++)
            {
                Vector2 point = Vector2.Lerp(middle, outline[i], size);
                ring[i] = origin + turn.Rotate(new Vector3(point.X, height * thickness, point.Y));
            }
            rings.Add(ring);
        }
        Vector3 At(float height) => origin + turn.Rotate(new Vector3(middle.X, height * thickness, middle.Y));
        Loft.Add(builder, rings, At(-0.5f), At(0.5f));
    }
}
