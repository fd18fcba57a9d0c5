/*
 * Reflects on a component class once and keeps the result for all worlds: a mask of its hooks, its
 * frame order and a delegate for each notice. Of answers from the shared table, and Make fills it
 * under a lock on the first request. Component.Run and HookList.Add test the mask, and
 * Component.Notify finds its handler by name.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Platform.Scene;

/// <summary>
/// FindHooks parses method names into these members, so each must equal the method's name without
/// its "On". The values are single bits: a class with OnStart and OnFrame gets 4 + 16 = 20.
/// </summary>
[Flags]
internal enum Hooks
{
    None = 0,
    Created = 1,
    Enabled = 2,
    Start = 4,
    PhysicsStep = 8,
    Frame = 16,
    LateFrame = 32,
    Disabled = 64,
    Destroyed = 128,
}

/// <summary>What is found out once about a type of component: its overridden hooks, order and notices.</summary>
internal sealed class ComponentType
{
    // Facts about types, the same for every world.
    private static readonly ConcurrentDictionary<Type, ComponentType> s_types = new();
    private static int s_count;

    private ComponentType(Type type)
    {
        Clr = type;
        Id = Interlocked.Increment(ref s_count) - 1;
        Order = type.GetCustomAttribute<FrameOrderAttribute>()?.Order ?? 0;
        Hooks = FindHooks(type);
        Notices = FindNotices(type);
    }

    internal Type Clr { get; }
    internal int Id { get; }
    internal int Order { get; }
    internal Hooks Hooks { get; }
    internal Dictionary<string, Action<Component, object?>> Notices { get; }

    internal static ComponentType Of(Type type) => s_types.TryGetValue(type, out ComponentType? known) ? known : Make(type);

    private static ComponentType Make(Type type)
    {
        // Two threads can both miss in Of; the second finds the finished entry here. When the
        // constructor throws, nothing is stored and the next request tries again.
        lock (s_types)
            return s_types.TryGetValue(type, out ComponentType? known) ? known : s_types[type] = new ComponentType(type);
    }

    private static Hooks FindHooks(Type type)
    {
        Hooks found = Hooks.None;
        foreach (MethodInfo method in type.ComponentMethods())
            if (method.IsVirtual && method.Name.StartsWith("On") && Enum.TryParse(method.Name.AsSpan(2), out Hooks hook) && method.GetParameters().Length == 0)
                found |= hook;
        return found;
    }

    private static Dictionary<string, Action<Component, object?>> FindNotices(Type type)
    {
        var notices = new Dictionary<string, Action<Component, object?>>();
        // TryAdd keeps the first method of a name and drops later ones, though Bind has checked
        // those too.
        foreach (MethodInfo method in type.ComponentMethods())
            if (method.GetCustomAttribute<NoticeAttribute>() is not null)
                notices.TryAdd(method.Name, Bind(method));
        return notices;
    }

    private static Action<Component, object?> Bind(MethodInfo method)
    {
        ParameterInfo[] parameters = method.GetParameters();
        string binder = parameters.Length switch
        {
            0 => nameof(BindPlain),
            1 => nameof(BindOne),
            _ => throw new InvalidOperationException($"{method.DeclaringType}.{method.Name}: a notice has one argument at most"),
        };
        // The owner comes first, then the argument's type if there is one, to match the binder's
        // type parameters: a notice Hit(int) on a class Door gives BindOne with Door and int.
        Type[] types = [method.DeclaringType!, .. parameters.Select(p => p.ParameterType)];
        return (Action<Component, object?>)typeof(ComponentType).GetMethod(binder, BindingFlags.Static | BindingFlags.NonPublic)!
            .MakeGenericMethod(types).Invoke(null, [method])!;
    }

    private static Action<Component, object?> BindPlain<TOwner>(MethodInfo method) where TOwner : Component
    {
        var call = method.CreateDelegate<Action<TOwner>>();
        return (owner, _) => call((TOwner)owner);
    }

    private static Action<Component, object?> BindOne<TOwner, TArgument>(MethodInfo method) where TOwner : Component
    {
        var call = method.CreateDelegate<Action<TOwner, TArgument>>();
        // The cast also unboxes, so an argument of the wrong type throws here, and
        // Component.Notify logs it.
        return (owner, argument) => call((TOwner)owner, (TArgument)argument!);
    }
}
