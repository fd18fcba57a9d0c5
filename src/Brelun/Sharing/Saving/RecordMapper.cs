/*
 * Converts object graphs to plain values and back by reflection over public instance fields. On
 * the way out, ToValue walks the graph recursively and turns records and maps into property tables
 * and lists into arrays. On the way in, FromValue is led by the type the caller asks for, since
 * the values name none, and recurses through ToRecord, ToMap and ToList. Both ways share one cache
 * of fields per type.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Brelun.Sharing;

/// <summary>Turns records into the plain values that the codec carries, and back into a type that the reader names.</summary>
public static class RecordMapper
{
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> s_fields = new();

    /// <summary>
    /// The order of cases matters: an enum is also a ValueType, so it must be caught first to
    /// become an int.
    /// </summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static object? ToValue(object? value) => value switch
    {
        null or string or byte[] or int[] or string[] or Vector3 or Quaternion or PropertyTable => value,
        Enum => Convert.ToInt32(value),
        ValueType => value,
        IDictionary map => ToTable(map),
        IList list => list.Cast<object?>().Select(ToValue).ToArray(),
        _ => ToTable(value),
    };

    /// <exception cref="InvalidDataException">The value is of another kind.</exception>
    public static object? FromValue(object? value, Type type)
    {
        // Null passes for whatever type is asked, so each caller decides: ToRecord skips it, ToMap
        // and ToList refuse it.
        if (value is null || type.IsInstanceOfType(value))
            return value;
        // A number that the enum doesn't define is kept, not refused.
        if (type.IsEnum && value is int number)
            return Enum.ToObject(type, number);
        if (value is PropertyTable table && type.GetConstructor(Type.EmptyTypes) is not null)
            return type.IsAssignableTo(typeof(IDictionary)) ? ToMap(table, type) : ToRecord(table, type);
        if (value is Array items && type.IsAssignableTo(typeof(IList)) && type.IsGenericType)
            return ToList(items, type);
        throw new InvalidDataException($"Found a {value.GetType().Name} in place of a {type.Name}");
    }

    private static PropertyTable ToTable(IDictionary map)
    {
        var table = new PropertyTable();
        foreach (DictionaryEntry entry in map)
            table[(string)entry.Key] = ToValue(entry.Value);
        return table;
    }

    private static PropertyTable ToTable(object record)
    {
        var table = new PropertyTable();
        // Null fields are left out, so on reading they keep what the constructor gave them.
        foreach (FieldInfo field in FieldsOf(record.GetType()))
            if (field.GetValue(record) is { } value)
                table[field.Name] = ToValue(value);
        return table;
    }

    private static object ToRecord(PropertyTable table, Type type)
    {
        object record = Activator.CreateInstance(type)!;
        // Goes by the type's fields, so entries in the table that match none are ignored.
        foreach (FieldInfo field in FieldsOf(type))
            if (table.TryGetValue(field.Name, out object? value) && value is not null)
                field.SetValue(record, FromValue(value, field.FieldType));
        return record;
    }

    private static IDictionary ToMap(PropertyTable table, Type type)
    {
        var map = (IDictionary)Activator.CreateInstance(type)!;
        // The type must itself be generic with the values second, as in Dictionary<string, T>.
        foreach ((string key, object? value) in table)
            map[key] = FromValue(value, type.GenericTypeArguments[1]) ?? throw new InvalidDataException($"Nothing under {key}");
        return map;
    }

    private static IList ToList(Array items, Type type)
    {
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (object? item in items)
            list.Add(FromValue(item, type.GenericTypeArguments[0]) ?? throw new InvalidDataException("A list with a gap"));
        return list;
    }

    /// <summary>
    /// Includes inherited public fields. Their names are the keys in the tables, so a renamed field
    /// no longer finds its old value.
    /// </summary>
    private static FieldInfo[] FieldsOf(Type type) =>
        s_fields.GetOrAdd(type, static type => type.GetFields(BindingFlags.Public | BindingFlags.Instance));
}
