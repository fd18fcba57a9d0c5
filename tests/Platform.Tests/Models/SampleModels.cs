/*
 * Holds a table of named recipes, each of which draws one model that uses a particular feature of
 * glTF. Write looks a recipe up, runs it on a new ModelSketch and returns the GLB bytes, so no
 * model sees what another has drawn. Many recipes take the sketch's square and change one thing
 * about it, while the larger ones have a method below the table. The shapes and pictures are
 * chosen so that a feature read wrongly shows in the result.
 */
using System.Numerics;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Tests.Models;

/// <summary>One small model for each thing that a file may do, in the order in which their picture shows them.</summary>
internal static class SampleModels
{
    /// <summary>
    /// Six rows of six letters draw a red F on white, 48 pixels square. An F looks different when
    /// it is mirrored, turned or upside down, so such mistakes can be seen.
    /// </summary>
    private const string k_letter = "wwwwww wwrrrw wwrwww wwrrww wwrwww wwrwww";

    /// <summary>
    /// The names are keys for Write, and tests ask for some of them by name, so renaming one here
    /// means changing it there.
    /// </summary>
    internal static readonly Dictionary<string, Action<ModelSketch>> s_all = new()
    {
        ["letter"] = sketch => sketch.Square(sketch.Paint(k_letter)),
        ["sparse list"] = Sparse,
        ["interleaved and normalised"] = Interleaved,
        ["strip"] = sketch => Shape(sketch, PrimitiveType.TRIANGLE_STRIP, [0, 1, 3, 2]),
        ["fan without indices"] = Fan,
        ["no normals"] = Roof,
        ["mirrored node"] = sketch => sketch.Square(sketch.Paint(k_letter)).LocalTransform = new(new Vector3(-1, 1, 1), Quaternion.Identity, default),
        ["skin"] = sketch => Skin(sketch, quantised: false),
        ["morph"] = sketch => Morph(sketch).Mesh.SetMorphWeights([0.5f]),
        ["metal and roughness"] = sketch =>
        {
            // glTF multiplies these numbers with the picture, so 1 for both lets the metal and
            // roughness of the picture through unchanged.
            Material paint = sketch.Paint(colour: new(1, 0.7f, 0.3f, 1), metal: 1, roughness: 1);
            paint.FindChannel("MetallicRoughness")!.Value.SetTexture(0, sketch.Picture("mn nm"));
            Ball(sketch, paint);
        },
        ["gloss"] = Gloss,
        ["bumps"] = sketch =>
        {
            Material paint = sketch.Paint(colour: new(0.5f, 0.5f, 0.6f, 1));
            // The letters around the middle lean away from it on all four sides, which makes the
            // flat square look as if it had a raised spot.
            paint.FindChannel("Normal")!.Value.SetTexture(0, sketch.Picture("ooooo oo^oo o<o>o oovoo ooooo"));
            sketch.Square(paint);
        },
        ["occlusion on second points"] = SecondPoints,
        ["holes"] = sketch =>
        {
            // The points have alpha 0, below the cutoff of 0.5, and are cut out, while the red
            // squares with alpha 1 stay whole.
            Material paint = sketch.Paint("r.r .r. r.r");
            (paint.Alpha, paint.AlphaCutoff) = (AlphaMode.MASK, 0.5f);
            sketch.Square(paint);
        },
        ["blended"] = sketch =>
        {
            // Alpha of colour and picture are multiplied: the red squares come to 1 * 0.5 and are
            // half seen through, the points to 0 and vanish.
            Material paint = sketch.Paint("r.r .r. r.r", new Vector4(1, 1, 1, 0.5f));
            // Without a mode glTF takes a paint as opaque and ignores its alpha, which is the case
            // that the next recipe draws.
            paint.Alpha = AlphaMode.BLEND;
            sketch.Square(paint);
        },
        ["alpha without meaning"] = sketch => sketch.Square(sketch.Paint("r.r .r. r.r", new Vector4(1, 1, 1, 0.2f))),
        ["seen from behind"] = sketch =>
        {
            Material paint = sketch.Paint(k_letter);
            // The node is turned half round, so the viewer sees the back, and only this flag keeps
            // it visible. The next recipe has the same turn without the flag.
            paint.DoubleSided = true;
            sketch.Square(paint).LocalTransform = new(Vector3.One, Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI), default);
        },
        ["hidden from behind"] = sketch =>
            sketch.Square(sketch.Paint(k_letter)).LocalTransform = new(Vector3.One, Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI), default),
        ["unlit"] = sketch =>
        {
            Material paint = sketch.Paint(k_letter);
            paint.InitializeUnlit();
            paint.FindChannel("BaseColor")!.Value.SetTexture(0, sketch.Picture(k_letter));
            sketch.Square(paint);
        },
        ["turned picture"] = sketch =>
        {
            Material paint = sketch.Paint(k_letter);
            // A quarter turn about the corner 0, 0 carries the points out of the picture on one
            // axis, and the offset of 1 brings them back to between 0 and 1.
            paint.FindChannel("BaseColor")!.Value.SetTransform(new Vector2(0, 1), new Vector2(1, 1), MathF.PI / 2);
            sketch.Square(paint);
        },
        ["edges"] = sketch =>
        {
            Material paint = sketch.Paint();
            // Set here and not through Paint, because Paint takes a picture's name only and would
            // let it repeat without mirroring.
            paint.FindChannel("BaseColor")!.Value.SetTexture(0, sketch.Picture("rg by", TextureWrapMode.MIRRORED_REPEAT));
            // The points reach half a picture beyond each side, so the square shows the whole
            // picture in its middle and mirrored halves around it.
            sketch.Square(paint, points: [new(-0.5f, 1.5f), new(1.5f, 1.5f), new(1.5f, -0.5f), new(-0.5f, -0.5f)]);
        },
        ["vertex colours"] = sketch => sketch.Square(sketch.Paint(), part => part.SetVertexAccessor("COLOR_0", sketch.Numbers<Vector3>(
            [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1), new(1, 1, 0)], DimensionType.VEC3))),
        ["glow"] = sketch =>
        {
            // Black scatters no light, so what is seen of the colour comes from the glow alone.
            Material paint = sketch.Paint(colour: new(0, 0, 0, 1));
            MaterialChannel glow = paint.FindChannel("Emissive")!.Value;
            glow.Color = new(0.2f, 0.2f, 0.2f, 1);
            // Multiplied with the glow's colour this gives 0.2 * 5 = 1, so the yellow middle
            // shines at its full value. A reader that leaves the strength out shows a fifth of it.
            glow.SetFactor("EmissiveStrength", 5);
            glow.SetTexture(0, sketch.Picture("kkk kyk kkk"));
            sketch.Square(paint);
        },
        ["quantised"] = sketch => Skin(sketch, quantised: true),
        ["second scene"] = sketch =>
        {
            sketch.Square(sketch.Paint("r"));
            Node hidden = sketch.Root.LogicalNodes[0];
            Scene shown = sketch.Root.UseScene("Shown");
            Node node = shown.CreateNode("Shown");
            // Square puts its node into the first scene as well, so that scene holds both squares.
            sketch.Square(sketch.Paint("g"));
            // Mesh 0 belongs to the red square and mesh 1 to the green one. The shown scene uses
            // the green mesh a second time, so seeing red means that the wrong scene was read.
            node.Mesh = sketch.Root.LogicalMeshes[1];
            sketch.Root.DefaultScene = shown;
        },
        ["matrix"] = sketch => sketch.Square(sketch.Paint(k_letter)).LocalMatrix =
            Matrix4x4.CreateScale(0.5f, 1, 1) * Matrix4x4.CreateRotationZ(MathF.PI / 4) * Matrix4x4.CreateTranslation(0.1f, 0, 0),
        ["motion"] = Motion,
        ["lines and points"] = Strokes,
    };

    /// <summary>
    /// The name must be a key of s_all; an unknown one throws a KeyNotFoundException.
    /// </summary>
    internal static byte[] Write(string name)
    {
        var sketch = new ModelSketch();
        s_all[name](sketch);
        return sketch.ToBytes();
    }

    /// <summary>
    /// Replaces the square's six indices while its corners stay. As a strip, 0, 1, 3, 2 gives the
    /// triangles 0, 1, 3 and 1, 2, 3, which fill the same square.
    /// </summary>
    private static void Shape(ModelSketch sketch, PrimitiveType type, ushort[] indices) =>
        sketch.Square(sketch.Paint(k_letter), part =>
        {
            part.DrawPrimitiveType = type;
            part.SetIndexAccessor(sketch.Indices(indices));
        });

    private static void Sparse(ModelSketch sketch) => sketch.Square(sketch.Paint(k_letter), part =>
    {
        Accessor positions = sketch.Root.CreateAccessor();
        // The base list is all zeros and the sparse entries then replace every one of its four
        // corners, so a reader that skips them gets a shape without size.
        positions.SetZeros(4, AttributeFormat.Float3);
        // Corner 2 is at x 0.1 and not at 0.4 as in the plain square, so the result can't be
        // mistaken for the positions that it replaces.
        positions.CreateSparseData(new Dictionary<int, Vector3> { [0] = new(-0.4f, -0.4f, 0), [1] = new(0.4f, -0.4f, 0), [2] = new(0.1f, 0.4f, 0),
            [3] = new(-0.4f, 0.4f, 0) });
        part.SetVertexAccessor("POSITION", positions);
    });

    private static void Interleaved(ModelSketch sketch) => sketch.Square(sketch.Paint(k_letter), part =>
    {
        // Position as three numbers, texture point as two whole ones of 65535.
        var bytes = new List<byte>();
        // Each corner takes 3 * 4 bytes for its position and 2 * 2 for its texture point, 16 in
        // all, which is the stride of the view below.
        for (int i = 0; i < 4; i++)
        {
            Vector3 place = ModelSketch.s_corners[i];
            foreach (float x in new[] { place.X, place.Y, place.Z })
                bytes.AddRange(BitConverter.GetBytes(x));
            bytes.AddRange(BitConverter.GetBytes((ushort)(ModelSketch.s_points[i].X * 65535)));
            bytes.AddRange(BitConverter.GetBytes((ushort)(ModelSketch.s_points[i].Y * 65535)));
        }
        BufferView view = sketch.Bytes(bytes.ToArray(), stride: 16);
        Accessor positions = sketch.Root.CreateAccessor(), points = sketch.Root.CreateAccessor();
        // Both lists read the same view: positions start at byte 0 of each corner and texture
        // points at byte 12, behind the three floats.
        positions.SetData(view, 0, 4, AttributeFormat.Float3);
        // Normalised, so 65535 is read as 1 and 0 as 0.
        points.SetData(view, 12, 4, new AttributeFormat(DimensionType.VEC2, EncodingType.UNSIGNED_SHORT, true));
        part.SetVertexAccessor("POSITION", positions);
        part.SetVertexAccessor("TEXCOORD_0", points);
    });

    private static void Fan(ModelSketch sketch)
    {
        MeshPrimitive part = sketch.Part(out Mesh mesh, sketch.Paint("b"));
        part.DrawPrimitiveType = PrimitiveType.TRIANGLE_FAN;
        // The centre comes first, as each triangle of a fan starts there. Of the nine corners on
        // the circle the last, at 8 / 8, lies on the first again and closes the ring with the
        // eighth triangle.
        part.SetVertexAccessor("POSITION", sketch.Numbers([Vector3.Zero, .. Enumerable.Range(0, 9).Select(i => OnCircle(i / 8f))], DimensionType.VEC3));
        sketch.Show(mesh);
    }

    private static void Strokes(ModelSketch sketch)
    {
        Material paint = sketch.Paint(colour: new(0.1f, 0.1f, 0.6f, 1));
        // Two parts in one mesh, one of lines and one of points, so neither has a triangle in it.
        MeshPrimitive loop = sketch.Part(out Mesh mesh, paint), points = mesh.CreatePrimitive();
        (loop.DrawPrimitiveType, points.DrawPrimitiveType, points.Material) = (PrimitiveType.LINE_LOOP, PrimitiveType.POINTS, paint);
        // Five corners are enough, at 0 / 5 to 4 / 5, because a loop joins the last to the first
        // by itself.
        loop.SetVertexAccessor("POSITION", sketch.Numbers([.. Enumerable.Range(0, 5).Select(i => OnCircle(i / 5f))], DimensionType.VEC3));
        // Half the radius, so the points lie at 0.2 from the middle, inside the loop.
        points.SetVertexAccessor("POSITION", sketch.Numbers([.. Enumerable.Range(0, 5).Select(i => OnCircle(i / 5f) / 2)], DimensionType.VEC3));
        sketch.Show(mesh);
    }

    /// <summary>
    /// Takes a share of a full turn and goes counter-clockwise from the right on a radius of 0.4: a
    /// part of 0.25 gives about (0, 0.4, 0).
    /// </summary>
    private static Vector3 OnCircle(float part)
    {
        (float sin, float cos) = MathF.SinCos(part * MathF.Tau);
        return new Vector3(cos, sin, 0) * 0.4f;
    }

    /// <summary>Two slopes share an edge, which must stay sharp.</summary>
    private static void Roof(ModelSketch sketch)
    {
        MeshPrimitive part = sketch.Part(out Mesh mesh, sketch.Paint());
        // Corners 1 and 4 form the ridge at z 0.4 and belong to both slopes. No normals are
        // written, so the reader has to make them, and one averaged normal for each shared corner
        // would round the ridge.
        part.SetVertexAccessor("POSITION", sketch.Numbers<Vector3>(
            [new(-0.4f, -0.4f, 0), new(0, -0.4f, 0.4f), new(0.4f, -0.4f, 0), new(-0.4f, 0.4f, 0), new(0, 0.4f, 0.4f), new(0.4f, 0.4f, 0)], DimensionType.VEC3));
        part.SetIndexAccessor(sketch.Indices(0, 1, 4, 0, 4, 3, 1, 2, 5, 1, 5, 4));
        sketch.Show(mesh);
    }

    /// <summary>A flag whose upper bone is turned; quantised, its numbers are whole ones that the node makes smaller.</summary>
    private static void Skin(ModelSketch sketch, bool quantised)
    {
        // Head hangs below Foot in the tree, so its place counts from there: -0.4 + 0.4 puts the
        // joint at the middle of the flag.
        Node foot = sketch.Scene.CreateNode("Foot"), head = foot.CreateNode("Head");
        foot.LocalTransform = new(Vector3.One, Quaternion.Identity, new Vector3(0, -0.4f, 0));
        head.LocalTransform = new(Vector3.One, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, 0.8f), new Vector3(0, 0.4f, 0));
        Node node = sketch.Square(sketch.Paint(k_letter), part =>
        {
            // The first number of each four names the joint: corners 0 and 1, the lower ones,
            // follow joint 0, and the upper two follow joint 1.
            part.SetVertexAccessor("JOINTS_0", sketch.Numbers<byte>([0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0], DimensionType.VEC4, EncodingType.UNSIGNED_BYTE));
            // Each corner follows a single joint in full. The byte form writes that weight as 255,
            // which is read as 1 because the list is normalised.
            part.SetVertexAccessor("WEIGHTS_0", quantised
                ? sketch.Numbers<byte>([255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0], DimensionType.VEC4, EncodingType.UNSIGNED_BYTE, normalised: true)
                : sketch.Numbers([Vector4.UnitX, Vector4.UnitX, Vector4.UnitX, Vector4.UnitX], DimensionType.VEC4));
            // The plain flag keeps the float positions that Square has set; only the quantised one
            // replaces them.
            if (!quantised)
                return;
            Accessor positions = sketch.Root.CreateAccessor();
            // Three shorts take 6 bytes, and a fourth that is never read fills them up to the
            // stride of 8, since glTF wants each corner to start at a multiple of 4 bytes.
            positions.SetData(sketch.Bytes<short>([-40, -40, 0, 0, 40, -40, 0, 0, 40, 40, 0, 0, -40, 40, 0, 0], stride: 8), 0, 4,
                new AttributeFormat(DimensionType.VEC3, EncodingType.SHORT));
            part.SetVertexAccessor("POSITION", positions);
        });
        // Turns the whole numbers back to the usual size: 40 * 0.01 = 0.4. It goes into the bind
        // matrices, because glTF ignores the transform of a node that has a skin.
        float size = quantised ? 0.01f : 1;
        node.Skin = sketch.Root.CreateSkin("Skin");
        // The order gives the joints their numbers, foot 0 and head 1, as JOINTS_0 uses them. Each
        // matrix leads from the mesh to its joint at rest: foot stands at y -0.4, so 0.4 is added,
        // after scaling so that it isn't scaled too; head stands at 0 and needs no shift.
        node.Skin.BindJoints([(foot, Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(0, 0.4f, 0)), (head, Matrix4x4.CreateScale(size))]);
    }

    /// <summary>
    /// A morph target holds offsets, not places. At weight 1 both upper corners move to x 0 and the
    /// square becomes a triangle; at 0.5 they stand at x 0.2 and -0.2.
    /// </summary>
    private static Node Morph(ModelSketch sketch) => sketch.Square(sketch.Paint(k_letter), part => part.SetMorphTargetAccessors(0, new Dictionary<string, Accessor>
    {
        ["POSITION"] = sketch.Numbers<Vector3>([default, default, new(-0.4f, 0, 0), new(0.4f, 0, 0)], DimensionType.VEC3),
    }));

    private static void Ball(ModelSketch sketch, Material paint)
    {
        // Takes the platform's own sphere, whose x axis points the other way than in glTF, so
        // places and normals are mirrored in x before they are written.
        Platform.Graphics.Mesh ball = Platform.Graphics.Primitives.Sphere;
        MeshPrimitive part = sketch.Part(out Mesh mesh, paint);
        part.SetVertexAccessor("POSITION", sketch.Numbers(Array.ConvertAll(ball.Vertices, v => new Vector3(-v.X, v.Y, v.Z) * 0.8f), DimensionType.VEC3));
        part.SetVertexAccessor("NORMAL", sketch.Numbers(Array.ConvertAll(ball.Normals, v => new Vector3(-v.X, v.Y, v.Z)), DimensionType.VEC3));
        // Made from the x before mirroring, so the picture's left half lands on the side where the
        // platform's x is negative.
        part.SetVertexAccessor("TEXCOORD_0", sketch.Numbers(Array.ConvertAll(ball.Vertices, v => new Vector2(v.X, v.Y) + new Vector2(0.5f)), DimensionType.VEC2));
        // Mirroring turns each triangle's winding round, and reading the whole list backwards
        // turns it back: 0, 1, 2 becomes 2, 1, 0. The cast keeps 16 bits, so the sphere's corner
        // numbers must not exceed 65535.
        part.SetIndexAccessor(sketch.Indices([.. ball.SubMeshes[0].Reverse().Select(i => (ushort)i)]));
        sketch.Show(mesh);
    }

    /// <summary>Left: scatters red and mirrors little. Right: scatters nothing and mirrors gold.</summary>
    private static void Gloss(ModelSketch sketch)
    {
        // Made without Paint, which would set it up for metal and roughness, the other of the two
        // ways to describe a surface.
        Material paint = sketch.Root.CreateMaterial("Gloss");
        paint.InitializePBRSpecularGlossiness();
        paint.FindChannel("Diffuse")!.Value.SetTexture(0, sketch.Picture("rk"));
        // The alpha of this picture is the gloss, and both letters have full alpha, so the halves
        // differ in colour but are equally smooth.
        paint.FindChannel("SpecularGlossiness")!.Value.SetTexture(0, sketch.Picture("ky"));
        Ball(sketch, paint);
    }

    private static void SecondPoints(ModelSketch sketch)
    {
        Material paint = sketch.Paint(k_letter);
        // The 1 selects the second list of texture points for the occlusion, while the letter
        // stays on the first.
        paint.FindChannel("Occlusion")!.Value.SetTexture(1, sketch.Picture("wk"));
        // Here x is 0 at the two lower corners and 1 at the upper ones, so the shade changes from
        // bottom to top. A reader that used the first points would make it change from left to
        // right.
        sketch.Square(paint, part => part.SetVertexAccessor("TEXCOORD_1", sketch.Numbers<Vector2>([new(0, 0), new(0, 0), new(1, 0), new(1, 0)], DimensionType.VEC2)));
    }

    /// <summary>Moves in curves, turns in lines, grows in a step and changes its shape.</summary>
    private static void Motion(ModelSketch sketch)
    {
        Node node = Morph(sketch);
        SharpGLTF.Schema2.Animation animation = sketch.Root.CreateAnimation("Motion");
        Vector3 none = default, far = new(0.2f, 0, 0);
        // Each key holds the slope coming in, the value and the slope going out. The slopes bend
        // the way upward: at 0.5 the node is at x 0.1 and y 0.125 + 0.125 = 0.25, where a straight
        // line would keep y at 0.
        animation.CreateTranslationChannel(node,
            new Dictionary<float, (Vector3, Vector3, Vector3)> { [0] = (none, none, new(0, 1, 0)), [1] = (new(0, -1, 0), far, none) });
        animation.CreateRotationChannel(node,
            new Dictionary<float, Quaternion> { [0] = Quaternion.Identity, [1] = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 2) });
        // The false asks for steps instead of lines: the size is 0.5 until 0.4, then stays 0.7
        // until it jumps to 1 at the end.
        animation.CreateScaleChannel(node, new Dictionary<float, Vector3> { [0] = new(0.5f), [0.4f] = new(0.7f), [1] = new(1) }, false);
        // The last 1 is the number of morph targets, so each key needs an array of one weight. It
        // runs from the square to the triangle.
        animation.CreateMorphChannel(node, new Dictionary<float, float[]> { [0] = [0], [1] = [1] }, 1);
    }
}
