using Platform.Input;

namespace Brelun.Controls;

/// <summary>
/// The table of what each key does at present. Whatever is driven or edited adds its group when it begins and removes
/// it when it ends.
/// </summary>
public sealed class DeskKeys
{
    private const int k_firstOfMouse = (int)Key.Mouse;

    private readonly List<KeyGroup> m_groups = [];
    private readonly bool[] m_taken = new bool[(int)Key.Wheel + 1];

    public IReadOnlyList<KeyGroup> Groups => m_groups;

    /// <summary>Adds a group of keys, which go before those of earlier groups in the same state.</summary>
    public void Add(KeyGroup group) => m_groups.Add(group);

    public void Remove(KeyGroup group)
    {
        m_groups.Remove(group);
        foreach (KeyUse use in group.Uses)
            use.Release();
    }

    /// <summary>Ends what has begun last. False if there is nothing.</summary>
    internal bool GiveUp()
    {
        for (int i = m_groups.Count - 1; i >= 0; i--)
            if (m_groups[i].GiveUp?.Invoke() == true)
                return true;
        return false;
    }

    /// <summary>Some use that has the pointer is held.</summary>
    internal bool HoldsPointer => m_groups.Exists(static group => Array.Exists(group.Uses, static use => use is { HoldsPointer: true, IsHeld: true }));

    internal void Read(DeskInput input, Func<DeskState, bool> applies)
    {
        Array.Clear(m_taken);
        for (DeskState state = DeskState.Always; state <= DeskState.Walking; state++)
        {
            bool isOn = applies(state);
            for (int i = m_groups.Count - 1; i >= 0; i--)
                Read(m_groups[i], state, isOn ? input : null);
            // Whoever types or drives has the whole keyboard; the mouse goes on pointing and looking.
            if (isOn && state is DeskState.Typing or DeskState.Driving)
                Array.Fill(m_taken, true, 0, k_firstOfMouse);
        }
    }

    private void Read(KeyGroup group, DeskState state, DeskInput? input)
    {
        foreach (KeyUse use in group.Uses)
            if (use.State == state && input is not null)
                use.Read(input, m_taken);
            else if (use.State == state)
                use.Release();
        if (input is null)
            return;
        foreach (KeyUse use in group.Uses)
            if (use.State == state && !use.WithCtrl)
                foreach (Key key in use.Keys)
                    m_taken[(int)key] = true;
    }
}
