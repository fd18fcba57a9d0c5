using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

internal sealed partial class RoomLogic
{
    private const int k_viewSize = 100;

    private readonly Dictionary<int, View> m_views = [];
    private readonly Shares m_shares = new(memory);
    private long m_lastSerial;

    private void Instantiate(Guest sender, WireReader reader)
    {
        int id = reader.Number();
        byte[] order = reader.Rest.ToArray();
        var kind = (ViewKind)reader.Byte();
        int parts = reader.Number();
        string template = reader.Text();
        if (id / Protocol.ViewsPerPlayer != sender.Number || m_views.ContainsKey(id) || kind > ViewKind.Lasting || parts < 0)
            throw new InvalidDataException($"View {id} is not to be had");
        // The master brings whole scenes.
        var load = new Load(1, order.Length + k_viewSize, sender == m_master ? 0 : parts);
        if ((kind == ViewKind.Lasting && !MayLast(sender, template)) || !m_shares.TryTake(sender.Share, load, IsAlone))
        {
            // Nobody is put out for it, and all can still tidy up.
            output.Send(sender.Peer, Lane.Ordered, m_answer.Begin(Message.Destroy).Number(id).ToArray());
            return;
        }
        var view = new View(id, ++m_lastSerial) { Owner = sender.Number, Kind = kind, Template = template, Order = order, Load = load, Share = sender.Share };
        m_views.Add(id, view);
        SendToAll(Announce(view), except: sender);
    }

    /// <summary>Whether a new object may stand as long as the room: only the master makes such, and one of each kind.</summary>
    private bool MayLast(Guest sender, string template) =>
        sender == m_master && !m_views.Values.Any(view => view.Kind == ViewKind.Lasting && view.Template == template);

    private WireWriter Announce(View view) =>
        m_answer.Begin(Message.Instantiate).Number(view.Id).Number(view.Owner).Bytes(view.Order);

    /// <summary>
    /// Removes an object if the sender may. What anybody may take over, anybody may also remove: that spares a race with the owner. What a leaver left behind
    /// is the master's to remove.
    /// </summary>
    private void Destroy(Guest sender, WireReader reader)
    {
        m_answer.Begin(Message.Destroy);
        int head = m_answer.Length;
        HashSet<View> stays = [];
        while (!reader.IsAtEnd)
        {
            int id = reader.Number();
            if (!m_views.TryGetValue(id, out View? view) || view.IsOfScene)
                continue;
            if (!MayDestroy(sender, view))
            {
                stays.Add(view);
                continue;
            }
            Forget(view);
            m_answer.Number(id);
        }
        if (m_answer.Length > head)
            SendToAll(m_answer, except: sender);
        // The sender was master a moment ago and has removed them already.
        Show(stays, sender);
    }

    private bool MayDestroy(Guest sender, View view) => view.Kind switch
    {
        ViewKind.Free => true,
        ViewKind.Fixed => view.Owner == sender.Number || (view.Owner == 0 && sender == m_master),
        _ => false,
    };

    private void DestroyAll(Guest sender)
    {
        if (sender != m_master)
            return;
        // Each by its name: what others make meanwhile stays, and what was on its way to the master goes too.
        RemoveAll(view => !view.IsOfScene && MayDestroy(sender, view));
    }

    private void RemoveAll(Predicate<View> isMeant)
    {
        m_answer.Begin(Message.Destroy);
        foreach (View view in m_views.Values)
            if (isMeant(view))
            {
                Forget(view);
                m_answer.Number(view.Id);
            }
        if (m_answer.Length > 1)
            SendToAll(m_answer);
    }

    /// <summary>
    /// Gives an object another owner. The sender names the one it knows. If somebody else was faster, or the view is not to be taken over, it learns who the
    /// owner is, and gets back the state that it may have changed meanwhile.
    /// </summary>
    private void ChangeOwner(Guest sender, int viewId, int knownOwner, int newOwner)
    {
        if (!m_views.TryGetValue(viewId, out View? view))
        {
            // Views of the scene stand on every peer from the start: the room knows only those that somebody has taken.
            if (viewId is <= 0 or >= Protocol.ViewsPerPlayer)
                return;
            view = new View(viewId, ++m_lastSerial) { Load = new Load(1, k_viewSize, 0), Share = sender.Share };
        }
        bool isFree = view.Kind == ViewKind.Free ? view.Owner == 0 || view.Owner == knownOwner : view.Owner == 0 && sender == m_master;
        if (!isFree || FindPlayer(newOwner) is null || !(m_views.ContainsKey(viewId) || m_shares.TryTake(sender.Share, view.Load, IsAlone)))
        {
            output.Send(sender.Peer, Lane.Ordered, AnnounceOwner(view).ToArray());
            if (view.Owner != sender.Number)
                ShowStates([view], sender);
            return;
        }
        m_views.TryAdd(viewId, view);
        (view.Owner, view.StateNumber, view.IsStateUnsure) = (newOwner, 0, true);
        SendToAll(AnnounceOwner(view));
    }

    private WireWriter AnnounceOwner(View view) => m_answer.Begin(Message.Owner).Number(view.Id).Number(view.Owner);

    private void AbandonViews(Guest leaver)
    {
        foreach (View view in m_views.Values)
        {
            if (view.Owner != leaver.Number)
                continue;
            view.Owner = 0;
            if (view.IsOfScene)
                Forget(view);
        }
    }

    /// <summary>Removes the bodies of those who have left. A master could keep them, and give them to newcomers as their own.</summary>
    private void RemovePeople() => RemoveAll(view => view is { Kind: ViewKind.Fixed, Owner: 0 });

    private void Forget(View view)
    {
        m_views.Remove(view.Id);
        m_shares.Return(view.Share, view.Load);
        m_shares.Return(view.StateShare, new Load(0, view.State.Length, 0));
    }

    /// <summary>Sends a newcomer everything that stands, in the order in which it was made, then its last known states.</summary>
    private void Replay(Guest newcomer)
    {
        View[] views = [.. m_views.Values.OrderBy(view => view.Serial)];
        foreach (View view in views)
            if (view is { IsOfScene: true, Owner: not 0 })
                output.Send(newcomer.Peer, Lane.Ordered, AnnounceOwner(view).ToArray());
        Show(views, newcomer);
    }

    private void Show(IReadOnlyCollection<View> views, Guest receiver)
    {
        foreach (View view in views)
            if (!view.IsOfScene)
                output.Send(receiver.Peer, Lane.Ordered, Announce(view).ToArray());
        ShowStates(views, receiver);
    }

    private sealed class View(int id, long serial)
    {
        internal int Id { get; } = id;
        internal long Serial { get; } = serial;
        internal int Owner { get; set; }
        internal ViewKind Kind { get; init; }
        internal string Template { get; init; } = "";

        /// <summary>How to make the object, as its maker sent it.</summary>
        internal byte[] Order { get; init; } = [];

        internal Load Load { get; init; }

        /// <summary>The share of the room in which the object counts: that of its maker.</summary>
        internal Share? Share { get; init; }

        internal byte[] State { get; set; } = [];

        /// <summary>What that player has of the room who sent the longest state, where it counts.</summary>
        internal Share? StateShare { get; set; }

        /// <summary>The number that its owner gave to the last of its states, which the relay keeps.</summary>
        internal int StateNumber { get; set; }

        /// <summary>Some may have missed it, or gone on changing it before they knew of a new owner.</summary>
        internal bool IsStateUnsure { get; set; }

        internal int StateLength { get; set; }
        internal bool IsOfScene => Id < Protocol.ViewsPerPlayer;
    }
}
