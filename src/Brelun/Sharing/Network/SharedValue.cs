namespace Brelun.Sharing;

/// <summary>One value of <see cref="SharedValues"/>.</summary>
public abstract class SharedValue(string key, Action? changed)
{
    public string Key { get; } = key;

    internal Action? Changed { get; } = changed;

    /// <summary>As it travels and is saved; null while there is none.</summary>
    internal abstract object? Wired { get; }

    /// <summary>False when the table has nothing for it, or nothing that passes.</summary>
    internal abstract bool TakeFrom(PropertyTable table);
}

/// <remarks>
/// An enumeration travels as a number of the type that it is declared on. A nullable type stands for a value that may be
/// absent.
/// </remarks>
public sealed class SharedValue<T> : SharedValue
{
    private readonly SharedValues m_owner;
    private readonly Predicate<T>? m_allows;

    internal SharedValue(SharedValues owner, string key, T first, Action? changed, Predicate<T>? allows) : base(key, changed) =>
        (m_owner, Value, m_allows) = (owner, first, allows);

    public T Value { get; private set; }

    /// <summary>For scripts that read it.</summary>
    public override string ToString() => FormattableString.Invariant($"{Value}");

    internal override object? Wired => Value is Enum name ? Convert.ChangeType(name, name.GetTypeCode()) : Value;

    /// <summary>Counts here at once. What happens on a change follows with the end of the frame, here as on all peers.</summary>
    public void Set(T value)
    {
        Value = value;
        m_owner.Write(this);
    }

    internal override bool TakeFrom(PropertyTable table)
    {
        if (!table.ContainsKey(Key))
            return false;
        if (table[Key] is null)
        {
            if (default(T) is not null)
                return false;
            Value = default!;
            return true;
        }
        T value = Value;
        if (!table.Take(Key, ref value))
            return false;
        if (m_allows?.Invoke(value) == false)
        {
            Log.Warning($"Refused {value} for {Key}");
            return false;
        }
        Value = value;
        return true;
    }
}
