namespace Brelun.UI;

public sealed partial class UIManager
{
    private SceneObject? m_uiParentTransform;

    /// <summary>Under it live all parts of the interface that stand free in the room. Made when first asked for.</summary>
    public Transform GetUIParentTransform()
    {
        if (!m_uiParentTransform.IsAlive())
            m_uiParentTransform = World.CreateObject("UI container");
        return m_uiParentTransform.Transform;
    }

    /// <summary>The element stays where it is and keeps its local scale.</summary>
    public void ParentUIElementToUIContainer(Transform element) => Hang(element, GetUIParentTransform());

    /// <summary>Everything moves over into the new container.</summary>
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

    private static void Hang(Transform element, Transform container)
    {
        Vector3 scale = element.LocalScale;
        element.SceneObject.SetParent(container.SceneObject);
        element.LocalScale = scale;
    }
}
