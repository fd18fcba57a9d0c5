namespace Brelun.Sharing;

/// <summary>Whether people have worked on the scene, so that it would be a loss.</summary>
public sealed partial class Stage
{
    /// <summary>What the others know of people's work on the scene: nobody has to be told again.</summary>
    private WORK m_knownWork;

    /// <summary>How often this peer has worked on the scene.</summary>
    private int m_deeds;

    private SceneState m_state
    {
        get;
        set
        {
            bool isOther = value.SavedName != field.SavedName;
            field = value;
            // What one can go on with is another scene now.
            if (isOther)
                World.NotifyAll("OnInventoryChanged");
        }
    }

    internal enum WORK { NONE, MOVED, CHANGED }

    /// <param name="Unsaved">Since the scene was cleared, loaded, or saved on this peer.</param>
    /// <param name="IsFirst">It came with the program: its toys are there to be thrown about.</param>
    /// <param name="SavedName">What it was loaded from or saved as, though people may have changed it since.</param>
    internal readonly record struct SceneState(WORK Unsaved = WORK.NONE, bool IsFirst = false, string? SavedName = null)
    {
        internal bool HasUnsavedWork => Unsaved >= WORK.CHANGED || (Unsaved == WORK.MOVED && !IsFirst);
    }

    internal SceneState State
    {
        get => m_state;
        set
        {
            // Whatever is done from here on has to be told anew, or it would never count as unsaved.
            (m_state, m_knownWork) = (value, WORK.NONE);
            if (value.Unsaved > WORK.NONE)
                NetManager.Instance.TellOfWork((int)value.Unsaved);
        }
    }

    /// <summary>To be called when saving begins. The answer is to be called when the scene is on the disk.</summary>
    internal Action BeginSaving(string name)
    {
        int deeds = m_deeds;
        return () =>
        {
            if (!this.IsAlive() || deeds != m_deeds)
                return;
            m_state = new SceneState(SavedName: name);
            NetManager.Instance.TellOfWork((int)WORK.NONE);
        };
    }

    private void OnHandiwork(Handiwork.DEED deed)
    {
        m_deeds++;
        WORK work = deed == Handiwork.DEED.MOVED ? WORK.MOVED : WORK.CHANGED;
        if (work > m_knownWork)
            NetManager.Instance.TellOfWork((int)work);
    }

    /// <param name="work">None when somebody has saved the scene: the others would still lose it, and want to hear of what comes next.</param>
    [RemoteCall(ForNewcomers = true)]
    internal void OnSceneIsWorkedOn(int work)
    {
        if (work == (int)WORK.NONE)
        {
            m_knownWork = WORK.NONE;
            return;
        }
        m_knownWork = (WORK)Math.Max((int)m_knownWork, work);
        m_state = m_state with { Unsaved = (WORK)Math.Max((int)m_state.Unsaved, work) };
    }

    /// <summary>Tells everybody that the scene which is being loaded came with the program.</summary>
    internal void TellOfFirstScene() => m_networkView!.Call(nameof(OnFirstScene), To.All);

    /// <summary>Counts only before anybody has worked there: what people arranged would be nobody's loss.</summary>
    [RemoteCall(ForNewcomers = true)]
    private void OnFirstScene() => m_state = m_state with { IsFirst = m_state is { IsFirst: true } or { Unsaved: WORK.NONE, SavedName: null } };

    private void ForgetWork() => (m_knownWork, m_state) = (WORK.NONE, default);
}
