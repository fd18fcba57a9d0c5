/*
 * Builds a landscape as eight ground sectors with everything that stands on them, plus one mesh
 * for the shades of trees. The first read of Land or Shades runs Build, which fills one
 * MeshBuilder per sector and bakes sun and distance haze into the vertex colours. The ground
 * itself is flat at height 0; hills are meshes laid over it, and whatever stands on them asks
 * HeightAt. Hills are therefore placed first, then trees, and both are ready before Build runs.
 */
namespace Brelun.Xr;

/// <summary>
/// Open country in place of the room. Its light is worked out once: it is drawn as it is painted. In pieces by direction,
/// so that what lies behind the user isn't drawn.
/// </summary>
internal static partial class Meadow
{
    /// <summary>
    /// Sector 0 starts at +Z and they go on towards +X, 45 degrees each. BehindWindows takes the
    /// second half, 4 to 7, so the count must stay even.
    /// </summary>
    private const int k_sectors = 8;

    /// <summary>Metres from the table's middle to both edges of the road round it, and how wide these are.</summary>
    private const float k_roadFrom = 3.1f, k_roadTo = 3.7f, k_border = 0.05f;

    /// <summary>
    /// Outer edge of the ground, the last of the radii in AddGround.
    /// </summary>
    private const float k_rim = 150;

    /// <summary>Metres. The shades of toys lie above it.</summary>
    private const float k_onGrass = 0.0004f;

    /// <summary>
    /// Unlit, because the vertex colours already hold the light.
    /// </summary>
    internal static readonly Material s_material = new(Shading.Unlit, Colour.White);
    internal static readonly Material s_shade = new(Shading.Unlit, Colour.Hex("#3E6B3A").WithAlpha(0.36f)) { IsTransparent = true, DrawOrder = 2501 };

    /// <summary>Drawn last, as walls hide most of it.</summary>
    internal static readonly Material s_behindWindows = new(Shading.Unlit, Colour.White) { DrawOrder = 2200 };

    /// <summary>
    /// Y is 0 here and in the places of mill and pond, so that distances between them are level;
    /// heights are added where they are needed.
    /// </summary>
    private static readonly Vector3 s_middle = HomeRoom.TableTop with { Y = 0 };
    /// <summary>
    /// The bends in PathAt are fixed numbers that lead past this pond and end 0.8 m from this mill,
    /// so they don't follow when either is moved.
    /// </summary>
    private static readonly Vector3 s_mill = new(11.5f, 0, 22.5f), s_pond = new(5.6f, 0, 6.6f), s_balloon = new(-6.5f, 5.6f, 15);

    private static readonly Colour s_grass = Colour.Hex("#B2CF85"), s_brightGrass = Colour.Hex("#D3E1A3"), s_path = Colour.Hex("#EFE6D3"),
        s_pathRim = Colour.Hex("#E5DDB8");

    /// <summary>
    /// Static fields are set in the order in which they are written: this needs s_mill above it,
    /// and Trees below needs this.
    /// </summary>
    private static readonly Hill[] s_hills = [.. PlaceHills()];
    /// <summary>
    /// Lazy runs Build once, even when several threads ask, and keeps an exception for later
    /// readers too. Waiting also means that s_toSun, s_air and s_crowns are set by then.
    /// </summary>
    private static readonly Lazy<(Mesh[] Land, Mesh Shades)> s_meshes = new(Build);

    internal static Mesh[] Land => s_meshes.Value.Land;
    internal static Mesh Shades => s_meshes.Value.Shades;

    /// <summary>What is seen through the room's windows, which are all in one wall.</summary>
    internal static IEnumerable<Mesh> BehindWindows => [.. Land.Skip(k_sectors / 2), MakeSky()];

    /// <summary>Places and heights; the same on every machine.</summary>
    internal static IReadOnlyList<(Vector3 Foot, float Height)> Trees { get; } = PlantTrees();

