namespace Platform.Scene;

public sealed partial class World
{
    /// <summary>Ends with this frame: what was destroyed, and what came below or onto something destroyed.</summary>
    internal readonly List<Entity> m_doomed = [];
    private readonly Stack<List<Component>> m_componentLists = new();
    private long m_serial;

    /// <summary>An empty active object.</summary>
    public SceneObject CreateObject(string name, SceneObject? parent = null) => new(this, name, parent);

    /// <summary>
    /// Builds the whole tree, then runs all creation hooks, then all enable hooks, then returns.
    /// <paramref name="prepare"/> sees the finished tree before any hook.
    /// </summary>
    public SceneObject Instantiate(Template template, SceneObject? parent = null, Action<SceneObject>? prepare = null)
    {
        using Visit visit = Enter();
        SceneObject root = CreateObject(template.Name, parent);
        return Build(root, () =>
        {
            template.Recipe(new BuildScope(root));
            prepare?.Invoke(root);
        });
    }

    /// <summary>A copy of a live tree: see <see cref="Component.CloneFrom"/>.</summary>
    public SceneObject Clone(SceneObject source, SceneObject? parent = null, Action<SceneObject>? prepare = null)
    {
        using Visit visit = Enter();
        SceneObject root = CreateObject(source.Name, parent);
        return Build(root, () =>
        {
            new CloneMap().Copy(source, root);
            prepare?.Invoke(root);
        });
    }

    private static SceneObject Build(SceneObject root, Action fill)
    {
        bool isOutermost = root.BeginBuilding();
        try
        {
            fill();
        }
        catch
        {
            root.DestroyNow();
            throw;
        }
        if (isOutermost)
            root.EndBuilding();
        return root;
    }

    internal long NextSerial() => ++m_serial;

    private void FinishDestroyed()
    {
        for (int i = 0; i < m_doomed.Count; i++)
            if (!IsSaved(m_doomed[i]))
                m_doomed[i].DestroyNow();
        m_doomed.Clear();

        // Hung below something destroyed, and taken away again in time.
        static bool IsSaved(Entity doomed) => doomed is SceneObject { m_isDestroyed: false, Parent: null or { m_isDestroyed: false } };
    }

    internal List<Component> RentComponentList() => m_componentLists.TryPop(out List<Component>? list) ? list : [];

    internal void ReturnComponentList(List<Component> list)
    {
        list.Clear();
        m_componentLists.Push(list);
    }
}
