/*
 * Finds by reflection the methods of a component type that bear RemoteCallAttribute, and calls
 * them by name. Of builds a table per type on first use and keeps it; RoomClient looks names up
 * there, so a method without the attribute isn't found. Accepts checks arguments against the
 * signature, and Invoke repeats that check before it runs the method.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Platform.Rooms;

/// <summary>A method that other players may call.</summary>
internal sealed class RemoteMethod
{
    // Facts about types, the same for every world.
    private static readonly ConcurrentDictionary<Type, Dictionary<string, RemoteMethod>> s_methods = new();

    private readonly MethodInvoker m_invoker;
    private readonly Type[] m_parameters;
    private readonly bool m_takesSender;

    private RemoteMethod(MethodInfo method, RemoteCallAttribute attribute)
    {
        Name = method.Name;
        IsBulk = attribute.Bulk;
        IsOnlyForMaster = attribute.OnlyFromMaster;
        IsOfCaller = attribute.OfCaller;
        // Calls of the caller and bulk calls may go to one player even without ForNewcomers.
        IsToldAlone = IsOfCaller || IsBulk || attribute.ForNewcomers;
        m_invoker = MethodInvoker.Create(method);
        Type[] parameters = [.. method.GetParameters().Select(parameter => parameter.ParameterType)];
        // Only a Sender in last place counts. It is cut from the list, so a method (int, string,
        // Sender) accepts two arguments.
        m_takesSender = parameters.LastOrDefault() == typeof(Sender);
        m_parameters = m_takesSender ? parameters[..^1] : parameters;
    }

    internal string Name { get; }
    internal bool IsBulk { get; }
    internal bool IsOnlyForMaster { get; }
    internal bool IsOfCaller { get; }

    /// <summary>Whether it may be said to one player, and not to the others.</summary>
    internal bool IsToldAlone { get; }

    /// <summary>
    /// Threads that race may both run Find, but all get the one stored table. RoomClient keeps
    /// these instances in a set and compares them by reference.
    /// </summary>
    internal static Dictionary<string, RemoteMethod> Of(Type type) => s_methods.GetOrAdd(type, Find);

    /// <summary>Whether number and kinds of the arguments fit.</summary>
    internal bool Accepts(object?[] arguments)
    {
        if (arguments.Length != m_parameters.Length)
            return false;
        for (int i = 0; i < arguments.Length; i++)
        {
            Type wanted = m_parameters[i];
            // Nothing is converted: a long doesn't fit an int. Null fits reference types and
            // nullable values.
            bool fits = arguments[i] is { } value
                ? wanted.IsInstanceOfType(value)
                : !wanted.IsValueType || Nullable.GetUnderlyingType(wanted) is not null;
            if (!fits)
                return false;
        }
        return true;
    }

    internal void Invoke(Component target, object?[] arguments, Sender sender)
    {
        if (!Accepts(arguments))
            throw new ArgumentException($"The arguments of {Name} don't fit");
        m_invoker.Invoke(target, new Span<object?>(m_takesSender ? [.. arguments, sender] : [.. arguments]));
    }

    private static Dictionary<string, RemoteMethod> Find(Type type)
    {
        var methods = new Dictionary<string, RemoteMethod>();
        foreach (MethodInfo method in type.ComponentMethods())
            if (method.GetCustomAttribute<RemoteCallAttribute>() is { } attribute)
                methods.TryAdd(method.Name, new RemoteMethod(method, attribute));
        return methods;
    }
}
