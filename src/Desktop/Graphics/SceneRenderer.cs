using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// Draws a world as one of its cameras sees it. It reads the world's renderers; nothing in a world knows of it.
/// Belongs to the thread that owns the window.
/// </summary>
internal sealed class SceneRenderer : IDisposable
{
    private readonly GL m_gl;
    private readonly GpuStore m_store;
    private readonly PipelineStore m_pipelines;
    private readonly InstanceBuffer m_instances;
    private readonly FrameBlock m_frame;
    private readonly DrawList m_things = new();
    private readonly DrawList m_casters = new();
    private readonly List<Renderer> m_renderers = [];

    internal SceneRenderer(GL gl)
    {
        m_gl = gl;
        m_store = new GpuStore(gl);
        m_pipelines = new PipelineStore(gl);
        m_instances = new InstanceBuffer(gl);
        m_frame = new FrameBlock(gl);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.BlendFunc(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha);
    }

    internal void Draw(World world, Camera camera, Surface surface)
    {
        var light = world.Service<Lighting>();
        Matrix4x4 toClip = Projection.Of(camera, (float)surface.Width / surface.Height);
        Matrix4x4 toShadow = Projection.FromSun(light.ToSun, light.ShadowCenter, light.ShadowRadius);
        Gather(world, camera, toClip, toShadow);
        m_things.Sort();
        m_casters.Sort();
        m_instances.Upload(m_things, m_casters);
        m_frame.Set(FrameData.From(camera, light, toClip, toShadow, world.Clock.Time));

        surface.Bind();
        m_gl.ColorMask(true, true, true, true);
        m_gl.DepthMask(true);
        Colour background = camera.Background;
        m_gl.ClearColor(background.R, background.G, background.B, 1);
        m_gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        m_instances.Bind();
        DrawThings();
        m_things.Clear();
        m_casters.Clear();
        m_store.EndFrame();
    }

    public void Dispose()
    {
        m_store.Dispose();
        m_pipelines.Dispose();
        m_instances.Dispose();
        m_frame.Dispose();
    }

    private void Gather(World world, Camera camera, in Matrix4x4 toClip, in Matrix4x4 toShadow)
    {
        m_renderers.Clear();
        world.FindAll(m_renderers);
        var seen = new Frustum(toClip);
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward;
        foreach (Renderer renderer in m_renderers)
        {
            if (!renderer.IsEnabled || (camera.CullingMask & 1 << renderer.SceneObject.Layer) == 0 || renderer.Materials.Length == 0)
                continue;
            Bounds box = renderer.WorldBounds;
            if (!seen.Sees(box))
                continue;
            float depth = Vector3.Dot(box.Center - eye, forward);
            switch (renderer)
            {
                case MeshRenderer { Mesh: { IsDestroyed: false } mesh }:
                    AddParts(renderer, mesh, renderer.Transform.ToWorld, 0, depth);
                    break;
                case SkinnedMeshRenderer { Mesh: { IsDestroyed: false, IsSkinned: true } mesh } skinned when skinned.Bones.Length >= mesh.BindPoses.Length:
                    AddParts(renderer, mesh, Matrix4x4.Identity, m_instances.AddBones(skinned.Bones, mesh.BindPoses), depth);
                    break;
            }
        }
    }

    private void AddParts(Renderer renderer, Mesh mesh, in Matrix4x4 toWorld, int firstBone, float depth)
    {
        GpuMesh copy = m_store.Of(mesh);
        for (int part = 0; part < copy.PartCount; part++)
        {
            if (!copy.HasPart(part))
                continue;
            Material material = renderer.Materials[Math.Min(part, renderer.Materials.Length - 1)];
            m_things.Add(new DrawItem
            {
                Mesh = copy,
                Part = part,
                Material = material,
                PipelineKey = Pipeline.KeyOf(material, mesh.IsSkinned, renderer.ReceivesShadows),
                FirstBone = firstBone,
                ToWorld = toWorld,
            }, depth);
        }
    }

    private void DrawThings()
    {
        int pipelineKey = -1;
        Texture? texture = null;
        Pipeline pipeline = null!;
        for (int first = 0, end; first < m_things.Count; first = end)
        {
            ref readonly DrawItem item = ref m_things[first];
            for (end = first + 1; end < m_things.Count && item.IsLike(m_things[end]); end++) { }
            if (item.PipelineKey != pipelineKey)
            {
                pipelineKey = item.PipelineKey;
                pipeline = m_pipelines.Of(pipelineKey);
                pipeline.Apply(m_gl);
            }
            if (item.Material.Texture is { IsDestroyed: false } wanted && wanted != texture)
                Bind(texture = wanted);
            pipeline.Program.SetFirstInstance(first);
            item.Mesh!.Bind();
            item.Mesh.Draw(item.Part, end - first);
        }
    }

    private void Bind(Texture texture)
    {
        uint handle = m_store.Of(texture);
        m_gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.k_textureUnit);
        m_gl.BindTexture(TextureTarget.Texture2D, handle);
    }
}
