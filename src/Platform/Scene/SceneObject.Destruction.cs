namespace Platform.Scene;

public sealed partial class SceneObject
{
    private bool m_isFinished;

    /// <summary>Counts as absent from now on; its last hooks run at the end of the frame.</summary>
    public void Destroy()
    {
        if (m_isDestroyed)
            return;
        Doom();
        World.m_doomed.Add(this);
    }

    /// <summary>All hooks have run when this returns. Safe inside the object's own events.</summary>
    public override void DestroyNow()
    {
        if (!m_isDestroyed)
            Doom();
        Finish();
    }

    private void Doom()
    {
        (Parent?.m_children ?? World.m_roots).Remove(this);
        MarkDestroyed();
    }

    private void MarkDestroyed()
    {
        m_isDestroyed = true;
        foreach (Component component in m_components)
            component.m_isDestroyed = true;
        foreach (SceneObject child in ChildSpan)
            child.MarkDestroyed();
    }

    private void Finish()
    {
        if (m_isFinished)
            return;
        m_isFinished = true;
        // Once more, for what came below it since.
        MarkDestroyed();
        List<Component> components = World.RentComponentList();
        CollectComponents(components);
        foreach (Component component in components)
            component.Disable();
        foreach (Component component in components)
            component.Finish();
        World.ReturnComponentList(components);
    }
}
