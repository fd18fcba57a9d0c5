using System.Globalization;
using System.Text;
using Platform.Xr;

namespace Platform.Driver;

/// <summary>One line of a script: its words, read one after the other, and the world it acts on.</summary>
public sealed class DriverCall
{
    private readonly List<string> m_words;
    private int m_next;

    internal DriverCall(ScriptDriver driver, string line)
    {
        Driver = driver;
        m_words = Split(line);
    }

    public ScriptDriver Driver { get; }
    public World World => Driver.World;
    public SimulatedRig Rig => World.Xr.Rig;

    /// <summary>Printed behind "ok" when the command is done.</summary>
    public string Answer { get; set; } = "";

    public bool HasMore => m_next < m_words.Count;

    public string Word(string what) => HasMore ? m_words[m_next++] : throw new DriverException($"{what} is missing");

    public float Number(string what)
    {
        string word = Word(what);
        return float.TryParse(word, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? number
            : throw new DriverException($"{what}: {word} is no number");
    }

    public Vector3 Point() => new(Number("x"), Number("y"), Number("z"));

    /// <summary>Presses something for the seconds that follow, or for a moment; "down" only presses it, and "up" only lets it go.</summary>
    public IEnumerable<float> Hold(Action<bool> press)
    {
        const float shortPress = 0.05f;
        string how = HasMore ? Word("seconds, down or up") : "";
        if (how != "up")
            press(true);
        if (how is not ("up" or "down"))
            yield return float.TryParse(how, CultureInfo.InvariantCulture, out float seconds) ? seconds : shortPress;
        if (how != "down")
            press(false);
        yield return 0;
    }

    public SimulatedHand Hand() => Word("hand") switch
    {
        "left" => Rig.Left,
        "right" => Rig.Right,
        string other => throw new DriverException($"no hand {other}: left or right"),
    };

    /// <summary>Reads a path such as /Stage/Floor, and answers the object there.</summary>
    public SceneObject Object()
    {
        string path = Word("path");
        return World.FindObject(path) ?? throw new DriverException($"nothing at {path}");
    }

    /// <summary>An object made from the template of this path or name.</summary>
    public SceneObject Make(string template) => World.Instantiate(
        World.Options.Templates.Find(template)
        ?? World.Options.Templates.All.FirstOrDefault(known => known.Name == template)
        ?? throw new DriverException($"no template {template}"));

    /// <summary>Reads a path, "x,y,z", or a word that some subsystem knows, as a caption, and answers what it means.</summary>
    public Target Target() => TargetOf(Word("target"));

    public Target TargetOf(string word) => TryTarget(word) ?? throw new DriverException($"no target {word}");

    internal Target? TryTarget(string word)
    {
        if (ScriptValue.TryParseVector(word, out Vector3 point))
            return new Target(null, point);
        SceneObject? found = word.StartsWith('/') ? World.FindObject(word) : Driver.Commands.FindTarget(World, word);
        return found is { IsActiveInHierarchy: true } ? new Target(found, found.Transform.Position) : null;
    }

    /// <summary>Words part at spaces, unless they stand in quotes; "#" begins a comment.</summary>
    private static List<string> Split(string line)
    {
        var words = new List<string>();
        var word = new StringBuilder();
        for (int i = 0; i < line.Length;)
        {
            if (char.IsWhiteSpace(line[i]))
            {
                i++;
                continue;
            }
            if (line[i] == '#')
                break;
            word.Clear();
            bool isQuoted = line[i] == '"';
            for (i += isQuoted ? 1 : 0; i < line.Length && (isQuoted ? line[i] != '"' : !char.IsWhiteSpace(line[i])); i++)
            {
                if (line[i] == '\\' && i + 1 < line.Length)
                    word.Append(line[++i] == 'n' ? '\n' : line[i]);
                else
                    word.Append(line[i]);
            }
            if (isQuoted)
                i++;
            words.Add(word.ToString());
        }
        return words;
    }
}
