/*
 * Draws a picture in steps: Gather walks the world's renderers and fills m_things with what is
 * seen and m_casters with what throws shadows; IsNew compares that with the picture before; the
 * private Draw sorts, uploads and draws, shadows first; at last the lists are emptied. The lists
 * share one instance buffer, so the order in Upload and the offsets in DrawShadows must agree.
 * Each item carries a pipeline key that says how it is drawn, and alike neighbours become one
 * instanced draw.
 */
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// Draws a world as one of its cameras sees it. It reads the world's renderers; nothing in a world knows of it.
/// Belongs to the thread that owns the window.
/// </summary>
internal sealed class SceneRenderer : IDisposable
{
    /// <summary>Drawing order in which the depth of clear things is drawn of which only the nearest surface shows: before their colours.</summary>
    private const int k_depthBeforeBlending = 2400;

    /// <summary>Draws after which a software renderer is told to begin filling in, so that it works while we go on with the rest.</summary>
    private const int k_drawsAtOnce = 60;

    /// <summary>Half of the height up to which something counts as level.</summary>
    private const float k_flat = 0.03f;

    /// <summary>Part of a pixel by which a shape may stray.</summary>
    private const float k_unseen = 0.4f;

    private readonly GL m_gl;
    private readonly GpuStore m_store;
    private readonly PipelineStore m_pipelines;
    private readonly InstanceBuffer m_instances;
    private readonly FrameBlock m_frame;
    private readonly ShadowMap m_shadows;
    private readonly FacingShapes m_facing;
    private Sky? m_sky;
    /// <summary>
    /// The surfaces of the latest call, by which IsNew tells that the picture goes elsewhere.
    /// </summary>
    private (Surface Shown, Surface? Film) m_last;
    /// <summary>
    /// Set by Gather before any part is added; AddParts picks the coarseness of shadows by it.
    /// </summary>
    private float m_shadowPixel;
    private readonly DrawList m_things = new();
    private readonly Casters m_casters = new();
    private readonly PictureContent m_content = new();
    private readonly InterfaceBlends m_blends = new();
    /// <summary>
    /// This list and the three below are refilled by each Gather and mean nothing between pictures.
    /// </summary>
    private readonly List<Renderer> m_renderers = [];
    private readonly List<OpeningMotion> m_openings = [];
    private readonly List<Occluder> m_occluders = [];
    private readonly List<HiddenSpace> m_hidden = [];

    internal SceneRenderer(GL gl)
    {
        m_gl = gl;
        m_store = new GpuStore(gl);
        m_pipelines = new PipelineStore(gl);
        m_instances = new InstanceBuffer(gl);
        m_frame = new FrameBlock(gl);
        m_shadows = new ShadowMap(gl);
        m_facing = new FacingShapes(gl);
        gl.FrontFace(FrontFaceDirection.CW);
        // Equal depth must pass: things whose depth is drawn ahead of their colours would
        // otherwise fail against themselves.
        gl.DepthFunc(DepthFunction.Lequal);
        gl.BlendFunc(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha);
    }

    /// <summary>Whether the next picture will be sharper, though nothing moves.</summary>
    internal bool IsSharpening => m_store.IsSharpening;
    internal SpareMemory Spare => m_store.Spare;

    /// <param name="isForNews">Leaves the surface alone if it shows just that.</param>
    /// <param name="film">Gets the picture without what hangs before the camera.</param>
    /// <returns>Whether it drew.</returns>
    internal bool Draw(World world, Camera camera, Surface surface, bool isForNews, Surface? film = null)
    {
        var light = world.Service<Lighting>();
        Matrix4x4 toClip = Projection.Of(camera, (float)surface.Width / surface.Height);
        var sun = new SunView(light, camera.Transform.Position);
        m_store.BeginFrame();
        m_blends.Begin(world.Clock.Time);
        Gather(world, camera, new WindowLight(light), surface.Height, toClip, sun, isFilmed: film is not null);
        FrameData frame = FrameData.From(camera, light, toClip, sun);
        // IsNew stands first so that it runs even when the picture is drawn in any case; it also
        // records what the next picture is compared with.
        bool isDrawn = IsNew(camera, (surface, film), frame) || !isForNews;
        if (isDrawn)
            Draw(camera, surface, film, frame, sun);
        // Emptied whether or not it drew, so that the next Gather starts from nothing. This has to
        // wait until IsNew and Draw have read them.
        m_things.Clear();
        m_casters.Clear();
        m_instances.Clear();
        m_facing.Clear();
        m_store.EndFrame();
        return isDrawn;
    }

