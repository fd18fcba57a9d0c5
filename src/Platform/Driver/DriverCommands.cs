/*
 * Keeps the table from command names to what runs them, and the list of functions that turn a word
 * into an object. AddFrom fills both from attributes by reflection, and the public Add methods
 * take further commands by hand. Run looks a name up for ScriptDriver, which steps through the
 * answer; FindTarget serves DriverCall for words that are neither points nor paths.
 */
using System.Reflection;

namespace Platform.Driver;

/// <summary>The commands and targets that scripts know, gathered from the assemblies that bring them.</summary>
public sealed class DriverCommands
{
    /// <summary>
    /// A name added again replaces the earlier command, so a program can override a built-in one.
    /// </summary>
    private readonly Dictionary<string, (string Usage, Func<DriverCall, IEnumerable<float>> Run)> m_commands = [];
    private readonly List<Func<World, string, SceneObject?>> m_targets = [];

    public DriverCommands() => AddFrom(typeof(DriverCommands).Assembly);

    public IEnumerable<string> Usages =>
        m_commands.OrderBy(command => command.Key, StringComparer.Ordinal).Select(command => $"{command.Key} {command.Value.Usage}".TrimEnd());

    /// <summary>Takes in every method marked <see cref="DriverCommandAttribute"/> or <see cref="DriverTargetAttribute"/>.</summary>
    public DriverCommands AddFrom(Assembly assembly)
    {
        foreach (MethodInfo method in assembly.StaticMethods())
        {
            if (method.GetCustomAttribute<DriverCommandAttribute>() is { } command)
                Add(command, method);
            // Order matters: FindTarget asks in the order of adding, and the first find wins.
            if (method.IsDefined(typeof(DriverTargetAttribute)))
                m_targets.Add(method.CreateDelegate<Func<World, string, SceneObject?>>());
        }
        return this;
    }

    /// <summary>Adds a command that only the running program can offer, such as taking pictures.</summary>
    public void Add(string name, string usage, Func<DriverCall, string> run) => m_commands[name] = (usage, Instantly(run));

    public void Add(string name, string usage, Func<DriverCall, IEnumerable<float>> run) => m_commands[name] = (usage, run);

    public IEnumerable<float> Run(string name, DriverCall call) =>
        m_commands.TryGetValue(name, out var command) ? command.Run(call) : throw new DriverException($"no command {name}; try help");

    public SceneObject? FindTarget(World world, string word)
    {
        foreach (Func<World, string, SceneObject?> find in m_targets)
            if (find(world, word).OrNull() is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// The return type decides: string means instant, and anything else must fit IEnumerable of
    /// float, or CreateDelegate throws and AddFrom with it.
    /// </summary>
    private void Add(DriverCommandAttribute command, MethodInfo method) =>
        m_commands[command.Name] = (command.Usage, method.ReturnType == typeof(string)
            ? Instantly(method.CreateDelegate<Func<DriverCall, string>>())
            : method.CreateDelegate<Func<DriverCall, IEnumerable<float>>>());

    /// <summary>
    /// The work is done when the command is run, not when its steps are enumerated. No steps means
    /// that no time passes, so the answer is printed in the same Advance.
    /// </summary>
    private static Func<DriverCall, IEnumerable<float>> Instantly(Func<DriverCall, string> run) => call =>
    {
        call.Answer = run(call);
        return [];
    };
}
