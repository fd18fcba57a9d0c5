/*
 * Gives the hook tests a component that logs its hooks and a journal that holds the log. Recorder
 * finds the Journal as a service of its own world, so worlds do not mix their lines, and after
 * writing a line it runs the reaction registered under exactly that text.
 */
namespace Platform.Tests.Scene;

/// <summary>Writes down every hook that runs, as "name.Hook", and can act inside one.</summary>
public class Recorder : Component
{
    private Journal Journal => World.Service<Journal>();

    protected override void OnCreated() => Note("Created");
    protected override void OnEnabled() => Note("Enabled");
    protected override void OnStart() => Note("Start");
    protected override void OnFrame() => Note("Frame");
    protected override void OnDisabled() => Note("Disabled");
    protected override void OnDestroyed() => Note("Destroyed");

    [Notice]
    private void Ring(string tone) => Note($"Ring({tone})");

    private void Note(string hook)
    {
        string line = $"{SceneObject.Name}.{hook}";
        Journal.Lines.Add(line);
        // Removed before it runs, so a reaction that sets off the same hook again does not call
        // itself.
        if (Journal.Reactions.Remove(line, out Action<Recorder>? reaction))
            reaction(this);
    }
}

public class Journal
{
    public List<string> Lines { get; } = [];

    /// <summary>Run once, inside the hook of that name.</summary>
    public Dictionary<string, Action<Recorder>> Reactions { get; } = [];

    /// <summary>
    /// Empties the journal, so each call returns what came since the last one.
    /// </summary>
    public string Take()
    {
        string text = string.Join(' ', Lines);
        Lines.Clear();
        return text;
    }
}
