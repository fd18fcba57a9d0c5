using System.Collections;
using System.Reflection;
using Platform;

namespace Tests.Shared;

/// <summary>
/// All that something holds, found by following its fields, with who listens to its events. The names are those of the fields in which
/// it lies.
/// </summary>
public sealed class Holdings
{
    private const BindingFlags k_own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private readonly HashSet<object> m_seen = new(ReferenceEqualityComparer.Instance);
    private readonly Stack<(object Holder, string Name, bool IsCounted)> m_toDo = [];
    private readonly Dictionary<Type, FieldInfo[]> m_fields = [];
    private readonly Dictionary<string, int> m_counts = [];
    private readonly HashSet<string> m_toldTwice = [];

    private Holdings(object root)
    {
        Follow(root, root.GetType().Name);
        while (m_toDo.TryPop(out (object Holder, string Name, bool IsCounted) next))
            Visit(next.Holder, next.Name, next.IsCounted);
    }

    public static Holdings Of(object root) => new(root);

    /// <summary>How many there are in all lists of one name, or listen there.</summary>
    public IReadOnlyDictionary<string, int> Counts => m_counts;

    /// <summary>Events that somebody hears twice: he forgot to stop listening before he began anew.</summary>
    public IReadOnlyCollection<string> ToldTwice => m_toldTwice;

    /// <param name="isCounted">It is a part of a list that is counted as a whole.</param>
    private void Visit(object holder, string name, bool isCounted)
    {
        if (holder is Delegate listeners)
        {
            Delegate[] all = listeners.GetInvocationList();
            Count(name, all.Length);
            if (all.Distinct().Count() < all.Length)
                m_toldTwice.Add(name);
            foreach (Delegate listener in all)
                Follow(listener.Target, name);
            return;
        }
        if (holder is Array numbers && IsPlain(numbers.GetType().GetElementType()!))
            return;
        if (!isCounted && holder is ICollection collection)
            Count(name, collection.Cast<object?>().Count(static item => item is not null));
        if (holder is not Array array)
            FollowFields(holder, name, isCounted || holder is ICollection);
        else
            foreach (object? item in array)
                Follow(item, name);
    }

    private void FollowFields(object holder, string name, bool isCounted = false)
    {
        Type type = holder.GetType();
        // Lists of all kinds are called as the field that has them.
        bool hasNames = !type.IsGenericType && holder is not ListenerList && type.Namespace?.StartsWith("System", StringComparison.Ordinal) != true;
        foreach (FieldInfo field in FieldsOf(type))
            Follow(field.GetValue(holder), hasNames ? $"{field.DeclaringType!.Name}.{field.Name}" : name, isCounted);
    }

    /// <summary>What was destroyed is only counted: it may go with the next sweep.</summary>
    private void Follow(object? value, string name, bool isCounted = false)
    {
        if (value is ValueType)
            FollowFields(value, name, isCounted);
        else if (value.IsAlive() && value is not (string or MemberInfo or Assembly or Pointer or Task or Thread or I_LogSink) && m_seen.Add(value))
            m_toDo.Push((value, name, isCounted));
    }

    private void Count(string name, int count) => m_counts[name] = m_counts.GetValueOrDefault(name) + count;

    private FieldInfo[] FieldsOf(Type type)
    {
        if (m_fields.TryGetValue(type, out FieldInfo[]? known))
            return known;
        List<FieldInfo> found = [];
        for (Type? part = type; part is not null; part = part.BaseType)
            found.AddRange(part.GetFields(k_own).Where(field => !IsPlain(field.FieldType)));
        return m_fields[type] = [.. found];
    }

    /// <summary>It leads nowhere.</summary>
    private static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || type.IsPointer || type == typeof(string)
        || type.IsValueType && Array.TrueForAll(type.GetFields(k_own), field => IsPlain(field.FieldType));
}
