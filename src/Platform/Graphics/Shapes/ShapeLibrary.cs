namespace Platform.Graphics;

/// <summary>
/// Models by name, built when first asked for and then shared. In the text each name stands alone with a colon; its
/// shapes follow, one a line.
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
            else
                m_lines[name] += line + '\n';
        }
    }

    public IReadOnlyList<SolidBox> BoxesOf(string name) => m_reader.ReadBoxes(m_lines[name]);

    public (Mesh Mesh, Material[] Materials) Get(string name)
    {
        if (!m_models.TryGetValue(name, out (Mesh, Material[]) model))
            m_models[name] = model = m_reader.Read(name, m_lines[name]);
        return model;
    }
}
