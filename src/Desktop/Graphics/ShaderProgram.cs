using System.Reflection;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>One vertex and one fragment shader from the embedded sources, with names defined for their variants.</summary>
internal sealed class ShaderProgram : IDisposable
{
    internal const uint k_frameBlock = 0;

    /// <summary>Texture units: samplers of different kinds must never share one.</summary>
    internal const int k_instanceUnit = 0, k_textureUnit = 1, k_shadowUnit = 2;

    private readonly GL m_gl;
    private readonly uint m_program;
    private readonly int m_first;

    internal ShaderProgram(GL gl, string vertex, string fragment, params ReadOnlySpan<string> defines)
    {
        m_gl = gl;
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
        gl.DeleteShader(vertexShader);
        gl.DeleteShader(fragmentShader);
        if (gl.GetProgram(m_program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{vertex} and {fragment} don't link: {gl.GetProgramInfoLog(m_program)}");

        uint block = gl.GetUniformBlockIndex(m_program, "Frame");
        if (block != uint.MaxValue)
            gl.UniformBlockBinding(m_program, block, k_frameBlock);
        m_first = gl.GetUniformLocation(m_program, "u_first");
        gl.UseProgram(m_program);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_instances"), k_instanceUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_texture"), k_textureUnit);
        gl.Uniform1(gl.GetUniformLocation(m_program, "u_shadow"), k_shadowUnit);
    }

    internal void Use() => m_gl.UseProgram(m_program);

    /// <summary>Where the next draw finds its first instance.</summary>
    internal void SetFirstInstance(int first) => m_gl.Uniform1(m_first, first);

    public void Dispose() => m_gl.DeleteProgram(m_program);

    private uint Compile(ShaderType type, string start, string file)
    {
        uint shader = m_gl.CreateShader(type);
        m_gl.ShaderSource(shader, start + Source(file));
        m_gl.CompileShader(shader);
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
