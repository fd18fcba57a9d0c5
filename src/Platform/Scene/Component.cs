namespace Platform.Scene;

/// <summary>
/// Behaviour of a scene object. Override the hooks you need: only overridden ones are called.
/// </summary>
public abstract partial class Component : Entity
{
    private bool m_isEnabled = true;

    [AnyThread] public SceneObject SceneObject { get; private set; } = null!;
    public Transform Transform => SceneObject.Transform;
    [AnyThread] public World World => SceneObject.World;

    /// <summary>The component's own flag; it acts only while its object is active in the hierarchy too.</summary>
    public bool IsEnabled
    {
        get => m_isEnabled;
        set
        {
            if (m_isEnabled == value)
                return;
            m_isEnabled = value;
            if (IsCreated)
                RefreshEnabled();
        }
    }

    /// <summary>
    /// There is nothing to do: its repeated hooks are left out until it is set back, so that thousands of things which lie about
    /// cost nothing. Whatever is enabled anew isn't idle.
    /// </summary>
    protected bool IsIdle
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (!IsActing)
                return;
            if (value)
                World.NoteRetired(this);
            else
                World.Enlist(this, startPending: false);
        }
    }

    public bool IsActiveAndEnabled => m_isEnabled && !m_isDestroyed && SceneObject.IsActiveInHierarchy;

    public T? Get<T>() where T : class => SceneObject.Get<T>();

    /// <summary>Called inside the call that makes the object, or at the object's first activation.</summary>
    protected virtual void OnCreated() { }

    /// <summary>Called each time it begins to act; for a new tree after all creation hooks.</summary>
    protected virtual void OnEnabled() { }

    /// <summary>Called once, before its first physics step or frame, never inside the call that makes the object.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnPhysicsStep() { }
    protected virtual void OnFrame() { }

    /// <summary>Called after all <see cref="OnFrame"/> and timers of the frame.</summary>
    protected virtual void OnLateFrame() { }

    /// <summary>Called each time it stops acting, also before it is destroyed.</summary>
    protected virtual void OnDisabled() { }

    /// <summary>Called last of all, if it was ever created.</summary>
    protected virtual void OnDestroyed() { }

    /// <summary>
    /// Takes over what a copy needs. Shared things (meshes, materials) stay shared; objects and components inside the
    /// copied tree are found through <paramref name="copies"/>. No hook has run on the copy yet.
    /// </summary>
    protected virtual void CloneFrom(Component source, CloneMap copies) => m_isEnabled = source.m_isEnabled;

    public override string ToString() => $"{SceneObject?.Path}:{GetType().Name}";
}