    public void Dispose()
    {
        m_store.Dispose();
        m_pipelines.Dispose();
        m_instances.Dispose();
        m_frame.Dispose();
        m_shadows.Dispose();
        m_facing.Dispose();
        // The sky is only made once a camera shows it, so there may be none.
        m_sky?.Dispose();
    }

    /// <summary>Whether anything differs from the last picture.</summary>
    private bool IsNew(Camera camera, (Surface, Surface?) surfaces, in FrameData frame)
    {
        bool isElsewhere = surfaces != m_last;
        m_last = surfaces;
        m_content.Add(frame);
        // The counts go in along with the items, so that the lists that follow one another are
        // told apart by length too.
        m_content.Add((camera.Background, camera.ShowsSky ? 1 : 0, m_things.Count, m_casters.All.Length));
        m_content.Add(m_things.Keys);
        foreach (ref readonly DrawItem item in m_things.Unsorted)
            m_content.Add(item);
        foreach (ref readonly Casters.Caster caster in m_casters.All)
            m_content.Add(caster.Item);
        m_content.Add(m_instances.Shapes);
        m_content.Add(m_facing.Vertices);
        // End stands first so that it is called for each picture; behind the other two it would be
        // skipped whenever one of them is true.
        return m_content.End() || isElsewhere || IsSharpening;
    }

    private void Draw(Camera camera, Surface surface, Surface? film, in FrameData frame, in SunView sun)
    {
        // A camera with a target of its own neither uses nor changes the kept shadows.
        bool keepsShadows = camera.Target is null;
        // Sorting and parting come before the upload, because the draws find an item's instance
        // data by its place in its list.
        m_things.Sort();
        m_casters.Part(sun, keepsShadows);
        m_instances.Upload(m_things, m_casters.Moving, m_casters.Resting, m_casters.Kept);
        m_facing.Upload();
        m_instances.Bind();
        // Shadows go first: the scene reads the finished map, and drawing them changes the frame
        // block and the framebuffer, which are both set again below.
        DrawShadows(frame, sun, keepsShadows);
        m_frame.Set(frame);
        surface.Bind();
        // Clearing obeys the write masks, so they are opened first, whatever the last pipeline
        // left.
        m_gl.ColorMask(true, true, true, true);
        m_gl.DepthMask(true);
        Colour background = camera.Background;
        m_gl.ClearColor(background.R, background.G, background.B, 1);
        m_gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        if (camera.ShowsSky)
            (m_sky ??= new Sky(m_gl)).Draw();
        // With a film the list is drawn in two goes. Of 50 things with 40 in the room, 0 to 39 are
        // drawn, the picture is copied into the film, and 40 to 49 follow on the surface alone.
        // Without one, room stays 0 and the second go draws all.
        int room = 0;
        if (film is not null)
        {
            room = m_things.CountUpTo(DrawList.k_lastInRoom);
            Draw(m_things, room, 0);
            surface.FitInto(film);
            // The surface is bound again, as the copying may have left another framebuffer bound.
            surface.Bind();
        }
        Draw(m_things, m_things.Count, 0, room);
    }

