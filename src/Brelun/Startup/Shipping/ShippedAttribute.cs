namespace Brelun.Startup;

/// <summary>
/// A static method (Stage) that makes records which come with the program, as a sequence of <see cref="Shipment"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class ShippedAttribute : Attribute;

/// <param name="Path">Where <see cref="FileStorageManager.LoadFromResources{T}"/> finds it.</param>
/// <param name="Record">
/// Asked when all that was placed has come to rest: an object to save, which may be the stage with everything on it, or
/// a record as it is.
/// </param>
internal readonly record struct Shipment(string Path, Func<object> Record);
