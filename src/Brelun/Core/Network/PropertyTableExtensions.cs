namespace Brelun.Core;

/// <summary>
/// Reads shared tables. Peers and files may put anything into them: a value of another kind and a broken number, which
/// would spoil everything that it touches, count as absent.
/// </summary>
internal static class PropertyTableExtensions
{
    /// <summary>Takes a value over if the table has one.</summary>
    internal static bool Take<T>(this PropertyTable table, string key, ref T value) where T : struct
    {
        if (table.GetValueOrDefault(key) is not { } found)
            return false;
        if (found is not T fitting || found is float number && !float.IsFinite(number) || found is Vector3 vector && !vector.IsFinite())
        {
            Log.Warning($"Refused {found} for {key}");
            return false;
        }
        value = fitting;
        return true;
    }

    /// <summary>The same for an enumeration that is stored as a byte.</summary>
    internal static bool TakeByte<T>(this PropertyTable table, string key, ref T value) where T : struct, Enum
    {
        byte number = 0;
        if (!table.Take(key, ref number))
            return false;
        value = (T)Enum.ToObject(typeof(T), number);
        return true;
    }

    internal static T Get<T>(this PropertyTable table, string key, T otherwise) where T : struct
    {
        table.Take(key, ref otherwise);
        return otherwise;
    }
}
