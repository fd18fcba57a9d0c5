/*
 * Builds camera-facing triangles on the processor and draws them from one vertex buffer. Both
 * forms of Add append to a shared list and answer a range in it; Upload then sends the whole list,
 * and Draw takes such a range. So a picture goes in the order Clear, Add, Upload, Draw, and ranges
 * answered before a Clear no longer hold after it.
 */
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>
/// Lines and sprites as triangles that face the camera, made anew for each picture. Lines are widened in the world, so that
/// those which pass the eye are cut right, and keep a least width on screen.
/// </summary>
internal sealed class FacingShapes : IDisposable
{
    private readonly GL m_gl;
    private readonly uint m_array;
    private readonly uint m_buffer;
    /// <summary>
    /// Only grows. What lies past m_count is left over from earlier pictures.
    /// </summary>
    private GpuVertex[] m_vertices = new GpuVertex[1024];
    private int m_count;

    internal FacingShapes(GL gl)
    {
        m_gl = gl;
        m_array = gl.GenVertexArray();
        m_buffer = gl.GenBuffer();
        // The vertex array remembers which buffer was bound when its layout was described, so both
        // are bound first.
        gl.BindVertexArray(m_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        GpuVertex.Describe(gl);
    }

    /// <summary>
    /// Ask anew after each Add: MakeRoom may have moved the vertices to another array, and an older
    /// span would still show the former one.
    /// </summary>
    internal ReadOnlySpan<GpuVertex> Vertices => m_vertices.AsSpan(0, m_count);

    /// <summary>Answers where the line's triangles lie among this picture's vertices.</summary>
    /// <param name="pixel">Width of a pixel at a distance of one metre.</param>
    internal (int First, int Count) Add(LineRenderer line, Vector3 eye, float pixel)
    {
        ReadOnlySpan<Vector3> points = line.Points.AsSpan(0, Math.Min(line.Count ?? line.Points.Length, line.Points.Length));
        int first = m_count;
        if (points.Length < 2)
            return (first, 0);
        // Room for two triangles between each two neighbours: five points need 4 * 6 = 24
        // vertices.
        MakeRoom((points.Length - 1) * 6);
        Matrix4x4 toWorld = line.IsInWorldSpace ? Matrix4x4.Identity : line.Transform.ToWorld;
        // With before equal to here, the first point takes its direction from the next one alone.
        // Likewise the last point has next equal to here and looks only back; those between take
        // the direction from neighbour to neighbour.
        Vector3 before = Vector3.Transform(points[0], toWorld), here = before;
        (GpuVertex left, GpuVertex right) = (default, default);
        for (int i = 0; i < points.Length; i++)
        {
            Vector3 next = i + 1 < points.Length ? Vector3.Transform(points[i + 1], toWorld) : here;
            // Runs from 0 to 1 along the points, whatever their distances: the second of five has
            // 0.25. At least two points are certain here, so nothing is divided by zero.
            float part = i / (points.Length - 1f);
            Vector3 toEye = eye - here;
            // Square to both the line and the view. Where the line runs straight at the eye there
            // is no such direction, and the zero vector lets both edges meet in one point.
            Vector3 side = Vector3.Cross(next - before, toEye).NormalisedOrZero();
            // A pixel covers more of the world farther away: with 0.001 at one metre, a point 20
            // metres off is at least 0.02 wide.
            float width = MathF.Max(Scalar.Lerp(line.StartWidth, line.EndWidth, part), pixel * toEye.Length());
            Colour light = Colour.Lerp(line.StartColour, line.EndColour, part);
            Colour32 colour = (line.Strengths is { } strengths ? light.WithAlpha(light.A * strengths[i]) : light).ToBytes();
            var newLeft = new GpuVertex(here + side * (width / 2), toEye, new Vector2(part, 0), colour);
            var newRight = new GpuVertex(here - side * (width / 2), toEye, new Vector2(part, 1), colour);
            // The first point has nothing to join to. A gap of 3 leaves out the piece between
            // points 2 and 3, but the edges of point 3 are still kept for the piece after it.
            if (i > 0 && i != line.Gap)
                AddQuad(left, right, newLeft, newRight);
            (left, right, before, here) = (newLeft, newRight, here, next);
        }
        return (first, m_count - first);
    }

    /// <summary>Answers where the triangles of all its squares lie among this picture's vertices.</summary>
    internal (int First, int Count) Add(SpriteRenderer sprites, Transform eye)
    {
        int first = m_count;
        MakeRoom(sprites.Count * 6);
        (Vector3 eyeRight, Vector3 eyeUp, Vector3 toEye) = (eye.Right / 2, eye.Up / 2, -eye.Forward);
        foreach (ref readonly Sprite sprite in sprites.Sprites.AsSpan(0, sprites.Count))
        {
            (Vector3 place, Colour32 colour, Vector3 right, Vector3 up) = (sprite.Place, sprite.Colour, eyeRight * sprite.Size, eyeUp * sprite.Size);
            AddQuad(
                new GpuVertex(place - right - up, toEye, new Vector2(sprite.Left, 0), colour),
                new GpuVertex(place - right + up, toEye, new Vector2(sprite.Left, 1), colour),
                new GpuVertex(place + right - up, toEye, new Vector2(sprite.Right, 0), colour),
                new GpuVertex(place + right + up, toEye, new Vector2(sprite.Right, 1), colour));
        }
        return (first, m_count - first);
    }

    internal void Upload()
    {
        m_gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_buffer);
        // At least one vertex goes over, so the buffer has storage even in a picture without lines
        // and sprites.
        m_gl.BufferData<GpuVertex>(BufferTargetARB.ArrayBuffer, m_vertices.AsSpan(0, Math.Max(m_count, 1)), BufferUsageARB.StreamDraw);
    }

    internal void Clear() => m_count = 0;

    internal void Draw(int first, int count)
    {
        m_gl.BindVertexArray(m_array);
        m_gl.DrawArraysInstanced(PrimitiveType.Triangles, first, (uint)count, 1);
    }

    public void Dispose()
    {
        m_gl.DeleteVertexArray(m_array);
        m_gl.DeleteBuffer(m_buffer);
    }

    private void AddQuad(in GpuVertex a, in GpuVertex b, in GpuVertex c, in GpuVertex d)
    {
        // Needs MakeRoom beforehand: the span throws if six vertices don't fit. The triangles are
        // a b c and c b d, so b and c must be the ends of the shared diagonal.
        Span<GpuVertex> quad = m_vertices.AsSpan(m_count, 6);
        (quad[0], quad[1], quad[2], quad[3], quad[4], quad[5]) = (a, b, c, c, b, d);
        m_count += 6;
    }

    private void MakeRoom(int vertices)
    {
        // At least doubles, so that many small additions seldom copy: with 1020 of 1024 in use,
        // 600 more lead to 2048 and not 1620.
        if (m_count + vertices > m_vertices.Length)
            Array.Resize(ref m_vertices, Math.Max(m_count + vertices, m_vertices.Length * 2));
    }
}
