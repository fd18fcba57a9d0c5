namespace Brelun.Physics;

internal static class PropertyTableExtensions
{
    /// <summary>
    /// Takes a value over if the table has one. Broken numbers, which peers and files may hold, would spoil everything
    /// that they touch: they count as absent.
    /// </summary>
    /// <exception cref="InvalidCastException">The value is of another type.</exception>
    internal static bool Take<T>(this PropertyTable table, string key, ref T value)
    {
        if (table.GetValueOrDefault(key) is not { } found)
            return false;
        if (found is float number && !float.IsFinite(number) || found is Vector3 vector && !vector.IsFinite())
        {
            Log.Warning($"Refused a broken number for {key}");
            return false;
        }
        value = (T)found;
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
}
