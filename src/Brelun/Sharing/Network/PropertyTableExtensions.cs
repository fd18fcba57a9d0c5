namespace Brelun.Sharing;

/// <summary>
/// Reads shared tables. Peers and files may put anything into them: a value of another kind and a broken number, which
/// would spoil everything that it touches, count as absent.
/// </summary>
internal static class PropertyTableExtensions
{
    /// <summary>Takes a value over if the table has one.</summary>
    internal static bool Take<T>(this PropertyTable table, string key, ref T value) =>
        table.GetValueOrDefault(key) is { } found && TryRead(key, found, ref value);

    internal static bool TryRead<T>(string key, object found, ref T value)
    {
        object? named = typeof(T).IsEnum ? NameOf(typeof(T), found) : found;
        if (named is not T fitting || !IsWhole(found))
        {
            Log.Warning($"Refused {found} for {key}");
            return false;
        }
        value = fitting;
        return true;
    }

    private static object? NameOf(Type enumeration, object number) =>
        number.GetType() == enumeration.GetEnumUnderlyingType() && Enum.IsDefined(enumeration, number) ? Enum.ToObject(enumeration, number) : null;

    private static bool IsWhole(object value) => value switch
    {
        float number => float.IsFinite(number),
        Vector3 vector => vector.IsFinite(),
        Quaternion rotation => rotation.IsFinite(),
        _ => true,
    };

    internal static T Get<T>(this PropertyTable table, string key, T otherwise) where T : struct
    {
        table.Take(key, ref otherwise);
        return otherwise;
    }
}
