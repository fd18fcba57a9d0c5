/*
 * Compiles and links one variant of the shaders and ties its samplers and frame block to fixed
 * slots. The constructor does all of that once; afterwards Use makes the program current, and only
 * then may SetFirstInstance and SetDetail be called, since they write to whichever program is in
 * use. SceneRenderer and ShadowMap bind their textures to the same unit constants.
 */
using System.Reflection;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>One vertex and one fragment shader from the embedded sources, with names defined for their variants.</summary>
internal sealed class ShaderProgram : IDisposable
{
    internal const uint k_frameBlock = 0;

    /// <summary>Texture units: samplers of different kinds must never share one.</summary>
    internal const int k_instanceUnit = 0, k_textureUnit = 1, k_shadowUnit = 2, k_morphUnit = 3, k_uploadUnit = 4, k_firstMapUnit = 5, k_filmUnit = 9;

    internal const int k_topsUnit = 10, k_levelsUnit = 11;

    /// <summary>
    /// The sampler at index i reads unit k_firstMapUnit + i, which makes 5 to 8. A fifth would run
    /// into k_filmUnit.
    /// </summary>
    private static readonly string[] s_maps = ["u_normalMap", "u_occlusionMap", "u_metalMap", "u_glowMap"];

    private readonly GL m_gl;
    private readonly uint m_program;
    private readonly int m_first;
    private readonly int m_detail;

    internal ShaderProgram(GL gl, string vertex, string fragment, params ReadOnlySpan<string> defines)
    {
        m_gl = gl;
        // GLSL wants the version before all else, and the defines must stand before the shared
        // sources that may ask for them. Both stages get the same start.
        string start = "#version 410 core\n";
        foreach (string name in defines)
            start += $"#define {name}\n";
        start += Source("frame.glsl") + Source("room.glsl") + Source("sun.glsl");
        uint vertexShader = Compile(ShaderType.VertexShader, start, vertex);
        uint fragmentShader = Compile(ShaderType.FragmentShader, start, fragment);
        m_program = gl.CreateProgram();
        gl.AttachShader(m_program, vertexShader);
        gl.AttachShader(m_program, fragmentShader);
        gl.LinkProgram(m_program);
        // They are still attached, so GL only marks them and frees them along with the program.
        gl.DeleteShader(vertexShader);
        gl.DeleteShader(fragmentShader);
        if (gl.GetProgram(m_program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{vertex} and {fragment} don't link: {gl.GetProgramInfoLog(m_program)}");

        uint block = gl.GetUniformBlockIndex(m_program, "Frame");
        // The largest uint is GL's answer for a block that the program doesn't have or use.
        if (block != uint.MaxValue)
            gl.UniformBlockBinding(m_program, block, k_frameBlock);
        m_first = gl.GetUniformLocation(m_program, "u_first");
        m_detail = gl.GetUniformLocation(m_program, "u_detail");
        // Uniform1 writes to the current program, so this must come first; the program stays
        // current afterwards. A sampler that this variant lacks has location -1, which GL silently
        // ignores.
        gl.UseProgram(m_program);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_instances"), k_instanceUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_texture"), k_textureUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_shadow"), k_shadowUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_tops"), k_topsUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_levels"), k_levelsUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_morphs"), k_morphUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_filmColours"), k_filmUnit);
        for (int i = 0; i < s_maps.Length; i++)
            gl.Uniform1(gl.GetUniformLocation(m_program, s_maps[i]), k_firstMapUnit + i);
    }

    internal void Use() => m_gl.UseProgram(m_program);

    /// <summary>Where the next draw finds its first instance.</summary>
    internal void SetFirstInstance(int first) => m_gl.Uniform1(m_first, first);

    /// <summary>
    /// The count is in vectors, though the data go over as floats: nine vectors are 36 floats.
    /// </summary>
    internal void SetDetail(ReadOnlySpan<Vector4> detail) =>
        m_gl.Uniform4(m_detail, (uint)detail.Length, System.Runtime.InteropServices.MemoryMarshal.Cast<Vector4, float>(detail));

    public void Dispose() => m_gl.DeleteProgram(m_program);

    private uint Compile(ShaderType type, string start, string file)
    {
        uint shader = m_gl.CreateShader(type);
        m_gl.ShaderSource(shader, start + Source(file));
        m_gl.CompileShader(shader);
        // Failure throws with the driver's log, so a broken shader shows up when its variant is
        // first built.
        return m_gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0
            ? shader
            : throw new InvalidOperationException($"{file} does not compile: {m_gl.GetShaderInfoLog(shader)}");
    }

    private static string Source(string file)
    {
        using Stream stream = Assembly.GetExecutingAssembly().GetManifestResourceStream($"Shaders/{file}")
            ?? throw new InvalidOperationException($"There is no shader {file}");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