    /// <summary>
    /// The frame comes by value because the local function uses it, and C# lets none capture an
    /// "in" parameter.
    /// </summary>
    private void DrawShadows(FrameData frame, in SunView sun, bool isWithKept)
    {
        // Where each list begins in the instance buffer, in the order of the upload. With 100
        // things, 20 moving and 5 resting casters, these are 100, 120 and 125.
        int moving = m_things.Count, resting = moving + m_casters.Moving.Count, kept = resting + m_casters.Resting.Count;
        ReadOnlySpan<(Matrix4x4 ToPart, ShadowMap.Part Part, int LastOrder)> parts =
            [(sun.Near, ShadowMap.s_near, Casters.k_inNear), (sun.Far, ShadowMap.s_far, Casters.k_inBoth)];
        ReadOnlySpan<ShadowTiles.Rectangle> changed = m_casters.Changed.Rectangles;
        // Must come before anything is drawn into the map, as it clears whole buffers.
        if (m_casters.IsForgotten)
            m_shadows.Forget(m_casters.StartsAnew);
        // The kept layer is touched only when it starts anew or something has come to rest. Unless
        // it starts anew, nothing in it is cleared, and the newly resting casters are added to the
        // depth already there.
        if (m_casters.StartsAnew || m_casters.Resting.Count > 0)
        {
            m_shadows.BeginKept(m_casters.StartsAnew ? changed : []);
            foreach ((Matrix4x4 toPart, ShadowMap.Part part, int lastOrder) in parts)
            {
                Turn(toPart, part);
                Draw(m_casters.Resting, m_casters.Resting.CountUpTo(lastOrder), resting);
                Draw(m_casters.Kept, m_casters.Kept.CountUpTo(lastOrder), kept);
            }
        }
        // The kept layer has to be finished by now, for Begin copies it into the changed
        // rectangles before the moving casters are drawn over it. Without kept shadows it clears
        // them instead. If nothing changed, the map stays as it was.
        if (changed.Length > 0)
        {
            m_shadows.Begin(changed, isWithKept);
            foreach ((Matrix4x4 toPart, ShadowMap.Part part, int lastOrder) in parts)
            {
                Turn(toPart, part);
                Draw(m_casters.Moving, m_casters.Moving.CountUpTo(lastOrder), moving);
            }
        }
        // Needed even if nothing was drawn: it binds the map for the scene and ends the depth
        // clamp and offset that Begin and BeginKept turn on.
        m_shadows.End(changed);

        void Turn(in Matrix4x4 toPart, ShadowMap.Part part)
        {
            // Only the matrix differs from the scene's frame. The block keeps it until the caller
            // sets the scene's frame again.
            m_frame.Set(frame with { ToShadow = toPart });
            m_shadows.Turn(part);
        }
    }

    private void Gather(World world, Camera camera, in WindowLight windowLight, int height, in Matrix4x4 toClip, in SunView sun, bool isFilmed)
    {
        m_renderers.Clear();
        world.FindAll(m_renderers);
        m_openings.Clear();
        world.FindAll(m_openings);
        m_openings.RemoveAll(static opening => !opening.IsMoving);
        var seen = new Frustum(toClip);
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward;
        FindHidden(world, eye);
        // Height of a pixel at distance 1. With a HalfHeight of 0.5 and 1000 rows it is 0.001, so
        // at distance 5 a pixel covers 0.005.
        float pixel = 2 * camera.HalfHeight / height;
        m_shadowPixel = ShadowMap.PixelOf(world.Service<Lighting>());
        SceneObject? foreground = camera.Foreground.OrNull();
        foreach (Renderer renderer in m_renderers)
        {
            if (!renderer.IsEnabled || renderer.Materials.Length == 0 || !camera.Shows(renderer.SceneObject))
                continue;
            Bounds box = renderer.WorldBounds;
            // Half of the box's length along the view. Extents (1, 2, 3) seen along z reach 3, so
            // with its middle at depth 10 the box begins at 7.
            float depth = Vector3.Dot(box.Center - eye, forward), reach = Vector3.Dot(box.Extents, Vector3.Abs(forward));
            bool isForemost = foreground is not null && renderer.SceneObject.IsBelow(foreground), isInSun = sun.Sees(box);
            // The nearest point is held at the near plane or beyond: a box around the eye, say of
            // depth 2 and reach 3, would give -1 and a pixel below zero. Foremost things skip the
            // test for hidden spaces. The sunlight bits join the windows whose light reaches the
            // box with whether shadows can fall on it.
            var sight = new Sight(depth, reach,
                pixel * MathF.Max(depth - reach, camera.Near),
                Foremost: isForemost ? Pipeline.k_foremost : 0,
                IsBeforeCamera: isFilmed && renderer.SceneObject.IsBelow(camera.SceneObject),
                IsSeen: seen.Sees(box) && (isForemost || !IsHidden(box)),
                Casts: renderer.CastsShadows && isInSun,
                Sunlight: windowLight.Reaching(box) | (renderer.ReceivesShadows && isInSun ? Pipeline.k_shadowed | (box.Extents.Y < k_flat ? Pipeline.k_level : 0) : 0));
            // What is out of sight stays if it casts, since its shadow may fall where the camera
            // looks.
            if (!sight.IsSeen && !sight.Casts)
                continue;
            switch (renderer)
            {
                case MeshRenderer { Mesh: { IsDestroyed: false } mesh }:
                    AddParts((SurfaceRenderer)renderer, mesh, DrawnPlaceOf(renderer), sight);
                    break;
                // Too few bones for the bind poses and it is left out, as AddShape pairs the two.
                // The place is the identity because the bones themselves carry the vertices into
                // the world.
                case SkinnedMeshRenderer { Mesh: { IsDestroyed: false, IsSkinned: true } mesh } skinned when skinned.Bones.Length >= mesh.BindPoses.Length:
                    AddParts(skinned, mesh, Matrix4x4.Identity, sight);
                    break;
                // Lines and sprites are built to face this camera and go only into m_things, so
                // they throw no shadow and matter only when seen.
                case LineRenderer line when sight.IsSeen:
                    AddFacing(line, m_facing.Add(line, eye, pixel), sight.Depth);
                    break;
                case SpriteRenderer sprites when sight.IsSeen:
                    AddFacing(sprites, m_facing.Add(sprites, camera.Transform), sight.Depth);
                    break;
            }
        }
    }

