namespace Brelun.Sharing;

/// <summary>A value that a component shares with all peers, as one of its <see cref="SharedValues"/>.</summary>
public abstract class SharedValue(string key, Action? changed)
{
    public string Key { get; } = key;

    internal Action? Changed { get; } = changed;

    /// <summary>The value as it travels and is saved; null while there is none.</summary>
    internal abstract object? Wired { get; }

    /// <summary>Takes the value over from a table. False when that has nothing for it, or nothing that passes.</summary>
    internal abstract bool TakeFrom(PropertyTable table);

    /// <summary>Whether a value that has come would be taken over.</summary>
    internal abstract bool Allows(object? wired);
}

/// <remarks>
/// An enumeration travels as a number of the type that it is declared on. What is absent at first may be so again.
/// </remarks>
public sealed class SharedValue<T> : SharedValue
{
    private readonly SharedValues m_owner;
    private readonly Predicate<T>? m_allows;
    private readonly bool m_mayBeAbsent;

    internal SharedValue(SharedValues owner, string key, T first, Action? changed, Predicate<T>? allows) : base(key, changed) =>
        (m_owner, Value, m_allows, m_mayBeAbsent) = (owner, first, allows, first is null);

    public T Value { get; private set; }

    /// <summary>The value in words, for scripts that read it.</summary>
    public override string ToString() => FormattableString.Invariant($"{Value}");

    internal override object? Wired => Value is Enum name ? Convert.ChangeType(name, name.GetTypeCode()) : Value;

    /// <summary>Changes the value. It counts here at once; what happens on a change follows with the end of the frame, here as on all peers.</summary>
    public void Set(T value)
    {
        Value = value;
        m_owner.Write(this);
    }

    internal override bool TakeFrom(PropertyTable table)
    {
        if (!table.TryGetValue(Key, out object? wired) || !TryRead(wired, out T value))
            return false;
        Value = value;
        return true;
    }

    internal override bool Allows(object? wired) => TryRead(wired, out _);

    private bool TryRead(object? wired, out T value)
    {
        value = default!;
        if (wired is null)
            return m_mayBeAbsent;
        if (!PropertyTableExtensions.TryRead(Key, wired, ref value))
            return false;
        if (m_allows?.Invoke(value) != false)
            return true;
        Log.Warning($"Refused {value} for {Key}");
        return false;
    }
}
