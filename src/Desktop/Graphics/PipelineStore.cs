using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>Builds each variant of the shaders when it is first needed.</summary>
internal sealed class PipelineStore(GL gl) : IDisposable
{
    private readonly Pipeline?[] m_pipelines = new Pipeline?[Pipeline.k_count];
    private readonly Dictionary<string, ShaderProgram> m_programs = [];

    internal Pipeline Of(int key) => m_pipelines[key] ??= new Pipeline(ProgramFor(key), key);

    public void Dispose()
    {
        foreach (ShaderProgram program in m_programs.Values)
            program.Dispose();
    }

    private ShaderProgram ProgramFor(int key)
    {
        var defines = new List<string>();
        string fragment = FragmentOf((Shading)(key & 15), defines);
        if ((key & Pipeline.k_textured) != 0)
            defines.Add("TEXTURED");
        if ((key & Pipeline.k_skinned) != 0)
            defines.Add("SKINNED");
        if ((key & Pipeline.k_shiny) != 0)
            defines.Add("SHINY");
        if ((key & Pipeline.k_sunlit) != 0)
            defines.Add("SUNLIT");
        if ((key & Pipeline.k_fromSun) != 0)
            defines.Add("FROM_SUN");
        string name = $"{fragment} {string.Join(' ', defines)}";
        if (!m_programs.TryGetValue(name, out ShaderProgram? program))
            m_programs[name] = program = new ShaderProgram(gl, "mesh.vert", fragment, defines.ToArray());
        return program;
    }

    private static string FragmentOf(Shading shading, List<string> defines)
    {
        switch (shading)
        {
            case Shading.Lit:
                defines.Add("LINEAR");
                return "lit.frag";
            case Shading.Interface:
                defines.Add("OWN_NORMALS");
                return "interface.frag";
            case Shading.Rim:
                return "rim.frag";
            case Shading.Grid:
                return "grid.frag";
            case Shading.Boundary:
                return "boundary.frag";
            case Shading.MatCap:
                defines.Add("LINEAR");
                return "matcap.frag";
            case Shading.Hologram:
                return "hologram.frag";
            case Shading.DepthOnly:
                return "depth.frag";
            default:
                return "unlit.frag";
        }
    }
}
