namespace Platform.Scene;

public sealed partial class SceneObject
{
    /// <summary>
    /// Adds a component. Its creation and enable hooks have run when this returns, unless the object is inactive or
    /// still being built. <paramref name="configure"/> runs before any hook.
    /// </summary>
    public T Add<T>(Action<T>? configure = null) where T : Component, new()
    {
        var component = new T();
        Attach(component);
        configure?.Invoke(component);
        Awaken(component);
        return component;
    }

    public Component Add(Type type)
    {
        var component = (Component)Activator.CreateInstance(type)!;
        Attach(component);
        Awaken(component);
        return component;
    }

    /// <summary>The first component of this type, which may be an interface.</summary>
    public T? Get<T>() where T : class
    {
        foreach (Component component in m_components)
            if (component is T match && !component.m_isDestroyed)
                return match;
        return null;
    }

    public void GetAll<T>(List<T> into) where T : class
    {
        foreach (Component component in m_components)
            if (component is T match && !component.m_isDestroyed)
                into.Add(match);
    }

    public List<T> GetAll<T>() where T : class
    {
        var found = new List<T>();
        GetAll(found);
        return found;
    }

    /// <summary>The first one on this object or below it.</summary>
    public T? GetBelow<T>(bool inactiveToo = false) where T : class
    {
        if (!inactiveToo && !IsActiveInHierarchy)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (SceneObject child in ChildSpan)
            if (child.GetBelow<T>(inactiveToo) is { } match)
                return match;
        return null;
    }

    /// <summary>All on this object and below it, parents first.</summary>
    public void GetAllBelow<T>(List<T> into, bool inactiveToo = false) where T : class
    {
        if (!inactiveToo && !IsActiveInHierarchy)
            return;
        GetAll(into);
        foreach (SceneObject child in ChildSpan)
            child.GetAllBelow(into, inactiveToo);
    }

    public List<T> GetAllBelow<T>(bool inactiveToo = false) where T : class
    {
        var found = new List<T>();
        GetAllBelow(found, inactiveToo);
        return found;
    }

    /// <summary>The nearest one on this object or above it.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (SceneObject? o = this; o is not null; o = o.Parent)
            if (o.Get<T>() is { } match)
                return match;
        return null;
    }

    internal void Attach(Component component)
    {
        component.AttachTo(this);
        // A new array each time: whoever walks the old one is not disturbed.
        m_components = [.. m_components, component];
        World.Index(component);
        if (m_isDestroyed)
            World.m_doomed.Add(component);
    }

    internal void Detach(Component component) => m_components = Array.FindAll(m_components, c => c != component);

    private void Awaken(Component component)
    {
        if (m_isBuilding || !IsActiveInHierarchy)
            return;
        component.Create();
        component.RefreshEnabled();
    }
}
