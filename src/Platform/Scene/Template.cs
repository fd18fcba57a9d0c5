using System.Reflection;

namespace Platform.Scene;

/// <summary>A recipe for an object: its tree, components, fields and listeners. See <see cref="World.Instantiate"/>.</summary>
public sealed class Template(string name, Action<BuildScope> recipe)
{
    /// <summary>Name of the objects made from it.</summary>
    public string Name { get; } = name;

    /// <summary>Where the catalogue lists it, or empty.</summary>
    public string Path { get; init; } = "";

    internal Action<BuildScope> Recipe { get; } = recipe;

    public override string ToString() => Path.Length > 0 ? Path : Name;
}

/// <summary>The tree under construction. Components added here run no hook before the whole tree stands.</summary>
public sealed class BuildScope(SceneObject root)
{
    public SceneObject Root { get; } = root;
    public World World => Root.World;

    public T Add<T>(Action<T>? configure = null) where T : Component, new() => Root.Add(configure);

    /// <summary>A template of the catalogue, for a field that refers to one.</summary>
    /// <exception cref="KeyNotFoundException">There is none at this path.</exception>
    public Template Template(string path) =>
        World.Options.Templates.Find(path) ?? throw new KeyNotFoundException($"{Root.Path} needs the template {path}");

    public SceneObject Child(string name, Vector3 position = default, Quaternion rotation = default, SceneObject? parent = null)
    {
        SceneObject child = World.CreateObject(name, parent ?? Root);
        child.Transform.SetLocalPose(position, rotation);
        return child;
    }

    /// <summary>Builds another template into this tree.</summary>
    public SceneObject Child(Template template, Vector3 position = default, Quaternion rotation = default, SceneObject? parent = null)
    {
        SceneObject child = World.Instantiate(template, parent ?? Root);
        child.Transform.SetLocalPose(position, rotation);
        return child;
    }
}

/// <summary>Templates by path, as "Items/Stage".</summary>
public sealed class TemplateCatalogue
{
    private readonly Dictionary<string, Template> m_templates = [];

    public IEnumerable<Template> All => m_templates.Values.OrderBy(template => template.Path, StringComparer.Ordinal);

    public Template? Find(string path) => m_templates.GetValueOrDefault(path);

    public void Add(string path, Action<BuildScope> recipe) =>
        m_templates.Add(path, new Template(path[(path.LastIndexOf('/') + 1)..], recipe) { Path = path });

    /// <summary>Takes in every method of the assembly that is marked <see cref="TemplateAttribute"/>.</summary>
    public TemplateCatalogue AddFrom(Assembly assembly)
    {
        foreach (MethodInfo method in assembly.StaticMethods())
            if (method.IsDefined(typeof(TemplateAttribute), false))
                Add(method.GetCustomAttribute<TemplateAttribute>()!.Path, method.CreateDelegate<Action<BuildScope>>());
        return this;
    }
}