    /// <param name="Size">Radius and height.</param>
    /// <param name="Colour">None where the meadow goes on over it.</param>
    private readonly record struct Hill(Vector3 Middle, Vector2 Size, Colour? Colour)
    {
        /// <summary>
        /// Half a cosine wave, level at the top and at the rim, so it meets the meadow without a
        /// crease. With radius 11 and height 1.6 it is 0.8 at 5.5 m, and 0 from 11 m on.
        /// </summary>
        internal float HeightAt(Vector3 place)
        {
            float reach = Vector3.Distance(place with { Y = 0 }, Middle) / Size.X;
            return reach < 1 ? Size.Y * (0.5f + 0.5f * MathF.Cos(reach * MathF.PI)) : 0;
        }

        internal Vector3 NormalAt(Vector3 place)
        {
            // The slope is the derivative of the curve in HeightAt: radius 11 and height 1.6 give
            // 0.23 at half way. Past the rim the Min makes it 0, and in the very middle, where no
            // direction exists, the normal is straight up.
            Vector3 way = (place - Middle) with { Y = 0 };
            float steep = Size.Y / Size.X * MathF.PI / 2 * MathF.Sin(MathF.Min(way.Length() / Size.X, 1) * MathF.PI);
            return Vector3.Normalize(way.NormalisedOrZero() * steep + Vector3.UnitY);
        }
    }

    private static (Mesh[], Mesh) Build()
    {
        MeshBuilder[] sectors = [.. Enumerable.Range(0, k_sectors).Select(_ => new MeshBuilder())];
        for (int i = 0; i < k_sectors; i++)
            AddGround(sectors[i], i);
        // Path, pond and reeds share one sector, though the pond may reach over its border; a
        // thing goes whole into the sector of its own place.
        AddPath(SectorOf(s_pond));
        AddPond(SectorOf(s_pond));
        AddReeds(SectorOf(s_pond));
        foreach (Hill hill in s_hills)
            AddHill(SectorOf(hill.Middle), hill);
        var shades = new MeshBuilder();
        Mesh shade = SoftDisc.Make("Shade", 16, (0.7f, 1), (1.1f, 0));
        // The index picks the crown in AddTree, so the order of Trees decides the colours.
        foreach ((int i, (Vector3 foot, float height)) in Trees.Index())
        {
            AddTree(SectorOf(foot), foot, height, i);
            AddShade(shades, shade, foot + new Vector3(0.638f, 0, 0.399f) * height * 0.45f, height * 0.34f);
        }
        AddClouds(SectorOf);
        AddMill(SectorOf(s_mill));
        AddBalloon(SectorOf(s_balloon));
        AddFlowers(SectorOf);
        AddTufts(SectorOf);
        return ([.. sectors.Select(sector => sector.ToMesh("Land"))], shades.ToMesh("Shades of trees"));

        // Measured from the origin, not from the table. (-1, 0, 0) gives -0.25 of a turn, wrapped
        // to 0.75, so sector 6. The last % catches a tiny negative angle that rounds up to a whole
        // turn.
        MeshBuilder SectorOf(Vector3 way) => sectors[(int)(Scalar.Repeat(MathF.Atan2(way.X, way.Z) / MathF.Tau, 1) * k_sectors) % k_sectors];
    }

    /// <summary>Half a dome in the colours that the camera shows outdoors.</summary>
    private static Mesh MakeSky()
    {
        // BehindWindows makes this mesh anew at each read, so keep the result. The clouds, at most
        // about 76 m away, stay in front of it.
        const float radius = 94;
        const int steps = 8;
        var builder = new MeshBuilder();
        // Degrees above the horizon; the first row lies below it, so that the sky doesn't end in
        // view there.
        ReadOnlySpan<(float Up, string Colour)> rows =
            [(-4, "#F4F5EE"), (0, "#F4F5EE"), (3, "#E4EFF0"), (7, "#CBE7F3"), (10, "#BEE2F4"), (22, "#A9D5EF"), (35, "#87BFE8"), (60, "#75B5E3")];
        foreach ((float up, string colour) in rows)
        {
            builder.Colour = Colour.Hex(colour).ToBytes();
            for (int i = 0; i <= steps; i++)
            {
                // Yaw from 180 to 360 degrees covers the side where X is negative, the same as
                // sectors 4 to 7. The normals point inwards.
                Vector3 way = Rotation.FromEuler(-up, 180 + 180f * i / steps, 0).Rotate(Vector3.UnitZ);
                builder.AddVertex(way * radius, -way);
            }
        }
        for (int row = 0; row + 1 < rows.Length; row++)
            for (int i = 0; i < steps; i++)
            {
                // A row has nine vertices for eight steps, since half a circle doesn't close; the
                // one above is nine further on.
                int at = row * (steps + 1) + i, above = at + steps + 1;
                builder.AddQuad(at, above, above + 1, at + 1);
            }
        return builder.ToMesh("Sky");
    }

