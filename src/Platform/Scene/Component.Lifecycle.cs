namespace Platform.Scene;

public abstract partial class Component
{
    private bool m_isStarted;

    internal ComponentType Type { get; private set; } = null!;

    /// <summary>Order of creation within the world.</summary>
    internal long Serial { get; private set; }

    /// <summary>Place in the world's list of this type.</summary>
    internal int IndexInType { get; set; }

    /// <summary>Which hook lists hold it; a list drops it on its next pass once it no longer acts.</summary>
    internal Hooks ListedIn { get; set; }

    internal bool IsCreated { get; private set; }

    /// <summary>It acts: its enable hook has run, and its disable hook hasn't.</summary>
    internal bool IsActing { get; private set; }

    internal bool TakesHooks => IsActing && !m_isDestroyed;

    internal bool TakesRepeatedHooks => TakesHooks && !IsIdle;

    internal void AttachTo(SceneObject sceneObject)
    {
        SceneObject = sceneObject;
        Type = ComponentType.Of(GetType());
        Serial = sceneObject.World.NextSerial();
    }

    internal void CreateIfActive()
    {
        if (SceneObject.IsActiveInHierarchy)
            Create();
    }

    internal void Create()
    {
        if (IsCreated || m_isDestroyed)
            return;
        IsCreated = true;
        Run(Hooks.Created);
    }

    internal void DisableIfInactive()
    {
        if (!SceneObject.IsActiveInHierarchy)
            Disable();
    }

    internal void RefreshEnabled()
    {
        if (!IsActiveAndEnabled)
        {
            Disable();
            return;
        }
        if (IsActing || !IsCreated)
            return;
        (IsIdle, IsActing) = (false, true);
        World.Enlist(this, startPending: !m_isStarted);
        Run(Hooks.Enabled);
    }

    internal void Disable()
    {
        if (!IsActing)
            return;
        IsActing = false;
        World.NoteRetired(this);
        Run(Hooks.Disabled);
    }

    internal void Start()
    {
        if (m_isStarted || !TakesHooks)
            return;
        m_isStarted = true;
        Run(Hooks.Start);
    }

    internal void Finish()
    {
        World.Forget(this);
        if (!IsCreated)
            return;
        IsCreated = false;
        Run(Hooks.Destroyed);
    }

    /// <summary>Counts as absent from now on; its last hooks run at the end of the frame.</summary>
    public void Destroy()
    {
        if (m_isDestroyed)
            return;
        m_isDestroyed = true;
        SceneObject.Detach(this);
        World.m_doomed.Add(this);
    }

    /// <summary>All hooks have run when this returns.</summary>
    public override void DestroyNow()
    {
        if (!m_isDestroyed)
        {
            m_isDestroyed = true;
            SceneObject.Detach(this);
        }
        Disable();
        Finish();
    }

    internal void RunPhysicsStep() => OnPhysicsStep();
    internal void RunFrame() => OnFrame();
    internal void RunLateFrame() => OnLateFrame();
    internal void TakeOver(Component source, CloneMap copies) => CloneFrom(source, copies);

    /// <summary>Becomes like another component of its own type, as a copy of it would be.</summary>
    public void BecomeLike(Component source) => CloneFrom(source, new CloneMap());

    internal void Notify(string name, object? argument)
    {
        if (m_isDestroyed || !Type.Notices.TryGetValue(name, out Action<Component, object?>? handler))
            return;
        try
        {
            handler(this, argument);
        }
        catch (Exception e)
        {
            Log.Error($"{this} failed in {name}", e);
        }
    }

    private void Run(Hooks hook)
    {
        if ((Type.Hooks & hook) == 0)
            return;
        try
        {
            switch (hook)
            {
                case Hooks.Created: OnCreated(); break;
                case Hooks.Enabled: OnEnabled(); break;
                case Hooks.Start: OnStart(); break;
                case Hooks.Disabled: OnDisabled(); break;
                case Hooks.Destroyed: OnDestroyed(); break;
            }
        }
        catch (Exception e)
        {
            Log.Error($"{this} failed in {hook}", e);
        }
    }
}
