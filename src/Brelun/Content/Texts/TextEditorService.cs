/*
 * Runs an edit from ConnectToService to DisconnectFromService and passes the panel's values to the
 * one text being edited. Connecting makes the panel, finds or spawns the text, and then
 * StartEditing locks it and fills the panel. Changes that affect the size of the letters go
 * through Resize, which also keeps the text in place; colours, material and collider go straight
 * to the text. All of them do nothing while no text is edited, and the getters then give defaults.
 * Disconnecting forgets the text first and then releases or removes it.
 */
using Brelun.Physics;
using static Brelun.Services.ServiceManager;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>Edits one text at a time, which stands still meanwhile.</summary>
public sealed partial class TextEditorService : Component, I_ServiceProvider
{
    /// <summary>Millimetres of a metre: the panel shows them.</summary>
    private const float k_millimetres = 1000;

    private TextEditorControlPanel m_editPanel = null!;
    /// <summary>
    /// Null between edits. It can also still refer to a text that is gone, so it is read through
    /// OrNull or IsAlive.
    /// </summary>
    private TextNetworkObject? m_labelBeingEdited;

    private readonly Stillness m_stillness = new();

    /// <summary>Where a text that was made just now finds its place.</summary>
    private NewTextPlace? m_placeOfNew;

    public int GetServiceID() => (int)SERVICE_IDS.TEXT_EDIT;
    public ServiceMetaData GetServiceMetadata() => new("Edit<br>Text", m_serviceIcon, "Change its words and its look");
    public Template GetCreateNewApplicationPrefab() => m_createNewTextPrefab;
    /// <summary>
    /// The shift binds tighter than the &amp;, so this tests a single bit: an operation numbered 3
    /// would need the 8 in the mask.
    /// </summary>
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & 1 << (int)Beacon.SUPPORTED_OPERATIONS.EDIT_LABEL) != 0;
    public bool IsAlwaysOn() => false;
    public bool IsConnected() => false;
    public SceneObject GetSceneObject() => SceneObject;
    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    /// <summary>
    /// Without a parameter a new item is spawned; with one, that object's text is edited, even if
    /// isNewItem is set. If neither gives a text, the service quits before any edit has begun.
    /// </summary>
    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        // Comes first because everything below needs the panel, and the panel's callbacks need
        // their owner.
        UIManager.Instance.MakeOnDemand(ref m_editPanel, TextEditorControlPanel.Template, panel => panel.SetOwner(this));
        BeaconTrackerManager.Instance.SetToCustomTrackerMode(m_editModeInterfacePrefab, null);
        BeaconTrackerManager.Instance.ShowEditModeCHUI();
        MainMenuManager.Instance.SetBeaconContextMenuLender(EditModeBeaconContextMenuLender.Instance.OrNull());
        MainMenuManager.Instance.SetCurrentMainMenu(m_editPanel.SceneObject);
        if (parameter is not null)
            MainMenuManager.Instance.KeepInSight(parameter);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: false);
        bool isNew = isNewItem && parameter is null;
        TextNetworkObject? text = isNew ? SpawnText() : parameter?.Get<TextNetworkObject>();
        if (text is null)
        {
            QuitServiceRequest();
            return;
        }
        // A new text has no letters to point at yet. SetText turns the pointer on with the first
        // change.
        m_editPanel.ShouldShowLaserPointer(!isNew);
        StartEditing(text);
        // Made after the spawn, because it remembers the pose the text has now and leaves the text
        // alone once that differs. Null for an existing text, which also drops the helper of an
        // earlier edit.
        m_placeOfNew = isNew ? new NewTextPlace(text, m_editPanel) : null;
        if (isNew)
            m_editPanel.BeginTyping();
    }

    public void DisconnectFromService()
    {
        m_editPanel.OrNull()?.EndTyping();
        TextNetworkObject? text = m_labelBeingEdited.OrNull();
        // Cleared before StopEditing, which may remove the text: OnFrame would otherwise find a
        // dead text still held and ask to quit again.
        m_labelBeingEdited = null;
        if (text is not null)
            StopEditing(text);
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not null)
            BeaconTrackerManager.Instance.SetToEditMode();
    }

    public void SetText(string text)
    {
        // Equal text would cost a rebuild for nothing, and the field may report one text more than
        // once.
        if (text == GetText())
            return;
        Resize(label => label.SetText(text));
        m_editPanel.ShouldShowLaserPointer(true);
    }

    public string GetText() => m_labelBeingEdited.OrNull()?.GetText() ?? "";
    public void SetSize(float millimetres) => Resize(label => label.SetSize(millimetres / k_millimetres));
    public float GetSize() => (m_labelBeingEdited.OrNull()?.GetSize() ?? m_defaultSize) * k_millimetres;
    public void SetDepth(float millimetres) => Resize(label => label.SetDepth(millimetres / k_millimetres));
    public float GetDepth() => (m_labelBeingEdited.OrNull()?.GetDepth() ?? m_defaultDepth) * k_millimetres;
    public void SetFont(int fontId) => Resize(label => label.SetFont(fontId));
    public int GetFontId() => m_labelBeingEdited.OrNull()?.GetFontId() ?? m_defaultFont;
    public void SetFrontColor(Colour colour) => m_labelBeingEdited.OrNull()?.SetFrontColor(colour);
    public Colour GetFrontColor() => m_labelBeingEdited.OrNull()?.GetFrontColor() ?? m_defaultFrontColor;
    public void SetSideColor(Colour colour) => m_labelBeingEdited.OrNull()?.SetSideColor(colour);
    public Colour GetSideColor() => m_labelBeingEdited.OrNull()?.GetSideColor() ?? m_defaultSideColor;
    public void SetMaterial(int index) => m_labelBeingEdited.OrNull()?.SetMaterialIdx(index);
    public int GetMaterial() => m_labelBeingEdited.OrNull()?.GetMaterialIdx() ?? m_defaultMaterialIndex;
    public void ChangeCollisionMode(Mode mode) => m_labelBeingEdited.OrNull()?.LocalSetCollisionMode(mode);
    public Mode GetCollisionMode() => m_labelBeingEdited.OrNull()?.GetCollisionMode() ?? Mode.BasicBox;
    public Vector3 GetEditObjectPosition() => m_labelBeingEdited.OrNull()?.Transform.Position ?? Vector3.Zero;

    /// <summary>
    /// Falls back to the text's position when it has no interactible, and to zero when there is no
    /// text.
    /// </summary>
    internal Vector3 GetNearestPoint(Vector3 from) => m_labelBeingEdited.OrNull()?.GetInteractible()?.GetNearestPoint(from) ?? GetEditObjectPosition();

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    /// <summary>Keeps the text still, and ends the edit when somebody else has taken it away.</summary>
    protected override void OnFrame()
    {
        // Held but no longer alive means that the text vanished during the edit. Null is neither,
        // so nothing happens between edits.
        if (m_labelBeingEdited.IsAlive())
            m_stillness.Keep(m_labelBeingEdited.SceneObject);
        else if (m_labelBeingEdited.IsHeld())
            QuitServiceRequest();
    }

    /// <summary>Changes the letters. What stands on something grows upwards, and not into that.</summary>
    private void Resize(Action<TextNetworkObject> change)
    {
        const float touch = 0.005f;
        if (m_labelBeingEdited.OrNull() is not { } label)
            return;
        // Place and measure are taken before the change, as both are compared with what comes
        // after it.
        Vector3 place = label.Transform.Position;
        HeldThing before = Measure();
        // Looks 5 mm down for something solid other than the text itself. A text that is not solid
        // never counts as standing.
        bool stands = before.IsSolid && before.Cast(place, -Vector3.UnitY, touch, Layers.k_solid, Aim.AtOthersThan(label.SceneObject)) is not null;
        change(label);
        // May move a new text to where it can be seen. The position then differs from the old one,
        // and the lift below is left out.
        m_placeOfNew?.Keep();
        if (!stands || label.Transform.Position != place)
            return;
        // The second measure has to see the new letters, so pending changes are finished first.
        label.FinishChanges();
        // Keeps the foot at its height: if ToFoot.Y goes from -0.05 to -0.08, the text rises by
        // 0.03. Smaller letters lower it in the same way.
        label.GetInteractible()!.LocalTranslateTo(GameUtils.WorldToStagePoint(place + Vector3.UnitY * (before.ToFoot.Y - Measure().ToFoot.Y)));

        HeldThing Measure() => HeldThing.Measure(label.GetInteractible()!, []);
    }

    private void StartEditing(TextNetworkObject text)
    {
        // Set before RefreshUI, which reads the text through this service's getters and would show
        // the defaults otherwise.
        m_labelBeingEdited = text;
        text.Get<EditLock>()?.Take();
        m_editPanel.TextHasPhysics(text.Get<PhysicsComponent>() is not null);
        text.IsBeingEdited = true;
        m_editPanel.RefreshUI();
    }

    /// <summary>Ends the edit. A text without letters is removed: nobody would find it again.</summary>
    private void StopEditing(TextNetworkObject text)
    {
        // Emptiness and bounds are judged below, so the last changes must be in them.
        text.FinishChanges();
        // Blanks alone are not empty but have no extent, hence the look at the bounds. These count
        // only once the text is shown: one that waits for its turn or for memory has no letters
        // yet and must not be lost. A text with children stays in any case.
        if (!text.HasChildren && (text.IsEmpty || text.IsShown && text.GetTextBounds().Size.Length() < 1e-5f))
        {
            // What is still queued goes out before the request to remove the text.
            NetManager.Instance.SendRPCsNow();
            text.GetInteractible()?.DespawnRequest();
            return;
        }
        text.Get<EditLock>()?.Release();
        text.IsBeingEdited = false;
    }

    /// <summary>
    /// Gives null if nothing was spawned or it is no text; ConnectToService then quits.
    /// </summary>
    private TextNetworkObject? SpawnText()
    {
        Transform place = m_editPanel.GetNewItemSpawnTransform();
        SceneObject? made = ItemManager.Instance.Spawn(GameManager.m_textLabelItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(place.Position), GameUtils.WorldToStageRotation(place.Rotation), 0);
        if (made?.Get<TextNetworkObject>() is not { } text)
            return null;
        // Set on the text directly, in metres. The service's own setters take millimetres and act
        // on the edited text, which this one becomes only in StartEditing.
        text.SetSize(m_defaultSize);
        text.SetDepth(m_defaultDepth);
        text.SetFont(m_defaultFont);
        text.SetFrontColor(m_defaultFrontColor);
        text.SetSideColor(m_defaultSideColor);
        text.SetMaterialIdx(m_defaultMaterialIndex);
        return text;
    }
}
