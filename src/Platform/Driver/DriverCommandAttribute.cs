namespace Platform.Driver;

/// <summary>
/// A static method that scripts call by this name. It takes a <see cref="DriverCall"/> and answers either the text to
/// print, or steps: each yielded number lets that many seconds of game time pass, 0 one frame.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class DriverCommandAttribute(string name, string usage = "") : Attribute
{
    public string Name { get; } = name;

    /// <summary>Its arguments, for the list of commands.</summary>
    public string Usage { get; } = usage;
}

/// <summary>
/// A static method (World, string) that finds the object a script means by a word, such as a widget by its caption.
/// It answers null when it knows none.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class DriverTargetAttribute : Attribute;

/// <summary>The command can't do what it was asked for. Its message is the answer.</summary>
public sealed class DriverException(string message) : Exception(message);
