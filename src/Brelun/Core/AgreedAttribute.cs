namespace Brelun.Core;

/// <summary>
/// On a name that was agreed upon with others: other programs, scripts and authored data know it, so it stays as it is,
/// also where nothing here calls it.
/// </summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
internal sealed class AgreedAttribute : Attribute;
