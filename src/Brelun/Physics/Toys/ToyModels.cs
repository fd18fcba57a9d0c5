namespace Brelun.Physics;

/// <summary>The toys' meshes, built when first asked for and shared by all objects of a world.</summary>
public sealed class ToyModels
{
    private readonly ShapeReader m_reader = new(ToyPalette.Colours);
    private readonly Dictionary<string, (Mesh Mesh, Material[] Materials)> m_models = [];
    private readonly Dictionary<string, string> m_lines = Load();

    public (Mesh Mesh, Material[] Materials) Get(string name)
    {
        if (!m_models.TryGetValue(name, out (Mesh, Material[]) model))
            m_models[name] = model = m_reader.Read(name, m_lines[name]);
        return model;
    }

    /// <summary>Each name stands alone with a colon; its shapes follow, one a line.</summary>
    private static Dictionary<string, string> Load()
    {
        using Stream stream = typeof(ToyModels).Assembly.GetManifestResourceStream("Toys.shapes")!;
        using var reader = new StreamReader(stream);
        var models = new Dictionary<string, string>();
        string name = "";
        while (reader.ReadLine() is { } line)
        {
            if (line.EndsWith(':'))
                models[name = line[..^1]] = "";
            else
                models[name] += line + '\n';
        }
        return models;
    }
}
