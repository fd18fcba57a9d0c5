/*
 * Copies a tree of scene objects in two passes. CopyTree first builds the objects and components
 * and records each pair in m_copies; then Copy lets each new component take over from its source.
 * References pass through Of, which looks them up in m_copies and, with an empty map, returns them
 * unchanged.
 */
namespace Platform.Scene;

/// <summary>Which copy belongs to which original while a tree is cloned.</summary>
public sealed class CloneMap
{
    private readonly Dictionary<Entity, Entity> m_copies = [];

    /// <summary>The copy of an object or component of the cloned tree; anything outside of it is itself.</summary>
    [return: NotNullIfNotNull(nameof(original))]
    public T? Of<T>(T? original) where T : class =>
        original is Entity entity && m_copies.TryGetValue(entity, out Entity? copy) ? (T)(object)copy : original;

    internal void Copy(SceneObject source, SceneObject target)
    {
        var pairs = new List<(Component Source, Component Copy)>();
        CopyTree(source, target, pairs);
        // Waits until the map is complete: a component on the first child may refer to the second
        // child, and resolved any earlier that reference would still point into the source tree.
        foreach ((Component original, Component copy) in pairs)
            copy.TakeOver(original, this);
    }

    private void CopyTree(SceneObject source, SceneObject target, List<(Component, Component)> pairs)
    {
        m_copies[source] = target;
        target.Layer = source.Layer;
        target.Transform.SetLocalPose(source.Transform.LocalPosition, source.Transform.LocalRotation);
        target.Transform.LocalScale = source.Transform.LocalScale;
        foreach (Component component in source.Components)
        {
            Component copy = target.Add(component.GetType());
            m_copies[component] = copy;
            pairs.Add((component, copy));
        }
        foreach (SceneObject child in source.Children)
            CopyTree(child, target.World.CreateObject(child.Name, target), pairs);
        target.SetActive(source.IsActive);
    }
}
