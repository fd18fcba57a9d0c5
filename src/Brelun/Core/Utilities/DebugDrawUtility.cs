namespace Brelun.Core;

/// <summary>Shows lines for one frame.</summary>
[FrameOrder(int.MinValue)]
public sealed class DebugDrawUtility : Singleton<DebugDrawUtility>
{
    private readonly Material m_material = new(Shading.Unlit, Colour.White);
    private readonly List<LineRenderer> m_lines = [];
    private int m_pendingLines;

    /// <summary>Draws a line in the world, until the next frame.</summary>
    [Agreed]
    public void DrawLine(Vector3 start, Vector3 end, Colour colour)
    {
        if (m_pendingLines == m_lines.Count)
            m_lines.Add(MakeLine());
        LineRenderer line = m_lines[m_pendingLines++];
        (line.Points[0], line.Points[1]) = (start, end);
        line.StartColour = line.EndColour = colour;
        line.IsEnabled = true;
    }

    /// <summary>Takes the lines of the last frame away, before anybody draws in this one.</summary>
    protected override void OnFrame()
    {
        for (; m_pendingLines > 0; m_pendingLines--)
            m_lines[m_pendingLines - 1].IsEnabled = false;
    }

    private LineRenderer MakeLine() => World.CreateObject("Line", SceneObject).Add<LineRenderer>(line =>
    {
        line.Material = m_material;
        line.Points = new Vector3[2];
        line.IsInWorldSpace = true;
        line.CastsShadows = false;
    });
}