    /// <summary>Three rings, low where the first view looks, and one hill for the mill.</summary>
    private static IEnumerable<Hill> PlaceHills()
    {
        foreach ((float distance, float height, float radius, int count, string? colour) in ((float, float, float, int, string?)[])
            [(27, 1.5f, 13, 9, null), (47, 4, 20, 11, "#96C09A"), (82, 8.6f, 34, 12, "#8DBBBC")])
            for (int i = 0; i < count; i++)
            {
                // The offset turns each ring by its own part of a step, so that the hills don't
                // stand in line behind each other.
                float angle = (i + 0.37f * distance) * MathF.Tau / count;
                var way = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
                // Ahead, towards +Z, hills get 0.55 of their height, elsewhere 0.6 to 1. In the
                // outer ring that is 4.7 m against 5.2 to 8.6 m.
                float rise = height * (way.Z > 0.8f ? 0.55f : 0.8f + 0.2f * MathF.Sin(i * 2.4f));
                yield return new Hill(way * distance, new Vector2(radius * (1 + 0.25f * MathF.Sin(i * 1.7f)), rise), colour is null ? null : Colour.Hex(colour));
            }
        yield return new Hill(s_mill, new Vector2(11, 1.6f), null);
    }

    private static List<(Vector3, float)> PlantTrees()
    {
        // The draws come in a fixed order: distance, angle, and a height only for a tree that is
        // kept. Changing a rule below therefore moves all later trees.
        var random = new Random(5);
        // What the first view shows is composed.
        List<(Vector3 Foot, float Height)> trees =
            [(new(-3, 0, 6.2f), 1.7f), (new(-9.5f, 0, 12.6f), 1.5f), (new(0.2f, 0, 14.5f), 1.7f), (new(1.5f, 0, 8.1f), 1.55f)];
        for (int i = 0; i < trees.Count; i++)
            trees[i] = trees[i] with { Foot = trees[i].Foot with { Y = HeightAt(trees[i].Foot) } };
        // There is no limit on tries, so stricter distances must still leave room for 30 trees.
        while (trees.Count < 30)
        {
            // From 5 to 22 m, so the road needs no test of its own. The power draws trees inwards:
            // 0.5 gives 12.4 m rather than 13.5 m.
            float distance = 5 + 17 * MathF.Pow(random.NextSingle(), 1.2f), angle = random.NextSingle() * MathF.Tau;
            Vector3 foot = s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            bool isFree = Vector3.Distance(foot, s_pond) > 3.2f && Vector3.Distance(foot, s_mill) > 8 && DistanceToPath(foot) > 1.1f
                && trees.TrueForAll(tree => Vector3.Distance(tree.Foot, foot) > 2.2f);
            // A cosine of 0.6 is 53 degrees: within that angle of +Z only trees beyond 16 m are
            // kept, which leaves the composed view open.
            if (isFree && (MathF.Cos(angle) < 0.6f || distance > 16))
                trees.Add((foot with { Y = HeightAt(foot) }, 1.2f + 1.1f * random.NextSingle()));
        }
        return trees;
    }

    /// <summary>
    /// The highest hill counts, not their sum, as the hill meshes simply overlap. Y of the place is
    /// ignored, and without a hill the result is 0.
    /// </summary>
    private static float HeightAt(Vector3 place)
    {
        float height = 0;
        foreach (Hill hill in s_hills)
            height = MathF.Max(height, hill.HeightAt(place));
        return height;
    }

    /// <summary>Hills of one colour share it where they meet, so that no edge is seen between them.</summary>
    private static Vector3 NormalAt(Vector3 place, Colour? colour)
    {
        // The small upward part gives a valid normal where no hill of this colour rises. Weights
        // are squared heights, so hills of 2 m and 1 m count 4 to 1. Null equals null, so the near
        // hills and the mill's form one group.
        Vector3 sum = Vector3.UnitY * 0.01f;
        foreach (Hill hill in s_hills)
            if (hill.Colour == colour)
                sum += hill.NormalAt(place) * MathF.Pow(hill.HeightAt(place), 2);
        return Vector3.Normalize(sum);
    }