    private void FindHidden(World world, Vector3 eye)
    {
        m_occluders.Clear();
        m_hidden.Clear();
        world.FindAll(m_occluders);
        foreach (Occluder occluder in m_occluders)
            m_hidden.Add(new HiddenSpace(occluder, eye));
    }

    private bool IsHidden(Bounds box)
    {
        // The whole box must lie hidden in a single space; two that each hide half of it don't
        // count together.
        foreach (HiddenSpace hidden in m_hidden)
            if (hidden.Hides(box))
                return true;
        return false;
    }

    private Matrix4x4 DrawnPlaceOf(Renderer renderer)
    {
        Matrix4x4 place = renderer.Transform.ToWorld;
        // Vectors are rows here, so multiplying on the right moves the thing after it has its
        // place in the world. Openings within openings add up.
        foreach (OpeningMotion opening in m_openings)
            if (renderer.SceneObject == opening.SceneObject || renderer.SceneObject.IsBelow(opening.SceneObject))
                place *= opening.Drawn;
        return place;
    }

    private void AddParts(SurfaceRenderer renderer, Mesh mesh, in Matrix4x4 toWorld, in Sight sight)
    {
        GpuMesh copy = m_store.Of(mesh);
        // A mesh whose copy is not whole yet is left out of this picture, its shadow included.
        if (!copy.IsWhole)
            return;
        // Much of it could be simpler without anybody seeing it.
        float unseen = k_unseen / (mesh.Coarser.Length > 0 ? GrowthOf(toWorld) : 1);
        // The allowed error is turned into the mesh's own units: with a pixel of 0.005 and a
        // growth of 2 it is 0.4 / 2 * 0.005 = 0.001. The shadow's level hangs on the map's pixel,
        // not on the distance to the camera, so it doesn't change as the camera moves.
        int seenFrom = copy.FirstPartWithin(unseen * sight.Pixel), shadeFrom = copy.FirstPartWithin(unseen * m_shadowPixel);
        // Read before AddShape, which adds the morphs and bones and so moves it on.
        int shapeData = m_instances.NextShape;
        int shape = AddShape(renderer, mesh, toWorld);
        Material[] materials = renderer.Materials;
        // Neighbouring parts of one material become one item, and parts beyond the last material
        // use the last. Four parts with materials A and B give part 0 with A and parts 1 to 3 with
        // B.
        for (int part = 0, end; part < copy.PartCount; part = end)
        {
            Material material = materials[Math.Min(part, materials.Length - 1)];
            for (end = part + 1; end < copy.PartCount && materials[Math.Min(end, materials.Length - 1)] == material; end++) { }
            if (IsInvisible(material) || !copy.HasParts(part, end - part))
                continue;
            // Part counts from the first part of the chosen level. The blend is asked for only
            // with part 0, so once per renderer at most.
            var item = new DrawItem
            {
                Mesh = copy,
                Part = seenFrom + part,
                PartCount = end - part,
                Material = material,
                PipelineKey = Pipeline.KeyOf(material, shape, sight.Sunlight) | sight.Foremost,
                Blend = sight.IsSeen && part == 0 && material.Shading == Shading.Interface ? m_blends.Of(renderer, material) : null,
                ShapeData = shapeData,
                ToWorld = toWorld,
                Reach = sight.Reach,
                IsBeforeCamera = sight.IsBeforeCamera,
            };
            if (sight.IsSeen)
                m_things.Add(item, sight.Depth);
            // A second item that writes depth only, ahead of the blended things, so that the
            // colours pass just at the nearest surface.
            if (sight.IsSeen && material.Shading == Shading.Hologram)
                m_things.Add(item with { PipelineKey = Pipeline.DepthKeyOf(material, shape) | sight.Foremost }, sight.Depth, k_depthBeforeBlending);
            // The same, but one step before the material's own order, so what is sorted before
            // that does not meet this depth.
            if (sight.IsSeen && material.ShowsNearestOnly)
                m_things.Add(item with { PipelineKey = Pipeline.DepthKeyOf(material, shape) | sight.Foremost }, sight.Depth, DrawList.OrderOf(material) - 1);
            if (!sight.Casts || !Pipeline.CastsShadow(material))
                continue;
            // From here on the item describes the shadow, so this must follow the adding of the
            // seen ones.
            item.IsBeforeCamera = false;
            item.PipelineKey = Pipeline.ShadowKeyOf(material, shape);
            item.Part = shadeFrom + part;
            m_casters.Add(renderer, item, sight.Depth, renderer.WorldBounds);
        }
    }

