using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    /// <summary>Most views of a room: more than any scene needs; a peer gone wild stops here.</summary>
    private const int k_maxViews = 50_000;

    private readonly Dictionary<int, RoomView> m_views = [];
    private int m_lastView;

    /// <summary>So many of the next objects stood before the local player came. All of them if a relay of an earlier version doesn't say.</summary>
    private int m_objectsFromBefore;

    /// <summary>Whether an object may be made here that somebody else has made. Asked with its owner, path and the data of the order.</summary>
    public Func<RoomPlayer?, string, object?[], bool>? Admits { get; set; }

    public RoomView? FindView(int viewId) => m_views.GetValueOrDefault(viewId).OrNull();

    /// <summary>
    /// Makes the object here and on every peer, now and for all who come later. Null when there is no such template, or no
    /// room.
    /// </summary>
    public SceneObject? Instantiate(string templatePath, Vector3 position, Quaternion rotation, params object?[] data)
    {
        data = AsList(data);
        if (!IsInRoom || m_world.Options.Templates.Find(templatePath) is not { } template)
        {
            Log.Error(IsInRoom ? $"There is no template {templatePath}" : $"Outside of a room nobody can make {templatePath}");
            return null;
        }
        return m_world.Instantiate(template, prepare: root =>
        {
            RoomView view = Prepare(root, position, rotation, NextViewId(), LocalPlayer, data);
            view.IsKnownFromStart = true;
            // Before any hook runs: what hooks send about the object must follow it.
            m_message.Begin(Message.Instantiate).Number(view.ViewId).Byte((byte)view.Kind).Number(PartsOf(root))
                .Text(templatePath).Vector(position).Quaternion(rotation);
            Values.Encode(data, m_message);
            Queue(m_message);
        });
    }

    /// <summary>Removes an object for all, with everything below it. Only its owner or the master may.</summary>
    public void Destroy(RoomView view)
    {
        if (!view.IsMine && !IsMaster)
        {
            Log.Error($"{view} belongs to somebody else");
            return;
        }
        m_message.Begin(Message.Destroy);
        foreach (RoomView doomed in view.SceneObject.GetAllBelow<RoomView>(inactiveToo: true))
            if (!doomed.IsOfScene && m_views.Remove(doomed.ViewId))
                m_message.Number(doomed.ViewId);
        if (IsInRoom && m_message.Length > 1)
            Queue(m_message);
        view.SceneObject.Destroy();
    }

    /// <summary>Removes every object that somebody made. In a room only the master may.</summary>
    public void DestroyAll()
    {
        if (!IsMaster)
        {
            Log.Error("Only the master clears the room");
            return;
        }
        // The relay names those that stood at its moment, and knows whether this is still the master.
        if (IsInRoom)
            Queue(m_message.Begin(Message.DestroyAll));
        else
            RemoveAllObjects();
    }

    internal void Register(RoomView view) => m_views[view.ViewId] = view;

    private void RemoveAllObjects()
    {
        foreach (RoomView view in m_views.Values.ToArray())
        {
            if (view.IsAlive() && view.IsOfScene)
                continue;
            m_views.Remove(view.ViewId);
            if (view.IsAlive())
                view.SceneObject.Destroy();
        }
    }

    private void InstantiateFor(WireReader reader)
    {
        bool isFromBefore = m_objectsFromBefore > 0;
        if (isFromBefore)
            m_objectsFromBefore--;
        int id = reader.Number();
        RoomPlayer? owner = FindPlayer(reader.Number());
        var kind = (ViewKind)reader.Byte();
        int parts = reader.Number();
        string path = reader.Text();
        Vector3 position = reader.Vector();
        Quaternion rotation = reader.Quaternion();
        if (Values.Decode(reader.Rest.ToArray()) is not object?[] data)
            throw new InvalidDataException("Instantiation data is no list");
        if (id < Protocol.ViewsPerPlayer || FindView(id) is not null || m_views.Count >= k_maxViews)
            throw new InvalidDataException($"View {id} can't be");
        if (m_world.Options.Templates.Find(path) is not { } template)
            throw new InvalidDataException($"There is no template {path}");
        if (Admits?.Invoke(owner, path, data) == false)
            throw new InvalidDataException($"{path} is not for player {owner?.Number}");
        m_world.Instantiate(template, prepare: root =>
        {
            if (root.Get<RoomView>()?.Kind != kind || PartsOf(root) > 2 * parts)
                throw new InvalidDataException($"{path} is not what player {owner?.Number} says");
            Prepare(root, position, rotation, id, owner, data).IsKnownFromStart = !isFromBefore;
        });
    }

    /// <summary>Makes a new object that of a player in the room. One without a view is refused: no room order makes it.</summary>
    private RoomView Prepare(SceneObject root, Vector3 position, Quaternion rotation, int id, RoomPlayer? owner, object?[] data)
    {
        root.Transform.SetPose(position, rotation);
        RoomView view = root.Get<RoomView>() ?? throw new InvalidDataException($"{root} has no view");
        view.ViewId = id;
        view.Owner = owner;
        view.InstantiationData = data;
        Register(view);
        return view;
    }

    private static int PartsOf(SceneObject root) => root.GetAllBelow<Component>(inactiveToo: true).Count;

    private void DestroyHere(WireReader reader)
    {
        List<RoomView> doomed = [];
        while (!reader.IsAtEnd)
        {
            int id = reader.Number();
            if (id < Protocol.ViewsPerPlayer)
                throw new InvalidDataException("Views of the scene stay");
            if (FindView(id) is { } view)
                doomed.Add(view);
        }
        // Others may have put more below them in the same moment.
        foreach (RoomView view in doomed.SelectMany(static view => view.SceneObject.GetAllBelow<RoomView>(inactiveToo: true)).Distinct().ToArray())
            view.OnBeingRemoved();
        doomed.ForEach(view => m_views.Remove(view.ViewId));
        foreach (RoomView view in doomed)
        {
            foreach (RoomView other in view.SceneObject.GetAllBelow<RoomView>(inactiveToo: true))
                if (!m_views.ContainsKey(other.ViewId))
                    continue;
                // Put there while the order was on its way: it ends too, and whoever gave the order doesn't know it.
                else if (other.IsMine || IsMaster)
                    Destroy(other);
                // Its owner removes it, or has taken it out: a newcomer may not have heard of that yet.
                else
                    other.OnParentRemoved();
            view.SceneObject.Destroy();
        }
    }

    private int NextViewId()
    {
        int id;
        do
        {
            m_lastView = (m_lastView + 1) % Protocol.ViewsPerPlayer;
            id = LocalPlayer.Number * Protocol.ViewsPerPlayer + m_lastView;
        }
        while (m_views.ContainsKey(id));
        return id;
    }

    /// <summary>Arguments as a list. A string[] handed over as the list is one argument.</summary>
    private static object?[] AsList(object?[]? arguments) =>
        arguments is null || arguments.GetType() != typeof(object[]) ? [arguments] : arguments;
}
