namespace Platform.Scene;

public sealed partial class SceneObject
{
    private bool m_isBuilding;

    public void SetActive(bool active)
    {
        if (m_isActive == active)
            return;
        m_isActive = active;
        RefreshActivation();
    }

    /// <summary>Begins to build a tree. False when it is part of one that is being built already: that one runs the hooks.</summary>
    internal bool BeginBuilding()
    {
        if (m_isBuilding)
            return false;
        return m_isBuilding = true;
    }

    /// <summary>The whole tree stands: its hooks may run now.</summary>
    internal void EndBuilding()
    {
        ClearBuilding();
        RefreshActivation(force: true);
    }

    private void ClearBuilding()
    {
        m_isBuilding = false;
        foreach (SceneObject child in ChildSpan)
            child.ClearBuilding();
    }

    /// <summary>
    /// Brings all flags below in line first, then runs the hooks that follow from them. A hook may change activity
    /// again: each step asks the present state, so that nothing runs twice and nothing is left out.
    /// </summary>
    private void RefreshActivation(bool force = false)
    {
        if (!UpdateHierarchyFlag(force) || m_isBuilding)
            return;
        List<Component> components = World.RentComponentList();
        CollectComponents(components);
        foreach (Component component in components)
            component.DisableIfInactive();
        foreach (Component component in components)
            component.CreateIfActive();
        foreach (Component component in components)
            component.RefreshEnabled();
        World.ReturnComponentList(components);
    }

    private bool UpdateHierarchyFlag(bool force)
    {
        bool active = m_isActive && (Parent?.IsActiveInHierarchy ?? true);
        if (active == IsActiveInHierarchy && !force)
            return false;
        IsActiveInHierarchy = active;
        foreach (SceneObject child in ChildSpan)
            child.UpdateHierarchyFlag(force);
        return true;
    }

    private void CollectComponents(List<Component> into)
    {
        into.AddRange(m_components);
        foreach (SceneObject child in ChildSpan)
            child.CollectComponents(into);
    }
}