    /// <summary>
    /// Length of the longest axis: a scale of (1, 2, 0.5) gives 2. Going by the largest keeps the
    /// error within bounds along the others.
    /// </summary>
    private static float GrowthOf(in Matrix4x4 m) =>
        MathF.Sqrt(MathF.Max(m.X.AsVector3().LengthSquared(), MathF.Max(m.Y.AsVector3().LengthSquared(), m.Z.AsVector3().LengthSquared())));

    /// <summary>Keeps what the shaders need of a thing's own shape, and answers with bits of <see cref="Pipeline.k_shape"/>.</summary>
    private int AddShape(SurfaceRenderer renderer, Mesh mesh, in Matrix4x4 toWorld)
    {
        int shape = 0;
        // With all weights at zero the shape is the plain mesh, so it gets the cheaper pipeline
        // without morphs.
        if (mesh.MorphTargets.Length > 0 && renderer.MorphWeights.AsSpan().ContainsAnyExcept(0))
        {
            m_instances.AddMorphs(mesh, renderer.MorphWeights);
            shape |= Pipeline.k_morphed;
        }
        Matrix4x4 place = toWorld;
        if (renderer is SkinnedMeshRenderer skinned)
        {
            m_instances.AddBones(skinned.Bones, mesh.BindPoses);
            shape |= Pipeline.k_skinned;
            // A skinned mesh comes with the identity as its place, which would hide a mirroring,
            // so the first bone stands for the whole.
            place = mesh.BindPoses[0] * skinned.Bones[0].Transform.ToWorld;
        }
        // A negative determinant, as from a scale of (-1, 1, 1), turns the winding of triangles
        // around, which the pipeline has to know.
        return place.GetDeterminant() < 0 ? shape | Pipeline.k_mirrored : shape;
    }

    /// <summary>Whether a material shows nothing. Interface parts may still fade, and boundaries show where things come near.</summary>
    private static bool IsInvisible(Material material) =>
        material.IsTransparent && material.Shading is not (Shading.Interface or Shading.Boundary) && material.Colour.A <= 0 && material.Accent.A <= 0;

    /// <param name="vertices">Where its triangles lie among those that face the camera.</param>
    private void AddFacing(Renderer renderer, (int First, int Count) vertices, float depth)
    {
        if (vertices.Count == 0)
            return;
        // Only the first material counts. Gather has already passed over renderers without any.
        Material material = renderer.Materials[0];
        m_things.Add(new DrawItem
        {
            FirstVertex = vertices.First,
            VertexCount = vertices.Count,
            Material = material,
            PipelineKey = Pipeline.KeyOf(material, shape: 0, sunlight: 0) | Pipeline.k_doubleSided,
            ToWorld = Matrix4x4.Identity,
        }, depth);
    }

