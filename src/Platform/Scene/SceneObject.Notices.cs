namespace Platform.Scene;

public sealed partial class SceneObject
{
    /// <summary>Calls the <see cref="NoticeAttribute"/> handlers of that name on this object's components.</summary>
    public void Notify(string name, object? argument = null)
    {
        if (!IsActiveInHierarchy || m_isDestroyed)
            return;
        foreach (Component component in m_components)
            component.Notify(name, argument);
    }

    /// <summary>Calls the handlers of that name on this object and all below it, parents first.</summary>
    public void NotifyBelow(string name, object? argument = null)
    {
        if (!IsActiveInHierarchy || m_isDestroyed)
            return;
        List<Component> components = World.RentComponentList();
        CollectComponents(components);
        foreach (Component component in components)
            if (component.SceneObject.IsActiveInHierarchy)
                component.Notify(name, argument);
        World.ReturnComponentList(components);
    }
}
