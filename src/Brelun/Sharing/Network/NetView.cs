namespace Brelun.Sharing;

/// <summary>
/// The network identity of an object. Up to eight of its components share one state message: a byte that says which
/// slots follow, then what each of them wrote.
/// </summary>
public sealed partial class NetView : RoomView, I_StateStream
{
    private readonly I_DataStreamComponent?[] m_dataStreams = new I_DataStreamComponent?[8];
    private SpawnData? m_debugSpawnData;

    /// <summary>Slots with a fixed owner; 4 to 7 are free.</summary>
    public static class ReservedDataStreams
    {
        public const int SOCKET_0_INTERACTIBLE = 0;
        public const int SOCKET_1_INPUTSOCKET = 1;
        public const int SOCKET_2_MOTIONVIEW = 2;
        public const int SOCKET_3_PHYSICSCOMPONENT = 3;
    }

    /// <summary>Owns the view, or is the master of a view that nobody owns.</summary>
    public bool IsMasterOfView() => IsMine || (Owner is null && NetManager.Instance.OrNull() is { IsMasterClient: true });

    public void AddDataStreamComponent(I_DataStreamComponent aComponent, int socketId)
    {
        if (!IsSocket(socketId))
            return;
        if (m_dataStreams[socketId] is not null)
        {
            Log.Error($"Data stream already in use!! Id: {socketId} comp: {aComponent}");
            return;
        }
        m_dataStreams[socketId] = aComponent;
        if (!Observed.Contains(this))
            Observed.Insert(0, this);
    }

    public void RemoveDataStreamObserver(I_DataStreamComponent aComponent, int socketId)
    {
        if (!IsSocket(socketId))
            return;
        if (m_dataStreams[socketId] != aComponent)
        {
            Log.Error(m_dataStreams[socketId] is null
                ? $"datastream id not being used! {socketId} comp: {aComponent}"
                : $"attempt to remove datastream but it did not belong to us!!!! id: {socketId} comp: {aComponent}");
            return;
        }
        m_dataStreams[socketId] = null;
        if (GetDataStreamCount() == 0)
            Observed.Remove(this);
    }

    /// <summary>Whether something uses the slot. Also true for a number that is no slot.</summary>
    public bool IsDataStreamInUse(int socketId) => !IsSocket(socketId) || m_dataStreams[socketId] is not null;

    public int GetDataStreamCount() => m_dataStreams.Count(component => component is not null);

    /// <summary>The occupied slots, each followed by a space.</summary>
    [Agreed]
    public string GetDataStreamLog() =>
        string.Concat(Enumerable.Range(0, m_dataStreams.Length).Where(id => m_dataStreams[id] is not null).Select(id => $"{id} "));

    public bool TransferOwnershipAllowed() => AllowsTakeover;

    /// <summary>Gives the view, and on request every view below it, to a player. A view without owner is free to take.</summary>
    public bool TransferOwnershipRequest(int newPlayerID, bool transferAllChildren)
    {
        if (!transferAllChildren)
            return TransferTo(newPlayerID, "network object ownership transfer is not takeover2: ");
        bool all = true;
        foreach (NetView view in SceneObject.GetAllBelow<NetView>(inactiveToo: true))
            all &= view.TransferTo(newPlayerID, "network object ownership transfer is not takeover: ");
        return all;
    }

    /// <summary>Makes the view the local player's, if possible. True when it is now.</summary>
    public bool TryTakeOver() =>
        (IsMine && Owner is not null) || TransferOwnershipRequest(PlayerManager.Instance.m_localPlayer!.GetID(), transferAllChildren: false);

    /// <summary>Has it taken back in the next frame whenever somebody takes it over while it is used here.</summary>
    internal void KeepWhile(Func<bool> isUsed)
    {
        OwnerChanged += () =>
        {
            if (Owner is { IsLocal: false } && isUsed())
                After(0, TakeBack);
        };

        void TakeBack()
        {
            if (IsMine || !isUsed())
                return;
            TransferOwnershipRequest(World.Room.LocalPlayer.Number, transferAllChildren: true);
            Get<I_Keeper>()?.InsistOnPlace();
        }
    }

    protected override void OnBeingRemoved()
    {
        World.Service<Handiwork>().WarnOf(this, Handiwork.DEED.REMOVED);
        SceneObject.Notify("OnBeingRemovedForAll");
    }

    protected override void OnParentRemoved() => Get<NetworkObject>()?.LeaveRemovedParent();

    /// <summary>The record that the object was made with.</summary>
    public SpawnData? GetSpawnData() =>
        InstantiationData.Length > 0 ? InstantiationData[0] as SpawnData : m_debugSpawnData;

    internal void SetFallbackSpawnData(SpawnData data) => m_debugSpawnData = data;

    void I_StateStream.Write(StateWriter stream)
    {
        int mask = 0;
        for (int i = 0; i < m_dataStreams.Length; i++)
            if (m_dataStreams[i].OrNull() is { } component && component.ReadyToWrite())
                mask |= 1 << i;
        if (mask == 0)
            return;
        stream.Write((byte)mask);
        for (int i = 0; i < m_dataStreams.Length; i++)
        {
            if ((mask & 1 << i) == 0)
                continue;
            int before = stream.Count;
            stream.BeginPart(i);
            m_dataStreams[i]!.OnDataStreamSerialize(stream);
            stream.EndPart();
            if (stream.Count == before)
                Log.Error($"Component: {m_dataStreams[i]} said it would write but it did not!!");
        }
    }

    void I_StateStream.Read(StateReader stream)
    {
        int mask = stream.ReadByte();
        // Somebody may take it over again and again while another one holds it.
        bool isKept = Owner is { } owner && Get<I_Keeper>()?.IsKeptFrom(owner.Number) == true;
        if (!isKept)
            World.Service<Handiwork>().WarnOf(this, Handiwork.DEED.MOVED);
        for (int i = 0; i < m_dataStreams.Length; i++)
        {
            if ((mask & 1 << i) == 0)
                continue;
            if (stream.BeginPart(i) && !isKept)
                m_dataStreams[i].OrNull()?.OnDataStreamSerialize(stream);
            stream.EndPart();
        }
    }

    private bool TransferTo(int playerNumber, string refusal)
    {
        if (!AllowsTakeover && Owner is not null)
        {
            Log.Error(refusal + SceneObject.Name);
            return false;
        }
        if (NetManager.Instance.FindPlayer(playerNumber) is not { } player)
            return false;
        if (player.IsLocal)
        {
            bool isNew = !IsMine;
            TakeOver();
            if (isNew)
                Get<Interactible>()?.ShareWhereItIs();
        }
        else
            GiveTo(player);
        return true;
    }

    private bool IsSocket(int socketId)
    {
        if (socketId >= 0 && socketId < m_dataStreams.Length)
            return true;
        Log.Error($"invalid socket id, it must be between 0 and 7. Id: {socketId}");
        return false;
    }
}
