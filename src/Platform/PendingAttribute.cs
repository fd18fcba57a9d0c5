namespace Platform;

/// <summary>Marks a type or member that another subsystem calls already and that does nothing yet.</summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class PendingAttribute : Attribute;
