namespace Brelun.UI;

public sealed partial class UIManager
{
    private SceneObject? m_uiParentTransform;

    /// <summary>The place below which all parts of the interface live that stand free in the room. Made when first asked for.</summary>
    public Transform GetUIParentTransform()
    {
        if (!m_uiParentTransform.IsAlive())
            m_uiParentTransform = World.CreateObject("UI container");
        return m_uiParentTransform.Transform;
    }

    /// <summary>The element stays where it is and keeps its local scale.</summary>
    public void ParentUIElementToUIContainer(Transform element) => Hang(element, GetUIParentTransform());

    /// <summary>Moves everything over into a new container.</summary>
    [Agreed]
    public void SetUIParentTransform(Transform newUIContainer)
    {
        SceneObject? old = m_uiParentTransform.OrNull();
        m_uiParentTransform = newUIContainer.SceneObject;
        if (old is null || old == newUIContainer.SceneObject)
            return;
        foreach (SceneObject child in old.Children.ToArray())
            Hang(child.Transform, newUIContainer);
        old.Destroy();
    }

    [Agreed]
    public bool IsChildOfUIParent(Transform transform) => transform.SceneObject.IsBelow(GetUIParentTransform().SceneObject);

    /// <summary>The scale of the whole interface.</summary>
    public float GetParentUITransformScale() => GetUIParentTransform().LocalScale.X;

    /// <summary>Windows without a template are left out.</summary>
    internal T? Make<T>(Template? template) where T : Component => template is null ? null : MakeElement(template).Get<T>();

    /// <summary>Hangs in the container of the interface, and so has its scale.</summary>
    internal SceneObject MakeElement(Template template)
    {
        SceneObject made = World.Instantiate(template);
        ParentUIElementToUIContainer(made.Transform);
        return made;
    }

    /// <summary>Makes a panel of an editor, hidden, if it isn't there yet: made at the start, panels would hold that up.</summary>
    internal void MakeOnDemand<T>(ref T panel, Template template, Action<T> prepare) where T : Component
    {
        if (panel.IsAlive())
            return;
        panel = MakeElement(template).Get<T>()!;
        prepare(panel);
        panel.SceneObject.SetActive(false);
    }

    private static void Hang(Transform element, Transform container)
    {
        Vector3 scale = element.LocalScale;
        element.SceneObject.SetParent(container.SceneObject);
        element.LocalScale = scale;
    }
}