    /// <summary>Two greens in soft patches; near the table, where one drives, they are smaller.</summary>
    private static Colour GrassAt(Vector3 place)
    {
        // Full small patches up to 7 m from the table, half at 10.5 m, none from 14 m. Only X and
        // Z count, so flat ground and a hill over it get the same green at the same spot.
        const float from = 7, to = 14;
        float near = Scalar.Clamp01((to - Vector3.Distance(place with { Y = 0 }, s_middle)) / (to - from));
        float wide = 0.35f * MathF.Sin(place.X * 0.43f + 1.3f) * MathF.Sin(place.Z * 0.37f + 0.4f) + 0.25f * MathF.Sin(place.X * 0.13f - place.Z * 0.19f);
        float small = 0.6f * MathF.Sin(place.X * 1.7f + 0.8f * MathF.Sin(place.Z * 1.1f)) * MathF.Sin(place.Z * 1.5f + 0.8f * MathF.Sin(place.X * 0.9f));
        return Colour.Lerp(s_grass, s_brightGrass, Scalar.Clamp01(0.5f + Scalar.Lerp(wide, 0.5f * wide + small, near)));
    }

    /// <summary>Sun from one side, and ever more air before what is farther from the table.</summary>
    private static Colour32 Paint(Colour colour, Vector3 normal, Vector3 place)
    {
        // From 0.78 for a face turned down and away from the sun to 1.16 for one turned straight
        // to it.
        Colour lit = colour * (0.84f + 0.28f * MathF.Max(Vector3.Dot(normal, s_toSun), 0) + 0.06f * normal.Y);
        return InAir(lit, place);
    }

    /// <summary>
    /// The share of air grows with distance but never fills up: 0 at the table, 0.39 at 40 m, 0.85
    /// at 150 m.
    /// </summary>
    private static Colour32 InAir(Colour colour, Vector3 place) =>
        Colour.Lerp(colour, s_air, 1 - MathF.Exp(-0.0125f * Vector3.Distance(place, s_middle))).ToBytes();

    /// <summary>Grass, and in it the road round the table.</summary>
    private static void AddGround(MeshBuilder builder, int sector)
    {
        const int steps = 8;
        // The road's four edges must stand here as radii, because the colour is chosen for whole
        // rings.
        ReadOnlySpan<float> radii =
        [
            0, 0.8f, 1.6f, 2.4f, k_roadFrom, k_roadFrom + k_border, k_roadTo - k_border, k_roadTo, 4.3f, 5, 5.7f, 6.5f, 7.4f, 8.4f, 9.5f, 10.8f, 12.2f, 14,
            16, 18.5f, 21.5f, 25, 29, 34, 40, 65, k_rim,
        ];
        for (int ring = 0; ring + 1 < radii.Length; ring++)
        {
            (float inner, float outer) = (radii[ring], radii[ring + 1]);
            // 3.1 to 3.15 and 3.65 to 3.7 are narrower than 0.1 and become border, 3.15 to 3.65
            // road; other rings get null, which means grass.
            Colour? road = inner < k_roadFrom || outer > k_roadTo ? null : outer - inner < 0.1f ? s_pathRim : s_path;
            for (int i = 0; i < steps; i++)
            {
                int first = builder.VertexCount;
                builder.AddFace(At(inner, i), At(outer, i), At(outer, i + 1), At(inner, i + 1));
                for (int corner = first; corner < builder.VertexCount; corner++)
                    builder.Colours[corner] = InAir(road ?? GrassAt(builder.Vertices[corner]), builder.Vertices[corner]);
            }
        }

        Vector3 At(float radius, int step)
        {
            (float sine, float cosine) = MathF.SinCos((sector + (float)step / steps) * MathF.Tau / k_sectors);
            // The last step of a sector is the first of the next, so they join without a gap.
            return s_middle + new Vector3(sine, 0, cosine) * radius;
        }
    }

