namespace Platform.Rooms;

/// <summary>Makes an object the same one on every peer: its id, its owner, its remote calls and its periodic state.</summary>
public abstract class RoomView : Component
{
    /// <summary>Equal on every peer. Views that are part of the scene have fixed ids and no owner.</summary>
    public int ViewId { get; internal set; }

    public RoomPlayer? Owner { get; internal set; }

    /// <summary>False for a view without owner.</summary>
    public bool IsMine => Owner is { IsLocal: true };

    /// <summary>Whether any player may take it over.</summary>
    public bool AllowsTakeover { get; set; } = true;

    /// <summary>What came along with the order to make the object; set before any hook runs.</summary>
    public object?[] InstantiationData { get; internal set; } = [];

    /// <summary>Parts of the state message, read in the order in which they were written.</summary>
    public List<I_StateStream> Observed { get; } = [];

    /// <summary>Gives a view that belongs to the scene its fixed id, before its hooks run.</summary>
    public void SetSceneViewId(int id) => ViewId = id;

    public void Call(string method, To to, params object?[] arguments) { }
    public void Call(string method, RoomPlayer player, params object?[] arguments) { }

    /// <summary>Counts at once here, and is undone if the relay decides otherwise.</summary>
    public void TakeOver() { }

    /// <summary>Counts when the relay announces it.</summary>
    public void GiveTo(RoomPlayer player) { }
}

/// <summary>Continuous state of a view: its owner writes it up to 30 times a second, the others read it.</summary>
public interface I_StateStream
{
    void Write(StateWriter writer);
    void Read(StateReader reader);
}

public sealed partial class StateWriter
{
    /// <summary>Nothing is sent when nothing was written.</summary>
    public int Count { get; private set; }

    /// <summary>What is written now must not be lost on the way.</summary>
    public void MustArrive() { }

    public void Write(bool value) => Count++;
    public void Write(byte value) => Count++;
    public void Write(int value) => Count++;
    public void Write(float value) => Count++;
    public void Write(Vector3 value) => Count++;
    public void Write(Quaternion value) => Count++;
}

public sealed partial class StateReader
{
    public bool ReadBool() => false;
    public byte ReadByte() => 0;
    public int ReadInt() => 0;
    public float ReadFloat() => 0;
    public Vector3 ReadVector3() => default;
    public Quaternion ReadQuaternion() => Quaternion.Identity;
}
