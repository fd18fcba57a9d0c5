using System.Reflection;
using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Brelun.Tests.Sharing;

/// <summary>Random messages that make sense one by one: calls that exist, with fitting values, for objects that are there.</summary>
internal sealed class Nonsense(World world, Random random)
{
    private static readonly string[] s_keys = [.. typeof(NetworkObject).Assembly.GetTypes()
        .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
        .Where(field => field is { IsLiteral: true, FieldType.Name: "String" }).Select(field => (string)field.GetRawConstantValue()!)
        .Where(key => key.Length is > 1 and < 12).Distinct()];

    private int m_lastView = 10_000;

    internal (Lane, WireWriter) Next() => random.Next(20) switch
    {
        < 15 => Call(),
        < 17 => (Lane.Ordered, Instantiate()),
        17 => (Lane.Ordered, State()),
        18 => (Lane.Ordered, new WireWriter().Begin(Message.Destroy).Number(AnyFixed().ViewId)),
        _ => (Lane.Ordered, new WireWriter().Begin(Message.Owner).Number(AnyFixed().ViewId).Number(random.Next(4)).Number(random.Next(4))),
    };

    private NetView AnyView()
    {
        List<NetView> views = world.FindAll<NetView>();
        return views[random.Next(views.Count)];
    }

    private NetView AnyFixed()
    {
        List<NetView> views = world.FindAll<NetView>().FindAll(view => !view.AllowsTakeover);
        return views[random.Next(views.Count)];
    }

    private (Lane, WireWriter) Call()
    {
        NetView view = AnyView();
        MethodInfo[] methods = [.. view.SceneObject.GetAll<Component>().SelectMany(component => CallsOf(component.GetType()))];
        if (methods.Length == 0)
            return Next();
        MethodInfo method = methods[random.Next(methods.Length)];
        WireWriter call = new WireWriter().Begin(Message.Call).Number(view.ViewId).Byte((byte)CallTarget.Others).Text(method.Name);
        world.Room.Values.Encode(method.GetParameters().Select(parameter => parameter.ParameterType).Where(type => type != typeof(Sender)).Select(Value).ToArray(), call);
        return (method.GetCustomAttribute<RemoteCallAttribute>()!.Bulk ? Lane.Bulk : Lane.Ordered, call);
    }

    private static IEnumerable<MethodInfo> CallsOf(Type type)
    {
        for (Type? level = type; level is not null; level = level.BaseType)
            foreach (MethodInfo method in level.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (method.GetCustomAttribute<RemoteCallAttribute>() is not null)
                    yield return method;
    }

    private WireWriter Instantiate()
    {
        using World.Visit visit = world.Enter();
        var type = (ItemType)random.Next(4);
        List<ItemBase> items = ItemSystemUtility.GetAllTypeItems<ItemBase>(type);
        ItemBase? item = items.Count == 0 ? null : items[random.Next(items.Count)];
        WireWriter order = new WireWriter().Begin(Message.Instantiate).Number(world.Room.LocalPlayer.Number * Protocol.ViewsPerPlayer + m_lastView++)
            .Byte((byte)random.Next(3)).Number(random.Next(200)).Text(item?.resourcePath + item?.itemPrefab?.Name)
            .Vector((Vector3)Value(typeof(Vector3))!).Quaternion(Quaternion.Identity);
        world.Room.Values.Encode(new object?[] { new SpawnData { itemId = item?.itemID ?? 0, itemType = (int)type, parentViewId = AnyView().ViewId } }, order);
        return order;
    }

    private WireWriter State()
    {
        var state = new byte[random.Next(200)];
        random.NextBytes(state);
        WireWriter message = new WireWriter().Begin(Message.State).Number(AnyView().ViewId).Number(random.Next(1000)).Number(random.Next(100_000));
        int contents = message.BeginLength();
        message.Bytes(state).EndLength(contents);
        return message;
    }

    private object? Value(Type type)
    {
        if (type == typeof(int))
            return random.Next(3) == 0 ? AnyView().ViewId : random.Next(-2, 20);
        if (type == typeof(long))
            return random.NextInt64();
        if (type == typeof(float))
            return MathF.Pow(10, random.Next(-12, 12));
        if (type == typeof(bool))
            return random.Next(2) == 0;
        if (type == typeof(string))
            return random.Next(2) == 0 ? $"Player{random.Next(4)}" : new string('x', random.Next(5000));
        if (type == typeof(Vector3))
            return new Vector3(random.Next(-3, 3), random.Next(3), random.Next(-3, 3)) * MathF.Pow(10, random.Next(8) == 0 ? random.Next(20) : 0);
        if (type == typeof(Quaternion))
            return Quaternion.CreateFromYawPitchRoll(random.Next(6), random.Next(6), 0);
        if (type == typeof(byte[]))
            return new byte[random.Next(200_000)];
        if (type == typeof(int[]))
            return new[] { random.Next(12), random.Next(12) };
        if (type == typeof(string[]))
            return new[] { "B:x", new string('y', random.Next(1000)) };
        if (type == typeof(PropertyTable))
            return new PropertyTable { [random.Next(10) == 0 ? $"key{random.Next()}" : s_keys[random.Next(s_keys.Length)]] = AnyValue() };
        return null;
    }

    private object? AnyValue()
    {
        Type[] types = [typeof(int), typeof(long), typeof(float), typeof(bool), typeof(string), typeof(Vector3), typeof(Quaternion), typeof(byte[]),
            typeof(string[]), typeof(PropertyTable), typeof(object)];
        return Value(types[random.Next(types.Length)]);
    }
}
