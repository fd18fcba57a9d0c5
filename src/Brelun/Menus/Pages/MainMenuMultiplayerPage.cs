using Platform.Rooms;
using Platform.Text;

namespace Brelun.Menus;

/// <summary>
/// Leads into a room with others, and back. One's own room is only left once the server has answered, and its scene waits
/// there.
/// </summary>
public sealed partial class MainMenuMultiplayerPage : UIPage3D, I_UiLayout<MainMenuMultiplayerPage>
{
    private const int k_longestName = 60;

    private RoomDetails? m_pendingJoinRoom;
    private ServerCall? m_serverCall;

    private static NetManager Net => NetManager.Instance;
    private static string Server => Net.ServerAddress == NetManager.k_thisComputer ? "this computer" : Net.ServerAddress;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetToInitialState();
    }

    protected override void OnDisabled()
    {
        StopLooking();
        StopScanningForCodes();
    }

    protected override void OnFrame()
    {
        if (m_serverCall is not { } call)
            return;
        call.Poll();
        if (call.Answer is not { } answer)
            return;
        StopLooking();
        if (answer == RoomFailure.None)
            Net.ConnectToOnlineRoom(m_pendingJoinRoom!.Value);
        SetToInitialState();
        if (answer != RoomFailure.None)
            ShowFailure(answer);
    }

    /// <summary>The one big button: go online, stop looking, go offline.</summary>
    public void ButtonPressed()
    {
        if (m_serverCall is not null)
            NetworkCancel();
        else if (Net.IsOnline)
            Ask("Go Offline?", "Do you want to go Offline? <br>Your scene waits <br>for you");
        else if (m_roomField.GetTextString().Trim() is { Length: > 0 } name)
            RoomChosen(RoomDetails.Named(name));
        else if (QRCodeTrackingManager.Instance.IsDummyImplementation())
            RoomChosen(s_debugRoom);
        else
        {
            FloatingTextManager.Instance.Display("Type a name", m_roomField.Transform.Position);
            UIManager.Instance.ConnectKeyboardTo(m_roomField);
        }
    }

    public void NetworkConfirm()
    {
        if (Net.IsOnline)
            Net.GoOffline();
        else if (m_pendingJoinRoom is null)
            Log.Error("pending join room was null!");
        else
            LookForServer();
    }

    public void NetworkCancel()
    {
        StopLooking();
        StopScanningForCodes();
        m_pendingJoinRoom = null;
        SetToInitialState();
    }

    private void RoomChosen(RoomDetails room)
    {
        m_pendingJoinRoom = room;
        Ask("Go Online?", $"Joining room:<br>{room.title.AsLetters()}<br><br>Your scene waits <br>for you");
    }

    private void Ask(string title, string question)
    {
        UIManager ui = UIManager.Instance;
        PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
            title, question, "Yes", "No", ui.m_confirmIconPrefab, ui.m_cancelIconPrefab, NetworkConfirm, NetworkCancel);
    }

    private void OnServerTyped()
    {
        string server = m_serverField.GetTextString().Trim();
        Net.ServerAddress = server.Length > 0 ? server : NetManager.k_thisComputer;
    }

    private void LookForServer()
    {
        Net.Missed = null;
        // Also for the services of the room, when nobody has chosen a server.
        Net.ServerAddress = Net.ServerAddress;
        m_serverCall = new ServerCall(World, Net.ServerAddress);
        ShowState("Connecting...", "Stop", Icons.Close, $"Looking for {m_pendingJoinRoom!.Value.title.AsLetters()}<br>at {Server}");
        m_roomField.SetInteractionEnabled(false);
        m_serverField.SetInteractionEnabled(false);
        m_codeButton.SetInteractionEnabled(false);
    }

    private void StopLooking()
    {
        m_serverCall?.Dispose();
        m_serverCall = null;
    }

    private void SetToInitialState()
    {
        m_fetchingDetails = false;
        ShowScanning(false);
        bool isOnline = Net.IsOnline;
        if (isOnline)
            ShowState("Online", "Go<br>Offline", Icons.Home, "Whoever types the same name meets you here.<br>Your own scene waits for you at home.");
        else
            ShowState("Offline", "Go<br>Online", Icons.Multiplayer, "Whoever types the same name meets you there.<br>Your scene waits for you here.");
        if (isOnline)
            m_roomField.SetTextString(Net.Room.title);
        m_serverField.SetTextString(Net.ServerAddress == NetManager.k_thisComputer ? "" : Net.ServerAddress);
        m_serverContent.SetActive(!isOnline);
        m_roomField.SetInteractionEnabled(!isOnline);
        m_serverField.SetInteractionEnabled(!isOnline);
        m_codeButton.SetInteractionEnabled(!isOnline);
        if (Net.Missed is { } missed)
        {
            if (m_roomField.GetTextString().Length == 0)
                m_roomField.SetTextString(missed.Room.title);
            ShowFailure(missed.Reason);
        }
    }

    private void ShowState(string status, string button, string icon, string note)
    {
        m_statusText.SetText($"Status: {status}");
        m_theButton.SetLabel(icon, button);
        m_noteText.SetText(note);
        ShowNote(isError: false);
    }

    private void ShowFailure(RoomFailure reason)
    {
        m_errorText.SetText(reason == RoomFailure.ServerUnreachable
            ? $"Nobody answers at {Server}.<br>Start a server there with<br>./run rooms"
            : NetManager.Explain(reason));
        ShowNote(isError: true);
    }

    private void ShowNote(bool isError)
    {
        m_errorPlate.SetActive(isError);
        m_noteText.SceneObject.Parent!.SetActive(!isError);
    }
}
