using Brelun.Physics;
using static Brelun.Services.ServiceManager;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>Edits one text at a time. Meanwhile it stands still and has a box for a collider, whatever it had before.</summary>
public sealed partial class TextEditorService : Component, I_ServiceProvider
{
    /// <summary>The panel shows millimetres.</summary>
    private const float k_convertUnitMult = 1000;

    /// <summary>Metres that a new text has to itself: its last word is not known yet.</summary>
    private const float k_roomToWrite = 0.2f;

    /// <summary>From its usual place, in the order in which they fill.</summary>
    private static readonly int[] s_lines = [0, 1, 2, 3, 4, -1];

    private TextEditorControlPanel m_editPanel = null!;
    private TextNetworkObject? m_labelBeingEdited;

    /// <summary>What the text gets back in the end.</summary>
    private Mode m_currentCollisionMode = Mode.BasicBox;

    private readonly Stillness m_stillness = new();

    /// <summary>Made just now, and nothing was typed yet.</summary>
    private bool m_isNewItem;

    /// <summary>Where the last new text was put.</summary>
    private Vector3 m_placeOfNew;

    public int GetServiceID() => (int)SERVICE_IDS.TEXT_EDIT;
    public ServiceMetaData GetServiceMetadata() => new("Edit<br>Text", m_serviceIcon, "Change its words and its look");
    public Template GetCreateNewApplicationPrefab() => m_createNewTextPrefab;
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & 1 << (int)Beacon.SUPPORTED_OPERATIONS.EDIT_LABEL) != 0;
    public bool IsAlwaysOn() => false;
    public bool IsConnected() => false;
    public SceneObject GetSceneObject() => SceneObject;
    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        UIManager.Instance.MakeOnDemand(ref m_editPanel, TextEditorControlPanel.Template, panel => panel.SetOwner(this));
        BeaconTrackerManager.Instance.SetToCustomTrackerMode(m_editModeInterfacePrefab, null);
        BeaconTrackerManager.Instance.ShowEditModeCHUI();
        MainMenuManager.Instance.SetCurrentMainMenu(m_editPanel.SceneObject);
        if (parameter is not null)
            MainMenuManager.Instance.KeepInSight(parameter);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: false);
        m_isNewItem = isNewItem && parameter is null;
        TextNetworkObject? text = m_isNewItem ? SpawnText() : parameter?.Get<TextNetworkObject>();
        if (text is null)
        {
            QuitServiceRequest();
            return;
        }
        m_editPanel.ShouldShowLaserPointer(!m_isNewItem);
        StartEditing(text);
        if (m_isNewItem)
            m_editPanel.BeginTyping();
    }

    public void DisconnectFromService()
    {
        m_editPanel.OrNull()?.EndTyping();
        TextNetworkObject? text = m_labelBeingEdited.OrNull();
        m_labelBeingEdited = null;
        if (text is not null)
            StopEditing(text);
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not null)
            BeaconTrackerManager.Instance.SetToEditMode();
    }

    public void SetText(string text)
    {
        if (m_labelBeingEdited.OrNull() is not { } label || text == label.GetText())
            return;
        float height = label.GetTextBounds().Size.Y;
        label.SetText(text);
        label.FinishChanges();
        // Where it was put a new line may have grown into another text.
        if (!m_isNewItem && label.GetTextBounds().Size.Y > height + label.GetSize() && label.Transform.Position == m_placeOfNew)
            PutBesidePanel(label);
        if (!m_isNewItem)
            return;
        m_isNewItem = false;
        PutBesidePanel(label);
        m_editPanel.ShouldShowLaserPointer(true);
    }

    public string GetText() => m_labelBeingEdited.OrNull()?.GetText() ?? "";
    public void SetSize(float millimetres) => m_labelBeingEdited.OrNull()?.SetSize(millimetres / k_convertUnitMult);
    public float GetSize() => (m_labelBeingEdited.OrNull()?.GetSize() ?? m_defaultSize) * k_convertUnitMult;
    public void SetDepth(float millimetres) => m_labelBeingEdited.OrNull()?.SetDepth(millimetres / k_convertUnitMult);
    public float GetDepth() => (m_labelBeingEdited.OrNull()?.GetDepth() ?? m_defaultDepth) * k_convertUnitMult;
    public void SetFont(int fontId) => m_labelBeingEdited.OrNull()?.SetFont(fontId);
    public int GetFontId() => m_labelBeingEdited.OrNull()?.GetFontId() ?? m_defaultFont;
    public void SetFrontColor(Colour colour) => m_labelBeingEdited.OrNull()?.SetFrontColor(colour);
    public Colour GetFrontColor() => m_labelBeingEdited.OrNull()?.GetFrontColor() ?? m_defaultFrontColor;
    public void SetSideColor(Colour colour) => m_labelBeingEdited.OrNull()?.SetSideColor(colour);
    public Colour GetSideColor() => m_labelBeingEdited.OrNull()?.GetSideColor() ?? m_defaultSideColor;
    public void SetMaterial(int index) => m_labelBeingEdited.OrNull()?.SetMaterialIdx(index);
    public int GetMaterial() => m_labelBeingEdited.OrNull()?.GetMaterialIdx() ?? m_defaultMaterialIndex;
    public void ChangeCollisionMode(Mode mode) => m_currentCollisionMode = mode;
    public Mode GetCollisionMode() => m_currentCollisionMode;
    public Vector3 GetEditObjectPosition() => m_labelBeingEdited.OrNull()?.Transform.Position ?? Vector3.Zero;

    internal Vector3 GetNearestPoint(Vector3 from) => m_labelBeingEdited.OrNull()?.GetInteractible()?.GetNearestPoint(from) ?? GetEditObjectPosition();

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    /// <summary>Somebody else may have taken the text away.</summary>
    protected override void OnFrame()
    {
        if (m_labelBeingEdited.IsAlive())
            m_stillness.Keep(m_labelBeingEdited.SceneObject);
        else if (m_labelBeingEdited.IsHeld())
            QuitServiceRequest();
    }

    private void StartEditing(TextNetworkObject text)
    {
        m_labelBeingEdited = text;
        text.Get<EditLock>()?.Take();
        m_editPanel.TextHasPhysics(text.Get<PhysicsComponent>() is not null);
        m_currentCollisionMode = text.GetCollisionMode();
        text.LocalSetCollisionMode(Mode.BasicBox);
        m_editPanel.RefreshUI();
    }

    /// <summary>Nobody would find a text without letters again.</summary>
    private void StopEditing(TextNetworkObject text)
    {
        text.FinishChanges();
        if (text.IsEmpty || text.IsShown && text.GetTextBounds().Size.Length() < 1e-5f)
        {
            NetManager.Instance.SendRPCsNow();
            text.GetInteractible()?.DespawnRequest();
            return;
        }
        text.Get<EditLock>()?.Release();
        text.LocalSetCollisionMode(m_currentCollisionMode);
    }

    private TextNetworkObject? SpawnText()
    {
        Transform place = m_editPanel.GetNewItemSpawnTransform();
        SceneObject? made = ItemManager.Instance.Spawn(GameManager.m_textLabelItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(place.Position), GameUtils.WorldToStageRotation(place.Rotation), 0);
        if (made?.Get<TextNetworkObject>() is not { } text)
            return null;
        text.SetSize(m_defaultSize);
        text.SetDepth(m_defaultDepth);
        text.SetFont(m_defaultFont);
        text.SetFrontColor(m_defaultFrontColor);
        text.SetSideColor(m_defaultSideColor);
        text.SetMaterialIdx(m_defaultMaterialIndex);
        return text;
    }

    /// <summary>The user may have moved the panel since the text was made.</summary>
    private void PutBesidePanel(TextNetworkObject text)
    {
        Transform place = m_editPanel.GetNewItemSpawnTransform();
        text.GetInteractible()?.LocalTranslateTo(GameUtils.WorldToStagePoint(FindRoom(text, place)));
        text.GetInteractible()?.LocalRotateTo(GameUtils.WorldToStageRotation(place.Rotation));
        m_placeOfNew = text.Transform.Position;
    }

    /// <summary>
    /// In the picture, where it stands in nothing and nothing hides it: above those that hang there since they were written, then
    /// below and beside them, else before what stands there. What is too large for that stands farther away.
    /// </summary>
    private Vector3 FindRoom(TextNetworkObject text, Transform place)
    {
        const int steps = 6;
        const float nearer = 0.06f, farther = 0.2f, column = 0.22f, edge = 0.02f;
        float line = 2 * m_defaultSize;
        Vector3 room = Vector3.Max(new Vector3(k_roomToWrite / 2, 0.4f * line, m_defaultDepth), text.GetTextBounds().Extents);
        var found = new Collider?[2];
        Camera eye = GameCamera.main;
        Vector3 start = Behind(0);
        return Enumerable.Range(0, 2 * steps)
            .SelectMany(_ => s_lines, (i, up) => start + place.Up * (up * line) - place.Right * (i % 2 * column) - place.Forward * (i / 2 * nearer))
            .Concat(Enumerable.Range(1, 2 * steps).Select(i => Behind(i * farther)))
            .FirstOrDefault(middle => IsInPicture(middle) && IsFree(middle) && IsSeenFromEndToEnd(middle), start);

        Vector3 Behind(float distance) =>
            GameUtils.KeepInView(place.Position + place.Forward * distance, 2 * new Vector2(room.X + edge, room.Y + edge));

        bool IsInPicture(Vector3 middle)
        {
            Vector3 corner = place.Right * room.X + place.Up * room.Y, other = place.Right * room.X - place.Up * room.Y;
            return IsInView(middle + corner) && IsInView(middle - corner) && IsInView(middle + other) && IsInView(middle - other);
        }

        bool IsInView(Vector3 point) => GameUtils.IsInCameraView(point, eye, 0);

        bool IsFree(Vector3 middle)
        {
            int count = World.Physics.OverlapBox(middle, room, place.Rotation, found, Layers.k_solid, triggers: false);
            return found.Take(count).All(IsOwn);
        }

        bool IsSeenFromEndToEnd(Vector3 middle)
        {
            int parts = (int)MathF.Ceiling(room.X / k_roomToWrite * 4);
            return Enumerable.Range(0, parts + 1).All(i => IsSeen(middle + place.Right * (room.X * (2f * i / parts - 1))));
        }

        bool IsSeen(Vector3 point)
        {
            Vector3 way = point - eye.Transform.Position;
            return SightLine.IsClear(World, eye.Transform.Position, point, collider => !IsOwn(collider))
                && !World.Physics.Raycast(new Ray(eye.Transform.Position, Vector3.Normalize(way)), way.Length(), out _, 1 << Layers.UI_BACKGROUND, triggers: true);
        }

        bool IsOwn(Collider? collider) => collider!.SceneObject.GetAbove<TextNetworkObject>() == text;
    }
}
