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
    private readonly HashSet<string> m_forgotten = [];

    private Holdings(object root)
    {
        Follow(root, root.GetType().Name);
        while (m_toDo.TryPop(out (object Holder, string Name, bool IsCounted) next))
            Visit(next.Holder, next.Name, next.IsCounted);
    }

    public static Holdings Of(object root) => new(root);

    /// <summary>How many there are in all lists of one name, or listen there.</summary>
    public IReadOnlyDictionary<string, int> Counts => m_counts;

    /// <summary>Events that somebody hears twice, or that several hear who were destroyed: they forgot to stop listening.</summary>
    public IReadOnlyCollection<string> Forgotten => m_forgotten;

    /// <param name="isCounted">It is a part of a list that is counted as a whole.</param>
    private void Visit(object holder, string name, bool isCounted)
    {
        if (holder is Delegate listeners)
        {
            Delegate[] all = listeners.GetInvocationList();
            Count(name, all.Length);
            bool areGone = all.Where(listener => listener.Target is { } target && !target.IsAlive()).CountBy(listener => listener.Method).Any(gone => gone.Value > 1);
            if (areGone || all.Distinct().Count() < all.Length)
                m_forgotten.Add(name);
            foreach (Delegate listener in all)
                Follow(listener.Target, name);
            return;
        }
        if (holder is Array numbers && IsPlain(numbers.GetType().GetElementType()!))
            return;
        if (!isCounted && SizeOf(holder) is { } size)
        {
            Count(name, size);
            isCounted = true;
        }
        if (holder is not Array array)
            FollowFields(holder, name, isCounted);
        else
            foreach (object? item in array)
                Follow(item, name);
    }

    private void FollowFields(object holder, string name, bool isCounted = false)
    {
        Type type = holder.GetType();
        // Lists of all kinds are called as the field that has them.
        bool hasNames = !type.IsGenericType && holder is not ListenerList && !IsOfLanguage(type);
        foreach (FieldInfo field in FieldsOf(type))
            Follow(field.GetValue(holder), hasNames ? $"{field.DeclaringType!.Name}.{field.Name}" : name, isCounted);
    }

    /// <summary>What was destroyed is only counted: it may go with the next sweep.</summary>
    private void Follow(object? value, string name, bool isCounted = false)
    {
        if (value is ValueType)
            FollowFields(value, name, isCounted);
        else if (value.IsAlive() && value is not I_LogSink && LeadsOn(value) && m_seen.Add(value))
            m_toDo.Push((value, name, isCounted));
    }

    /// <summary>Null for what is no list.</summary>
    private static int? SizeOf(object holder) => holder is ICollection list
        ? list.Cast<object?>().Count(static item => item is not null)
        : IsOfLanguage(holder.GetType()) ? holder.GetType().GetProperty("Count")?.GetValue(holder) as int? : null;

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

    /// <summary>Of the language only lists and listeners do: schedulers and the like hold what other tests do.</summary>
    private static bool LeadsOn(object value) =>
        value is Delegate or Array || !IsOfLanguage(value.GetType()) || value.GetType().Namespace!.StartsWith("System.Collections", StringComparison.Ordinal);

    private static bool IsOfLanguage(Type type) => type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true;

    /// <summary>It leads nowhere.</summary>
    private static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || type.IsPointer || type == typeof(string)
        || type.IsValueType && Array.TrueForAll(type.GetFields(k_own), field => IsPlain(field.FieldType));
}
