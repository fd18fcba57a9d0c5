namespace Brelun.Core;

/// <summary>Base of every scene manager, of which there is one.</summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    /// <summary>
    /// The scene's one live manager of this type. Nothing is made here: where it may be absent, ask with
    /// <c>Instance.OrNull()</c>.
    /// </summary>
    public static T Instance => World.Current.Single<T>()!;
}
