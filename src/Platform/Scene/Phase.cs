namespace Platform.Scene;

/// <summary>A point in the frame at which services do their share, in the order given when they joined.</summary>
public sealed class Phase(string name)
{
    private (int Order, Action Action)[] m_actions = [];

    /// <summary>Adds work to the phase. Lower orders run first, equals in the order of joining.</summary>
    public void Add(Action action, int order = 0) =>
        m_actions = [.. m_actions.Append((order, action)).OrderBy(entry => entry.Item1)];

    public void Remove(Action action) => m_actions = Array.FindAll(m_actions, entry => entry.Action != action);

    internal void Run()
    {
        foreach ((int _, Action action) in m_actions)
        {
            try
            {
                action();
            }
            catch (Exception e)
            {
                Log.Error($"Failed while {name}", e);
            }
        }
    }
}
