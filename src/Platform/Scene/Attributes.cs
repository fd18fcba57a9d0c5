namespace Platform.Scene;

/// <summary>
/// Place of a component's hooks within a frame or physics step: lower numbers first, equals in order of creation.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>A method with one argument or none that is called by its name through a notice.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class NoticeAttribute : Attribute;

/// <summary>A field that the object's template fills before any hook runs.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute(bool optional = false) : Attribute
{
    public bool IsOptional { get; } = optional;
}

/// <summary>A static method (BuildScope) that builds the template of this path.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TemplateAttribute(string path) : Attribute
{
    public string Path { get; } = path;
}

/// <summary>
/// Runs on any thread, so it calls nothing of worlds, scene objects and components that isn't marked so, too (BRL005). On a
/// parameter: so does whatever is handed over there.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Interface
    | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Parameter)]
public sealed class AnyThreadAttribute : Attribute;
