namespace Brelun.Core;

/// <summary>
/// A static method (Stage) that makes a record which comes with the program. It returns an object to save, which may be
/// the stage with all that was placed on it, or a thumbnail.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ShippedAttribute(string path) : Attribute
{
    /// <summary>Where <see cref="FileStorageManager.LoadFromResources{T}"/> finds it.</summary>
    public string Path { get; } = path;
}
