/*
 * Leads the page through three states: offline, connecting and online. While offline, a typed name
 * or an invitation ends in RoomChosen, which keeps room and server and asks the user; only a yes,
 * through NetworkConfirm, starts LookForServer. NetManager holds the truth about the connection,
 * and SetToInitialState draws the page from it, so it has to run after a change of state. OnFrame
 * notices when a search has ended, and m_isConnecting tells it that the page still shows one.
 */
using Platform.Text;

namespace Brelun.Menus;

/// <summary>Leads into a room with others, and back.</summary>
public sealed partial class MainMenuMultiplayerPage : UIPage3D, I_HasMainField, I_UiLayout<MainMenuMultiplayerPage>
{
    /// <summary>
    /// RoomChosen writes it together with m_pendingServer, so that a room is not paired with the
    /// server of an earlier invitation.
    /// </summary>
    private RoomDetails? m_pendingJoinRoom;

    /// <summary>The server of an invitation, until the user agrees.</summary>
    private string? m_pendingServer;

    /// <summary>The page says that it is connecting.</summary>
    private bool m_isConnecting;

    /// <summary>
    /// With the room content hidden, the code field is the one to type in. Online there is none,
    /// since the fields are disabled then.
    /// </summary>
    public UIInputTextField? MainField => !m_roomContent.IsActive ? m_codeField.m_field : Net.IsOnline ? null : m_roomField;

