namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>Gives a component the settings of another one; null when that is of another type.</summary>
    public static T? GetCopyOf<T>(this Component comp, T other) where T : Component
    {
        if (comp.GetType() != other.GetType())
            return null;
        comp.BecomeLike(other);
        return (T)comp;
    }

    /// <summary>Adds a component with the settings of another one, which it has from its first hook on.</summary>
    [Agreed]
    public static T AddComponent<T>(this SceneObject sceneObject, T toAdd) where T : Component, new() =>
        sceneObject.Add<T>(copy => copy.GetCopyOf(toAdd));
}