    /// <summary>Past the pond, in soft bends.</summary>
    private static Vector3 PathAt(float t)
    {
        // Each with how far it goes aside for a metre ahead.
        ReadOnlySpan<(Vector2 Place, float Aside)> bends = [(new(2, 3.9f), 0), (new(2.5f, 6.9f), 0.45f), (new(7.2f, 13), 0.75f), (new(11.15f, 21.75f), 0.45f)];
        // t runs evenly along Z, not along the length of the path.
        float z = Scalar.Lerp(bends[0].Place.Y, bends[^1].Place.Y, t);
        int i = 1;
        while (i + 1 < bends.Length && z > bends[i].Place.Y)
            i++;
        ((Vector2 from, float leaving), (Vector2 to, float arriving)) = (bends[i - 1], bends[i]);
        float length = to.Y - from.Y, part = (z - from.Y) / length, rest = 1 - part;
        // Makes the curve leave and arrive at the slopes given in bends, so that the pieces join
        // without a kink. Half way from (2.5, 6.9) to (7.2, 13) this is -0.23, which turns X 4.85
        // into 4.62.
        float bow = part * rest * (leaving * rest - arriving * part) * length;
        return new Vector3(Scalar.Lerp(from.X, to.X, part * part * (3 - 2 * part)) + bow, 0, z);
    }

    /// <summary>
    /// Measured level, to the nearest of 21 points on the middle line, so it is approximate; half
    /// the path's width, 0.46 m, is still to be taken off.
    /// </summary>
    private static float DistanceToPath(Vector3 place) => Enumerable.Range(0, 21).Min(i => Vector3.Distance(PathAt(i / 20f), place with { Y = 0 }));

