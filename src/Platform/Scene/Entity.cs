namespace Platform.Scene;

/// <summary>What can be destroyed: scene objects and components.</summary>
public abstract class Entity
{
    internal bool m_isDestroyed;

    /// <summary>All its last hooks have run when this returns.</summary>
    public abstract void DestroyNow();
}

/// <summary>
/// What is destroyed counts as absent. The language's own null tests don't see that: ask with these.
/// </summary>
public static class EntityExtensions
{
    public static bool IsAlive([NotNullWhen(true)] this Entity? x) => x is { m_isDestroyed: false };

    /// <summary>Whether an object exists and wasn't destroyed. Also for interfaces; what can't be destroyed is alive.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? x) => x is Entity e ? !e.m_isDestroyed : x is not null;

    /// <summary>Whether somebody still holds it, though it may be destroyed meanwhile: for whoever has yet to let go of it.</summary>
    public static bool IsHeld([NotNullWhen(true)] this object? x) => x is not null;

    /// <summary>The object, or null when it is destroyed: <c>x.OrNull()?.Call()</c>.</summary>
    public static T? OrNull<T>(this T? x) where T : class => x.IsAlive() ? x : null;
}
