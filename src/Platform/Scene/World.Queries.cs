namespace Platform.Scene;

public sealed partial class World
{
    private readonly Dictionary<Type, MatchingTypes> m_matches = [];
    private readonly Dictionary<Type, object> m_services = [];
    private readonly List<TypeList> m_lists = [];
    private TypeList?[] m_listOf = new TypeList?[64];

    /// <summary>The first active component of a type, which may be a base class or an interface.</summary>
    public T? Find<T>(bool inactiveToo = false) where T : class
    {
        Component? first = null;
        foreach (TypeList list in Matching<T>())
            foreach (Component? component in list.Items)
                if (component is { m_isDestroyed: false } && (inactiveToo || component.SceneObject.IsActiveInHierarchy))
                {
                    if (first is null || component.Serial < first.Serial)
                        first = component;
                    break;
                }
        return first as T;
    }

    /// <summary>Adds all components of a type, in order of creation within each concrete type.</summary>
    public void FindAll<T>(List<T> into, bool inactiveToo = false) where T : class
    {
        foreach (TypeList list in Matching<T>())
            foreach (Component? component in list.Items)
                if (component is { m_isDestroyed: false } && (inactiveToo || component.SceneObject.IsActiveInHierarchy))
                    into.Add((T)(object)component);
    }

    public List<T> FindAll<T>(bool inactiveToo = false) where T : class
    {
        var found = new List<T>();
        FindAll(found, inactiveToo);
        return found;
    }

    /// <summary>The object at a path such as "/Stage/Floor".</summary>
    public SceneObject? FindObject(string path)
    {
        IReadOnlyList<SceneObject> siblings = m_roots;
        SceneObject? found = null;
        foreach (string name in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            found = siblings.FirstOrDefault(o => o.Name == name);
            if (found is null)
                return null;
            siblings = found.Children;
        }
        return found;
    }

    /// <summary>Calls the handlers of that name on every active object, once per component.</summary>
    public void NotifyAll(string name, object? argument = null)
    {
        foreach (SceneObject root in m_roots.ToArray())
            root.NotifyBelow(name, argument);
    }

    /// <summary>This world's one object of a plain class, made when first asked for.</summary>
    public T Service<T>() where T : class, new() =>
        m_services.TryGetValue(typeof(T), out object? service) ? (T)service : SetService(new T());

    public T? ServiceOrNull<T>() where T : class => m_services.GetValueOrDefault(typeof(T)) as T;

    public T SetService<T>(T service) where T : class
    {
        m_services[typeof(T)] = service;
        return service;
    }

    internal void Index(Component component)
    {
        int id = component.Type.Id;
        if (id >= m_listOf.Length)
            Array.Resize(ref m_listOf, Math.Max(id + 1, m_listOf.Length * 2));
        if (m_listOf[id] is not { } list)
            m_lists.Add(list = m_listOf[id] = new TypeList(component.Type));
        list.Add(component);
    }

    internal void Forget(Component component) => m_listOf[component.Type.Id]?.Remove(component);

    private List<TypeList> Matching<T>()
    {
        if (!m_matches.TryGetValue(typeof(T), out MatchingTypes? known))
            known = m_matches[typeof(T)] = new MatchingTypes();
        for (; known.Seen < m_lists.Count; known.Seen++)
            if (typeof(T).IsAssignableFrom(m_lists[known.Seen].Type.Clr))
                known.Lists.Add(m_lists[known.Seen]);
        return known.Lists;
    }

    /// <summary>The lists whose type fits a query, and how many of all lists were looked at so far.</summary>
    private sealed class MatchingTypes
    {
        internal readonly List<TypeList> Lists = [];
        internal int Seen;
    }
}