    /// <summary>To the mill.</summary>
    private static void AddPath(MeshBuilder builder)
    {
        const int steps = 40;
        // Read in pairs, each a strip from one side to the other. The places at 0.41 come twice so
        // that the colours meet in a sharp edge.
        ReadOnlySpan<(float Aside, Colour Colour)> strips =
            [(-0.46f, s_pathRim), (-0.41f, s_pathRim), (-0.41f, s_path), (0.41f, s_path), (0.41f, s_pathRim), (0.46f, s_pathRim)];
        int first = builder.VertexCount;
        // The lift above the grass stays at its least up to step 12 and is full from step 20 on.
        for (int i = 0; i <= steps; i++)
        {
            Vector3 way = PathAt((i + 0.5f) / steps) - PathAt((i - 0.5f) / steps), side = Vector3.Normalize(new Vector3(way.Z, 0, -way.X));
            foreach ((float aside, Colour colour) in strips)
            {
                Vector3 place = PathAt((float)i / steps) + side * aside, fromTable = place - s_middle;
                // It begins where the road round the table ends, and covers that one's border.
                float outward = (k_roadTo - 1.3f * k_border) / fromTable.Length();
                // The first row is put exactly 3.635 m from the table's middle; later points are
                // only pushed out if they are nearer than that.
                place = s_middle + fromTable * (i == 0 ? outward : MathF.Max(outward, 1));
                // On hills it needs more to stay above the grass.
                place.Y = HeightAt(place) + Scalar.Lerp(k_onGrass, 0.054f, Scalar.Clamp01(5f * i / steps - 1.5f));
                builder.Colour = InAir(outward < 1 ? colour : s_path, place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        }
        for (int i = 0; i < steps; i++)
            for (int strip = 0; strip < strips.Length; strip += 2)
            {
                int at = first + i * strips.Length + strip;
                builder.AddQuad(at, at + strips.Length, at + strips.Length + 1, at + 1);
            }
    }

    /// <param name="radius">Metres from its middle, about.</param>
    private static Vector3 PondAt(float angle, float radius)
    {
        (float sine, float cosine) = MathF.SinCos(angle);
        // A factor of 3 makes three soft bulges and closes after a full turn; radius 2 varies from
        // 1.9 to 2.1.
        float bent = radius * (1 + 0.05f * MathF.Sin(angle * 3));
        return s_pond + new Vector3(sine * 1.1f * bent, k_onGrass, cosine * bent);
    }

    private static void AddPond(MeshBuilder builder)
    {
        const int sides = 80;
        Colour deep = Colour.Hex("#A3CFE2"), water = Colour.Hex("#B4D8E4"), shallow = Colour.Hex("#D3E8E2");
        // Pairs again: inner and outer edge of water, shallows and shore. The first ring is a
        // single point, repeated for every side.
        ReadOnlySpan<(float Radius, Colour Colour)> rings = [(0, deep), (1.2f, water), (1.2f, water), (1.85f, shallow), (1.85f, s_path), (2, s_pathRim)];
        int first = builder.VertexCount;
        foreach ((float radius, Colour colour) in rings)
            for (int i = 0; i < sides; i++)
            {
                Vector3 place = PondAt(i * MathF.Tau / sides, radius);
                builder.Colour = InAir(colour, place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        for (int ring = 0; ring < rings.Length; ring += 2)
            for (int i = 0; i < sides; i++)
            {
                // The last side joins the first: (79 + 1) % 80 = 0.
                int at = first + ring * sides, next = (i + 1) % sides;
                builder.AddQuad(at + i, at + sides + i, at + sides + next, at + next);
            }
        // The sky mirrors in it, level for whoever stands at the table.
        foreach ((float x, float z, float length) in (ReadOnlySpan<(float, float, float)>)
            [(0.15f, 0.55f, 0.6f), (-0.45f, 0.35f, 0.32f), (-0.2f, -0.55f, 0.4f)])
        {
            int light = builder.VertexCount;
            // Uses the pond's place, because the vertices are still round the origin and would get
            // the wrong air.
            builder.Colour = InAir(Colour.Hex("#E2F0F3"), s_pond);
            Solids.AddBall(builder, new Vector3(length, 0.002f, 0.1f * length), new Vector3(x, 0, z), 12);
            builder.Transform(Matrix4x4.CreateRotationY(MathF.Atan2(s_pond.X, s_pond.Z)) * Matrix4x4.CreateTranslation(s_pond), light);
        }
    }

    private static void AddHill(MeshBuilder builder, Hill hill)
    {
        // Without a colour the hill is part of the meadow, close by, and gets a finer mesh.
        bool isNear = hill.Colour is null;
        int sides = isNear ? 24 : 20, rings = isNear ? 7 : 5, first = builder.VertexCount;
        for (int ring = 0; ring <= rings; ring++)
            for (int i = 0; i < sides; i++)
            {
                (float sine, float cosine) = MathF.SinCos(i * MathF.Tau / sides);
                Vector3 place = hill.Middle + new Vector3(sine, 0, cosine) * (hill.Size.X * ring / rings);
                Vector3 normal = NormalAt(place, hill.Colour);
                // Sinks the rim 2 cm under the flat ground, so that the two cross cleanly instead
                // of lying in one plane.
                place.Y = hill.HeightAt(place) - 0.02f;
                Colour colour = hill.Colour ?? GrassAt(place);
                // A level normal gives exactly 1, so a near hill has the ground's own green at its
                // rim. Far hills show the sun more strongly.
                builder.Colour = InAir(colour * (1 + (isNear ? 0.25f : 0.9f) * (Vector3.Dot(normal, s_toSun) - s_toSun.Y)), place);
                builder.AddVertex(place, normal);
            }
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < sides; i++)
            {
                int at = first + ring * sides, next = (i + 1) % sides;
                builder.AddQuad(at + i, at + sides + i, at + sides + next, at + next);
            }
    }

    /// <summary>Leans as the ground does.</summary>
    private static void AddShade(MeshBuilder builder, Mesh shade, Vector3 middle, float radius)
    {
        const float step = 0.5f;
        int first = builder.VertexCount;
        builder.Add(shade);
        float height = HeightAt(middle);
        Matrix4x4 slope = Matrix4x4.Identity;
        // Shears rather than turns: a rise of 0.1 m over the half metre gives 0.2, so a vertex 1 m
        // along X goes up 0.2 m. The scale comes first, so that the slope works on metres.
        slope.M12 = (HeightAt(middle + Vector3.UnitX * step) - height) / step;
        slope.M32 = (HeightAt(middle + Vector3.UnitZ * step) - height) / step;
        builder.Transform(Matrix4x4.CreateScale(1.5f * radius, 1, radius) * slope * Matrix4x4.CreateTranslation(middle with { Y = height + 0.02f }), first);
    }
}