    /// <param name="firstInstance">Where the list's data begin in the instance buffer.</param>
    /// <param name="start">The first one that is drawn.</param>
    private void Draw(DrawList list, int count, int firstInstance, int start = 0)
    {
        // What is bound is remembered only within this call, as other code binds things in
        // between. No item has the key -1, so the first one applies its pipeline.
        int pipelineKey = -1;
        Texture? texture = null;
        SurfaceDetail? detail = null;
        Pipeline pipeline = null!;
        int draws = 0;
        for (int first = start, end; first < count; first = end)
        {
            ref readonly DrawItem item = ref list[first];
            // A run of alike neighbours is drawn at once: if 4, 5 and 6 are alike, three instances
            // are drawn from 4 on, and the loop goes on at 7.
            for (end = first + 1; end < count && item.IsLike(list[end]); end++) { }
            if (item.PipelineKey != pipelineKey)
            {
                pipelineKey = item.PipelineKey;
                pipeline = m_pipelines.Of(pipelineKey);
                pipeline.Apply(m_gl);
                // The detail's values are uniforms and belong to one program, so another pipeline
                // needs them set again. The texture is bound to a unit and stays.
                detail = null;
            }
            if (item.Material.Texture is { IsDestroyed: false } wanted && wanted != texture)
                Bind(texture = wanted, ShaderProgram.k_textureUnit);
            if ((pipelineKey & Pipeline.k_detailed) != 0 && item.Material.Detail != detail)
                Bind(detail = item.Material.Detail!, pipeline.Program);
            // Sets a uniform of the program in use, so it must follow Apply.
            pipeline.Program.SetFirstInstance(firstInstance + first);
            if (++draws % k_drawsAtOnce == 0)
                m_gl.Flush();
            // Without a mesh only the first item's own triangles are drawn, so IsLike has to keep
            // such items apart.
            if (item.Mesh is null)
            {
                m_facing.Draw(item.FirstVertex, item.VertexCount);
                continue;
            }
            item.Mesh.Bind();
            item.Mesh.Draw(item.Part, item.PartCount, end - first);
        }
    }

    private void Bind(Texture texture, int unit)
    {
        GpuTexture copy = m_store.Of(texture);
        Bind(copy.Handle, unit);
        // Zero means that there is no second texture; the unit then keeps what it had.
        if (copy.Colours != 0)
            Bind(copy.Colours, ShaderProgram.k_filmUnit);
    }

    private void Bind(uint handle, int unit)
    {
        m_gl.ActiveTexture(TextureUnit.Texture0 + unit);
        m_gl.BindTexture(TextureTarget.Texture2D, handle);
    }

    private void Bind(SurfaceDetail detail, ShaderProgram program)
    {
        // Two vectors for each of four maps, then the glow. The indices below must keep the order
        // of ShaderProgram's s_maps, as they choose the texture unit as well.
        Span<Vector4> values = stackalloc Vector4[9];
        values[8] = new Vector4(detail.Glow, 0);
        Bind(detail.Normals, 0, values);
        Bind(detail.Occlusion, 1, values);
        Bind(detail.Metal, 2, values);
        Bind(detail.GlowMap, 3, values);
        program.SetDetail(values);
    }

    private void Bind(SurfaceMap? map, int index, Span<Vector4> values)
    {
        const int none = -1;
        // W says which points the map uses: -1 for no map, 0 for the first, 1 for the second. It
        // is set before the early return so that a missing or destroyed map reads as none.
        values[index * 2 + 1].W = none;
        if (map is not { Texture.IsDestroyed: false })
            return;
        Bind(map.Texture, ShaderProgram.k_firstMapUnit + index);
        Matrix3x2 m = map.Placement;
        // The matrix goes over by columns, so that the shader needs one dot product for each
        // coordinate, then adds the shift from the next vector. Doubled and shifted by 0.5 along
        // x, this is (2, 0, 0, 2), and x = 0.25 lands at 1.
        values[index * 2] = new Vector4(m.M11, m.M21, m.M12, m.M22);
        values[index * 2 + 1] = new Vector4(m.M31, m.M32, map.Strength, map.IsOnSecondPoints ? 1 : 0);
    }

    /// <summary>How a thing lies to the camera and the sun. Reach: from its middle to its farthest point, along the view.</summary>
    /// <param name="Pixel">What one measures at its nearest point.</param>
    /// <param name="Foremost">A bit for the pipeline.</param>
    private readonly record struct Sight(float Depth, float Reach, float Pixel, int Foremost, bool IsBeforeCamera, bool IsSeen, bool Casts, int Sunlight);
}
