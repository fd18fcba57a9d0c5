namespace Platform.Graphics;

/// <summary>
/// Models by name, built when first asked for and then shared. In the text each name stands alone with a colon; its
/// shapes follow, one a line. <c>name = other colour another, colour another</c> is the other one, painted anew.
/// </summary>
public class ShapeLibrary
{
    private readonly ShapeReader m_reader;
    private readonly Dictionary<string, string> m_lines = [];
    private readonly Dictionary<string, (Mesh Mesh, Material[] Materials)> m_models = [];

    public ShapeLibrary(IReadOnlyDictionary<string, ShapeColour> palette, Stream text)
    {
        m_reader = new ShapeReader(palette);
        using var reader = new StreamReader(text);
        string name = "";
        while (reader.ReadLine() is { } line)
        {
            if (line.EndsWith(':'))
                m_lines[name = line[..^1]] = "";
            else if (line.Split(" = ") is [var copy, var original])
                m_lines[copy] = Repaint(original);
            else
                m_lines[name] += line + '\n';
        }
    }

    private string Repaint(string original)
    {
        string name = original[..original.IndexOf(' ')], lines = m_lines[name];
        foreach (string change in original[(name.Length + 1)..].Split(", "))
        {
            string[] colours = change.Split(' ');
            lines = lines.Replace($" {colours[0]} ", $" {colours[1]} ", StringComparison.Ordinal);
        }
        return lines;
    }

    public IReadOnlyList<SolidBox> BoxesOf(string name) => m_reader.ReadBoxes(m_lines[name]);

    public (Mesh Mesh, Material[] Materials) Get(string name)
    {
        if (!m_models.TryGetValue(name, out (Mesh, Material[]) model))
            m_models[name] = model = m_reader.Read(name, m_lines[name]);
        return model;
    }

    /// <summary>Builds a model from lines that no name stands for.</summary>
    public (Mesh Mesh, Material[] Materials) Make(string lines)
    {
        m_lines.TryAdd(lines, lines);
        return Get(lines);
    }
}
