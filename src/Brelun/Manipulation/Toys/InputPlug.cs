/*
 * Feeds a toy the axes and keys that it has registered, from the local controller where there is
 * one and otherwise from values received over the network. OnConnect ties the plug to a socket and
 * claims a stream slot; the toy then registers its inputs, and OnFrame refreshes the registered
 * keys. The stream carries values without codes, so writer and reader must have registered the
 * same inputs. OnDisconnect gives the slot back and forgets the registrations.
 */
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Manipulation;

/// <summary>
/// A player's controls, as the toy that they drive reads them. Other peers get what the toy uses through the player's
/// view: the axes, then the keys, in the order of their codes.
/// </summary>
[FrameOrder(FrameOrder.BodyParts)]
public sealed class InputPlug : Component, I_DataStreamComponent
{
    private readonly Axis[] m_axes = new Axis[(int)InputCodeAxis.COUNT];
    private readonly Key[] m_keys = new Key[(int)InputCodeKey.COUNT];
    private InputSocket? m_socketConnection;
    private NetView? m_myView;
    /// <summary>
    /// Set only when this plug itself took the slot, so that OnDisconnect doesn't remove a stream
    /// it never added.
    /// </summary>
    private bool m_ownsSlot;

    /// <summary>The player's controller, which only the player's own peer has.</summary>
    public AbstractInputController? m_localInput;

    public bool IsConnected() => m_socketConnection.IsAlive();
    [Agreed]
    public SceneObject? GetObjectConnectedTo() => m_socketConnection.OrNull()?.SceneObject;
    public Player? GetOwnerPlayer() => Get<Player>();

    public float GetAxis(InputCodeAxis anAxis)
    {
        // Remote holds the raw value, so the dead zone is applied here for local and remote input
        // alike. With a dead zone of 0.2, a raw 0.7 leaves 0.5 and gives 1.2 * 0.5 = 0.6, while
        // -0.1 gives 0.
        Axis axis = m_axes[(int)anAxis];
        float raw = m_localInput.OrNull()?.GetAxis(anAxis) ?? axis.Remote;
        float beyond = MathF.Abs(raw) - axis.DeadZone;
        return beyond <= 0 ? 0 : (axis.DeadZone + 1) * beyond * MathF.Sign(raw);
    }

    public bool GetKey(InputCodeKey aKey) => FindKey(aKey).IsHeld;

    /// <summary>
    /// Asking uses the press up: a second call answers false until the key goes down again. Presses
    /// are noted only in Process, which needs a local controller; the stream carries just the held
    /// state.
    /// </summary>
    public bool GetKeyPress(InputCodeKey aKey)
    {
        ref Key key = ref FindKey(aKey);
        bool isPressed = key.IsPressed;
        key.IsPressed = false;
        return isPressed;
    }

    /// <summary>Lets a key count as just let go.</summary>
    public void ClearKeyPress(InputCodeKey aKey)
    {
        // Without a controller the held state belongs to the stream, so it is left alone.
        if (!m_localInput.IsAlive())
            return;
        ref Key key = ref FindKey(aKey);
        (key.IsHeld, key.IsPressed, key.IgnoresNextProcess) = (false, false, true);
    }

    /// <summary>
    /// Replaces the whole entry, so registering again also sets Remote back to 0. The sign of the
    /// dead zone doesn't matter.
    /// </summary>
    public void RegisterAxisUse(InputCodeAxis anAxis, float deadZone) =>
        m_axes[(int)anAxis] = new Axis { IsUsed = true, DeadZone = MathF.Abs(deadZone) };

    public void RegisterKeyUse(InputCodeKey aKey) => m_keys[(int)aKey].IsUsed = true;

    public void ClearInputUse()
    {
        Array.Clear(m_axes);
        Array.Clear(m_keys);
    }

    public bool OnConnect(InputSocket socket)
    {
        // The first connection stays as it is; the caller learns from false that the new one was
        // refused.
        if (m_socketConnection.IsAlive())
        {
            Log.Error("Onconnect but i'm already connected");
            return false;
        }
        m_socketConnection = socket;
        const int slot = NetView.ReservedDataStreams.SOCKET_1_INPUTSOCKET;
        // If there is no view yet or the slot is taken, the plug still connects, but sends and
        // receives nothing through it.
        if (m_myView.IsAlive() && !m_myView.IsDataStreamInUse(slot))
        {
            m_myView.AddDataStreamComponent(this, slot);
            m_ownsSlot = true;
        }
        return true;
    }

