/*
 * Answers a script's questions about the scene, makes objects in it, and reaches into them by
 * reflection. DriverCommands finds these private methods through their attribute, and each takes
 * the words it needs from the DriverCall in order. The text it returns is printed behind "ok",
 * while a DriverException ends the command with its message behind "error". Below and Append walk
 * the scene from parent to children; FindMember reads what get and call have in common.
 */
using System.Reflection;
using System.Text;

namespace Platform.Driver.Commands;

/// <summary>Looking at the scene and changing it without hands.</summary>
internal static class SceneCommands
{
    /// <summary>
    /// Reaches non-public members too, but not those private to a base class, which reflection
    /// answers only for the type that declares them.
    /// </summary>
    private const BindingFlags k_members = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.FlattenHierarchy;

    [DriverCommand("help")]
    private static string Help(DriverCall call) => string.Join('\n', call.Driver.Commands.Usages.Prepend("commands:"));

    [DriverCommand("say", "TEXT")]
    private static string Say(DriverCall call) => call.Word("text");

    [DriverCommand("count", "NAME")]
    private static string Count(DriverCall call)
    {
        string name = call.Word("name");
        return Below(call.World.Roots).Count(o => o.Name == name).ToString();
    }

    [DriverCommand("tree", "[PATH]")]
    private static string Tree(DriverCall call)
    {
        var text = new StringBuilder();
        foreach (SceneObject root in call.HasMore ? [call.Object()] : call.World.Roots)
            Append(text, root, 1);
        return text.ToString();
    }

    [DriverCommand("spawn", "TEMPLATE [X Y Z]")]
    private static string Spawn(DriverCall call)
    {
        SceneObject made = call.Make(call.Word("template"));
        if (call.HasMore)
            made.Transform.Position = call.Point();
        return made.Path;
    }

    [DriverCommand("get", "PATH COMPONENT.MEMBER")]
    private static string Get(DriverCall call)
    {
        (object owner, string member) = FindMember(call);
        Type type = owner.GetType();
        // Tried in turn: a property, a field, then a method without parameters, which get thus
        // runs.
        if (type.GetProperty(member, k_members) is { } property)
            return ScriptValue.Print(property.GetValue(owner));
        if (type.GetField(member, k_members) is { } field)
            return ScriptValue.Print(field.GetValue(owner));
        if (type.GetMethod(member, k_members, []) is { } method)
            return ScriptValue.Print(method.Invoke(owner, null));
        throw new DriverException($"{type.Name} has no {member}");
    }

    [DriverCommand("call", "PATH COMPONENT.METHOD [ARGUMENTS]")]
    private static string Call(DriverCall call)
    {
        (object owner, string member) = FindMember(call);
        var words = new List<string>();
        while (call.HasMore)
            words.Add(call.Word("argument"));
        // Goes by name and number of words, not by types: the first overload that fits is taken,
        // and a word that can't be parsed for it fails the command.
        MethodInfo method = owner.GetType().GetMethods(k_members).FirstOrDefault(m => m.Name == member && Takes(m, words.Count))
            ?? throw new DriverException($"{owner.GetType().Name} has no {member} with {words.Count} arguments");
        // For a method (int a, int b = 2), the single word 5 gives 5 and 2.
        object?[] arguments = [.. method.GetParameters().Select((p, i) => i < words.Count ? ScriptValue.Parse(call.World, words[i], p.ParameterType) : p.DefaultValue)];
        // Unwrapped, a DriverException from the method reaches ScriptDriver as itself, which then
        // prints its message alone.
        object? answer = method.Invoke(owner, BindingFlags.DoNotWrapExceptions, null, arguments, null);
        return method.ReturnType == typeof(void) ? "" : ScriptValue.Print(answer);
    }

    private static bool Takes(MethodInfo method, int count)
    {
        ParameterInfo[] parameters = method.GetParameters();
        return count <= parameters.Length && parameters.Skip(count).All(p => p.HasDefaultValue);
    }

    /// <summary>Reads an object's path and COMPONENT.MEMBER, where "Transform" and "SceneObject" count as components too.</summary>
    private static (object Owner, string Member) FindMember(DriverCall call)
    {
        SceneObject target = call.Object();
        string[] names = call.Word("component.member").Split('.');
        if (names.Length != 2)
            throw new DriverException("write COMPONENT.MEMBER");
        // A component goes by the exact name of its own type, so a base class's name doesn't match
        // a derived one; of two alike, Find takes the first.
        object? owner = names[0] switch
        {
            nameof(SceneObject) => target,
            nameof(Transform) => target.Transform,
            _ => target.GetAll<Component>().Find(component => component.GetType().Name == names[0]),
        };
        return (owner ?? throw new DriverException($"{target.Path} has no {names[0]}"), names[1]);
    }

    private static IEnumerable<SceneObject> Below(IEnumerable<SceneObject> roots) =>
        roots.SelectMany(root => Below(root.Children).Prepend(root));

    private static void Append(StringBuilder text, SceneObject o, int depth)
    {
        // The break comes first, so the root starts on the line below "ok"; at depth 1 it is set
        // in by two spaces, its children by four.
        text.Append('\n').Append(' ', depth * 2).Append(o.Name);
        if (!o.IsActive)
            text.Append(" (off)");
        if (o.Components.Length > 0)
            text.Append(": ").AppendJoin(", ", o.GetAll<Component>().Select(component => component.GetType().Name));
        foreach (SceneObject child in o.Children)
            Append(text, child, depth + 1);
    }
}
