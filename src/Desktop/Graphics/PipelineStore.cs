/*
 * Turns a pipeline key, an int of packed bits, into a Pipeline, and compiles the shader program
 * behind it on first request. Two caches work in a row: one by the whole key, one by fragment
 * shader and defines, so that keys which differ only in bits without a define share a program.
 * Compiling happens inside Of, so the GL context must be current on the calling thread.
 */
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>Builds each variant of the shaders when it is first needed.</summary>
internal sealed class PipelineStore(GL gl) : IDisposable
{
    private readonly Dictionary<int, Pipeline> m_pipelines = [];
    /// <summary>
    /// Keyed by the name that ProgramFor puts together, not by the pipeline key.
    /// </summary>
    private readonly Dictionary<string, ShaderProgram> m_programs = [];

    /// <summary>
    /// If compiling throws, nothing is stored under the key, and the next call tries again.
    /// </summary>
    internal Pipeline Of(int key) => m_pipelines.TryGetValue(key, out Pipeline? pipeline) ? pipeline : m_pipelines[key] = new Pipeline(ProgramFor(key), key);

    public void Dispose()
    {
        // Programs are let go from here and not through the pipelines, since several pipelines may
        // hold the same one.
        foreach (ShaderProgram program in m_programs.Values)
            program.Dispose();
    }

    private ShaderProgram ProgramFor(int key)
    {
        var defines = new List<string>();
        // The baked bit outranks the shading, which sits in the lowest four bits of the key.
        string fragment = (key & Pipeline.k_baked) != 0 ? "baked.frag" : FragmentOf((Shading)(key & 15));
        if (fragment is "lit.frag" or "baked.frag" or "matcap.frag")
            defines.Add("LINEAR");
        if (fragment == "baked.frag")
            defines.Add("BAKED");
        if (fragment == "interface.frag")
            defines.Add("OWN_NORMALS");
        if (fragment == "grid.frag")
            defines.Add("SUNK");
        if ((key & Pipeline.k_textured) != 0)
            defines.Add("TEXTURED");
        if ((key & Pipeline.k_skinned) != 0)
            defines.Add("SKINNED");
        if ((key & Pipeline.k_morphed) != 0)
            defines.Add("MORPHED");
        if ((key & Pipeline.k_cutOut) != 0)
            defines.Add("CUT_OUT");
        if ((key & Pipeline.k_detailed) != 0)
            defines.Add("DETAILED");
        if ((key & Pipeline.k_shiny) != 0)
            defines.Add("SHINY");
        if ((key & Pipeline.k_metal) != 0)
            defines.Add("METAL");
        if ((key & Pipeline.k_shadowed) != 0)
            defines.Add("SHADOWED");
        if ((key & Pipeline.k_level) != 0)
            defines.Add("LEVEL");
        if ((key & Pipeline.k_behindPanes) != 0)
            defines.Add("PANES");
        if ((key & Pipeline.k_behindLargeWindow) != 0)
            defines.Add("LARGE_WINDOW");
        if ((key & Pipeline.k_sunless) != 0)
            defines.Add("SUNLESS");
        if ((key & Pipeline.k_fromSun) != 0)
            defines.Add("FROM_SUN");
        // The defines are added in a fixed order, so equal sets give equal names: a lit, textured,
        // skinned key gives "lit.frag LINEAR TEXTURED SKINNED".
        string name = $"{fragment} {string.Join(' ', defines)}";
        if (!m_programs.TryGetValue(name, out ShaderProgram? program))
            m_programs[name] = program = new ShaderProgram(gl, "mesh.vert", fragment, defines.ToArray());
        return program;
    }

    private static string FragmentOf(Shading shading) => shading switch
    {
        Shading.Lit => "lit.frag",
        Shading.Interface => "interface.frag",
        Shading.Rim => "rim.frag",
        Shading.Grid => "grid.frag",
        Shading.Boundary => "boundary.frag",
        Shading.MatCap => "matcap.frag",
        Shading.Hologram => "hologram.frag",
        Shading.DepthOnly => "depth.frag",
        Shading.Shade => "shade.frag",
        (Shading)Pipeline.k_film => "film.frag",
        _ => "unlit.frag",
    };
}