    public void OnDisconnect()
    {
        m_socketConnection = null;
        if (m_ownsSlot)
            m_myView!.RemoveDataStreamObserver(this, NetView.ReservedDataStreams.SOCKET_1_INPUTSOCKET);
        m_ownsSlot = false;
        ClearInputUse();
    }

    /// <summary>
    /// Only asks the socket to let go; the plug's own state is reset in OnDisconnect.
    /// </summary>
    public void Disconnect()
    {
        if (m_socketConnection.OrNull() is { } socket)
            socket.Disconnect();
        else
            Log.Error("plug got disconnect and is not connected");
    }

    public bool ReadyToWrite() => Array.Exists(m_axes, axis => axis.IsUsed) || Array.Exists(m_keys, key => key.IsUsed);

    /// <summary>
    /// Needs the local controller as soon as an axis is in use. Axes go out raw, and the order must
    /// match the reader below.
    /// </summary>
    public void OnDataStreamSerialize(StateWriter stream)
    {
        for (int i = 0; i < m_axes.Length; i++)
            if (m_axes[i].IsUsed)
                stream.Write(m_localInput!.GetAxis((InputCodeAxis)i));
        foreach (Key key in m_keys)
            if (key.IsUsed)
                stream.Write(key.IsHeld);
    }

    public void OnDataStreamSerialize(StateReader stream)
    {
        // By reference, because a copy would lose the value that was read.
        foreach (ref Axis axis in m_axes.AsSpan())
            if (axis.IsUsed)
                axis.Remote = stream.ReadFloat();
        foreach (ref Key key in m_keys.AsSpan())
            if (key.IsUsed)
                key.IsHeld = stream.ReadBool();
    }

    protected override void OnCreated()
    {
        m_myView = Get<NetView>();
        // Goes on only for a view that belongs to another peer. With no view at all, the plug
        // counts as local and keeps its controller.
        if (m_myView.OrNull() is not { IsMine: false })
            return;
        m_localInput.OrNull()?.Destroy();
        m_localInput = null;
    }

    protected override void OnFrame()
    {
        if (!m_localInput.IsAlive())
            return;
        m_socketConnection.OrNull()?.Get<Interactible>()?.NotePlaceLeft();
        for (int i = 0; i < m_keys.Length; i++)
            if (m_keys[i].IsUsed)
                m_keys[i].Process(m_localInput, (InputCodeKey)i);
    }

    protected override void OnDestroyed() => m_socketConnection?.Disconnect();

    /// <summary>
    /// Hands out the array's own entry, so callers can change it. A key that isn't registered is
    /// logged but still returned, and reads as not held and not pressed.
    /// </summary>
    private ref Key FindKey(InputCodeKey aKey)
    {
        ref Key key = ref m_keys[(int)aKey];
        if (!key.IsUsed)
            Log.Error($"Not registered to listen for key {aKey}");
        return ref key;
    }

    private struct Axis
    {
        internal bool IsUsed;
        internal float DeadZone;

        /// <summary>The axis as the player's own peer sent it.</summary>
        internal float Remote;
    }

    private struct Key
    {
        internal bool IsUsed;
        internal bool IsHeld;

        /// <summary>The key went down. Stays until somebody asks or the key is let go.</summary>
        internal bool IsPressed;
        internal bool IgnoresNextProcess;

        internal void Process(AbstractInputController input, InputCodeKey code)
        {
            // After ClearKeyPress one frame is skipped, so the key stays let go for that frame
            // even if the finger is still on it.
            if (IgnoresNextProcess)
            {
                IgnoresNextProcess = false;
                return;
            }
            IsHeld = input.GetKey(code);
            // Going down wins over letting go, so a tap that does both within one frame still
            // counts as a press.
            IsPressed = input.GetKeyDown(code) || IsPressed && !input.GetKeyUp(code);
        }
    }
}