    private static NetManager Net => NetManager.Instance;
    /// <summary>
    /// The role follows from the address alone, so whoever sets ServerAddress also decides who is
    /// host.
    /// </summary>
    private static bool IsHost => Net.ServerAddress == NetManager.k_thisComputer;
    private static string Server => IsHost ? "this computer" : Net.ServerAddress;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetToInitialState();
        // A search goes on while the page is closed, as OnDisabled ends only the scan. This comes
        // after SetToInitialState, which would otherwise clear the connecting state again.
        if (Net.Sought is { } room)
            ShowConnecting(room);
    }

    protected override void OnDisabled() => StopScanningForCodes();

    protected override void OnFrame()
    {
        m_nameText.SetText(m_roomField.GetTextString().Length > 0 ? k_name : k_nameForExample);
        // The search is over, and SetToInitialState finds in Net how it ended. Without
        // m_isConnecting this would run in each offline frame and overwrite what is being typed as
        // server.
        if (m_isConnecting && Net.Sought is null)
            SetToInitialState();
    }

    /// <summary>Does what the one big button says: go online, stop looking, go offline.</summary>
    public void ButtonPressed()
    {
        // The order matters: a running search is stopped before anything else, and online the
        // button only asks about leaving. Invitations are tried before names, as their text would
        // otherwise be taken for the name of a room.
        if (Net.Sought is not null)
            NetworkCancel();
        else if (Net.IsOnline)
            Ask("Go Offline?", "Do you want to go Offline? <br>Your scene waits <br>for you");
        else if ((InvitationIn(m_roomField) ?? InvitationIn(m_serverField)) is { } invitation)
            TakeInvitation(invitation);
        else if (m_roomField.GetTextString().Trim() is { Length: > 0 } name)
            ChooseNamed(name);
        else if (QRCodeTrackingManager.Instance.IsDummyImplementation())
            RoomChosen(s_debugRoom);
        else
        {
            FloatingTextManager.Instance.Display("Type a name", m_roomField.Transform.Position);
            UIManager.Instance.ConnectKeyboardTo(m_roomField);
        }
    }

    /// <summary>
    /// The yes to both questions arrives here. Which one it answers is told by Net.IsOnline at the
    /// moment of the answer.
    /// </summary>
    public void NetworkConfirm()
    {
        if (Net.IsOnline)
            Net.GoOffline();
        else if (m_pendingJoinRoom is { } room)
            LookForServer(room);
        else
            Log.Error("pending join room was null!");
    }

    /// <summary>
    /// Answers a no, but also serves Stop and Back. The page is drawn last, when the search has
    /// been stopped and the pending room is gone.
    /// </summary>
    public void NetworkCancel()
    {
        Net.StopLooking();
        StopScanningForCodes();
        m_pendingJoinRoom = null;
        SetToInitialState();
    }

    /// <summary>
    /// A name of exactly k_longestName characters still passes; with one more no question is asked.
    /// </summary>
    private void ChooseNamed(string name)
    {
        if (name.Length > RoomDetails.k_longestName)
            m_roomField.Demand("Type a shorter name");
        else
            RoomChosen(RoomDetails.Named(name));
    }

    /// <summary>
    /// Without a server, the question names no place and LookForServer keeps the address that Net
    /// has.
    /// </summary>
    private void RoomChosen(RoomDetails room, string? server = null)
    {
        (m_pendingJoinRoom, m_pendingServer) = (room, server);
        string place = server is null ? "" : $"<br>at {server.AsLetters()}";
        Ask("Go Online?", $"Joining room:<br>{room.title.AsLetters()}{place}<br><br>Your scene stays<br>here until you are back");
    }

    private void Ask(string title, string question)
    {
        UIManager ui = UIManager.Instance;
        // Without a local player nothing is asked, and the room just stays pending.
        PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
            title, question, "Yes", "No", ui.m_confirmIconPrefab, ui.m_cancelIconPrefab, NetworkConfirm, NetworkCancel);
    }

    private void OnServerTyped()
    {
        // An invitation is no address. TakePasted or ButtonPressed takes it, while going on here
        // would store its whole text as the server.
        if (InvitationIn(m_serverField) is not null)
            return;
        string server = m_serverField.GetTextString().Trim();
        // Empty stands for this computer, the same way as SetToInitialState shows it.
        Net.ServerAddress = server.Length > 0 ? server : NetManager.k_thisComputer;
        m_hostButton.SetInteractionEnabled(!IsHost);
    }

    /// <summary>Makes this computer the server. That of an invitation would stay chosen, also for who wants to invite others himself.</summary>
    private void BeHost()
    {
        Net.ServerAddress = NetManager.k_thisComputer;
        // A failure left here would be shown again by the next line.
        Net.Missed = null;
        SetToInitialState();
    }

    private void LookForServer(RoomDetails room)
    {
        // Also for the services of the room, when nobody has chosen a server.
        Net.ServerAddress = m_pendingServer ?? Net.ServerAddress;
        Net.LookFor(room);
        // The address is set by now, which decides between the words "Opening" and "Looking for".
        ShowConnecting(room);
    }

    private void ShowConnecting(RoomDetails room)
    {
        m_isConnecting = true;
        string name = room.title.AsLetters();
        ShowState("Connecting...", "Stop", Icons.Close,
            IsHost ? $"Opening {name}<br>on this computer" : $"Looking for {name}<br>at {Server.AsLetters()}");
        EnableFields(false);
    }

    private void SetToInitialState()
    {
        m_isConnecting = false;
        m_fetchingDetails = false;
        ShowScanning(false);
        EnableFields(!Net.IsOnline);
        m_homeContent.SetActive(!Net.IsOnline);
        m_invitationContent.SetActive(Net.IsOnline);
        if (Net.IsOnline)
        {
            ShowState("Online", "Go<br>Offline", Icons.Home);
            // Online, the room and server fields are filled by ShowInvitation, so the offline
            // texts below must not follow.
            ShowInvitation();
            return;
        }
        ShowState("Offline", "Go<br>Online", Icons.Multiplayer, IsHost
            ? "Leave Server empty to be the host.<br>In the room you find an invitation for your friends."
            : "Your room opens on that server.<br>The button beside Server makes you the host.");
        m_serverField.SetTextString(IsHost ? "" : Net.ServerAddress);
        // A name already typed is kept. An empty field gets the room that was missed, or else the
        // latest one, so that trying again takes one press.
        if (m_roomField.GetTextString().Length == 0)
            m_roomField.SetTextString(Net.Missed?.Room.title ?? Net.LatestRoom);
        // This pattern does not match null, so without a missed room the note stays. It must come
        // after ShowState, which hides the error plate.
        if (Net.Missed is var (_, reason))
            ShowFailure(reason);
    }

    private void EnableFields(bool areOn)
    {
        m_roomField.SetInteractionEnabled(areOn);
        m_serverField.SetInteractionEnabled(areOn);
        m_invitationField.SetInteractionEnabled(areOn);
        // A host has nothing to gain from this button, so it stays off for him even when the
        // fields are on.
        m_hostButton.SetInteractionEnabled(areOn && !IsHost);
    }

    private void ShowState(string status, string button, string icon, string note = "")
    {
        m_statusText.SetText($"Status: {status}");
        m_theButton.SetLabel(icon, button);
        m_noteText.SetText(note);
        ShowNote(isError: false);
    }

    private void ShowFailure(RoomFailure reason)
    {
        // The case for the host must stand before the general one for the same reason, which would
        // otherwise catch it and advise him to become what he is.
        m_errorText.SetText(reason switch
        {
            RoomFailure.ServerUnreachable when IsHost => "Nobody answers at this computer.<br>Its rooms can't be opened.",
            RoomFailure.ServerUnreachable => $"Nobody answers at {Server.AsLetters()}.<br>Leave Server empty to be the host.",
            RoomFailure.HostLeft => $"{NetManager.Explain(reason)}<br>Nothing that was in it is lost.",
            _ => NetManager.Explain(reason),
        });
        ShowNote(isError: true);
    }

    /// <summary>
    /// Plate and note take turns: one is switched on as the other goes off.
    /// </summary>
    private void ShowNote(bool isError)
    {
        m_errorPlate.SetActive(isError);
        m_noteText.SceneObject.Parent!.SetActive(!isError);
    }
}
