/*
 * Keeps the words and look of a text as shared values and turns them into a model of letters. The
 * setters write only to a shared value, and the callback given with it in the constructor brings
 * the change to the model. Words, size, depth, font and colours go through Rebuild, which runs
 * Build at once or later; material and collision mode change the model directly. Sharing is joined
 * in OnCreated, begins in OnStart and is left in OnDestroyed.
 */
using Platform.Text;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>A text of thick letters that all peers see alike.</summary>
public sealed partial class TextNetworkObject : ContentNetworkObject, I_PropertyClassComponent
{
    /// <summary>The name under which its words are shared and saved.</summary>
    internal const string k_words = "TL_T";

    /// <summary>Letters; more would hold up everybody.</summary>
    internal const int k_longestText = 5000;

    /// <summary>Metres of the largest letters.</summary>
    private const float k_largestLetters = 100;

    private readonly SharedValues m_shared;
    private readonly SharedValue<string> m_text;
    private readonly SharedValue<float> m_size;
    private readonly SharedValue<float> m_depth;
    private readonly SharedValue<int> m_font;
    private readonly SharedValue<Vector3> m_frontColor;
    private readonly SharedValue<Vector3> m_sideColor;
    private readonly SharedValue<int> m_materialIndex;
    private readonly SharedValue<Mode> m_collisionMode;

    [Authored] private Template m_textModelPrefab = BrelunTextModel.Template;

    /// <summary>
    /// Null until the first properties arrive in OnPropertiesChanged. The callbacks of the shared
    /// values use it without a check.
    /// </summary>
    private BrelunTextModel? m_myTextModel;
    private bool m_isReady;

    public TextNetworkObject()
    {
        m_shared = new SharedValues(this);
        // The pattern also refuses NaN, which is neither above 0 nor below the limit.
        m_size = m_shared.Add("TL_S", 0.0125f, Rebuild, allows: size => size is > 0 and <= k_largestLetters);
        m_depth = m_shared.Add("TL_D", 0.0075f, Rebuild, allows: depth => depth is > 0 and <= k_largestLetters);
        m_font = m_shared.Add("TL_F", 0, Rebuild, allows: font => font >= 0 && font < Fonts.All.Count);
        m_text = m_shared.Add(k_words, "", Rebuild, allows: text => text.Length <= k_longestText);
        m_frontColor = m_shared.Add("TL_FC", s_oldFrontColor, Rebuild);
        m_sideColor = m_shared.Add("TL_SC", s_oldSideColor, Rebuild);
        // Needs no new letters, so it goes past Rebuild and its wait for memory.
        m_materialIndex = m_shared.Add("TL_M", 0, index => m_myTextModel!.SetMaterialIndex(index));
        m_collisionMode = m_shared.Add("TL_CO", Mode.BasicBox, SetCollider);
    }

    /// <summary>
    /// Turns true with the first properties and stays so, even while the letters still wait for
    /// their turn.
    /// </summary>
    public override bool ModelIsReady => m_isReady;

    /// <summary>Whoever edits it can point at all of it: meanwhile it has a box, on this peer alone.</summary>
    internal bool IsBeingEdited
    {
        get;
        set
        {
            // Stored first, because SetCollider reads it back. Without a model only the flag is
            // kept.
            field = value;
            if (m_myTextModel.IsAlive())
                SetCollider();
        }
    }

    /// <summary>
    /// Cuts what is too long, so that it meets the limit set for m_text: of 5003 letters the first
    /// 5000 stay.
    /// </summary>
    public void SetText(string text) => m_text.Set(text.Length <= k_longestText ? text : text[..k_longestText]);
    public void SetSize(float size) => m_size.Set(size);
    public void SetDepth(float depth) => m_depth.Set(depth);
    public void SetFont(int fontId) => m_font.Set(fontId);
    /// <summary>
    /// Only red, green and blue are shared; alpha is dropped.
    /// </summary>
    public void SetFrontColor(Colour colour) => m_frontColor.Set(ToVector(colour));
    public void SetSideColor(Colour colour) => m_sideColor.Set(ToVector(colour));
    public void SetMaterialIdx(int index) => m_materialIndex.Set(index);
    public void LocalSetCollisionMode(Mode mode) => m_collisionMode.Set(mode);

    public string GetText() => m_text.Value;
    internal override bool ShowsNothing => string.IsNullOrWhiteSpace(GetText());
    public float GetSize() => m_size.Value;
    public float GetDepth() => m_depth.Value;
    public int GetFontId() => m_font.Value;
    public Colour GetFrontColor() => ToColour(m_frontColor.Value);
    public Colour GetSideColor() => ToColour(m_sideColor.Value);
    public int GetMaterialIdx() => m_materialIndex.Value;
    public Mode GetCollisionMode() => m_collisionMode.Value;

    /// <summary>The box around the letters at scale 1; nothing for an empty text.</summary>
    public Bounds GetTextBounds() => m_myTextModel.OrNull()?.GetTextBoundsUnscaled() ?? default;

    /// <summary>What was set in this frame is shared and built now.</summary>
    internal void FinishChanges() => m_shared.SendNow();

    public Interactible? GetInteractible() => Get<Interactible>();

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!m_shared.Join())
            Log.Error("ERROR: TextLabelController missing propertyclass");
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (GetInteractible()?.GetBeacon() is { } beacon)
        {
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_LABEL);
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        }
        m_shared.ShareFirst();
    }

    protected override void OnDestroyed()
    {
        // Sharing ends before the model gives up its resources. Both the memory share and the
        // model may be null here, if no properties ever came.
        m_shared.Leave();
        m_memory?.Dispose();
        m_myTextModel.OrNull()?.ReleaseResources();
        base.OnDestroyed();
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.TEXTLABEL_COMPONENT;
    public int GetDataModelVersion() => k_dataModelVersion;

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        // Has to come before Take, whose values reach callbacks that need the model.
        if (!m_myTextModel.IsAlive())
            MakeModel();
        m_shared.Take(propertiesThatChanged);
        if (m_isReady)
            return;
        // Set before the call, so that whoever asks ModelIsReady in answer to it gets true. The
        // return above keeps this to one time.
        m_isReady = true;
        ReadyStateChanged();
    }

    /// <summary>
    /// Editing overrides the shared mode without changing it, so the shared one applies again
    /// afterwards.
    /// </summary>
    private void SetCollider() => m_myTextModel!.SetCollisionMode(IsBeingEdited ? Mode.BasicBox : m_collisionMode.Value);

    private void MakeModel()
    {
        SceneObject model = World.Instantiate(m_textModelPrefab, SceneObject);
        model.Name = "Model";
        if (GetInteractible() is { } interactible)
        {
            // A saved or shared scale may have come first.
            model.Transform.LocalScale = new Vector3(interactible.m_currentScale);
            interactible.SetModelTransform(model.Transform);
        }
        m_myTextModel = model.Get<BrelunTextModel>()!;
        TakeModel(m_myTextModel);
    }

    private void Dress(BrelunTextModel model)
    {
        model.SetSizeData(m_size.Value);
        model.SetDepthData(m_depth.Value);
        model.SetFontData(m_font.Value);
        model.SetFrontColor(GetFrontColor());
        model.SetSideColor(GetSideColor());
    }

    private void Build()
    {
        // The look goes first: ShowLetters ends by rebuilding the model, and what is set later
        // would miss that.
        Dress(m_myTextModel!);
        Show(m_text.Value);
    }

    private void Show(string words)
    {
        BrelunTextModel model = m_myTextModel!;
        ShowLetters(model, words);
        if (GetInteractible() is not { } interactible)
            return;
        interactible.MeshSizeChanged();
        // Measured only after ShowLetters, which empties the model when memory is short. The
        // bounds are those at scale 1, so centre and extents are both multiplied: at scale 2, a
        // centre at 0.5 moves to 1.
        Bounds bounds = model.GetTextBoundsUnscaled();
        interactible.SetBeaconCustomBounds(new Bounds(bounds.Center * interactible.m_currentScale, bounds.Extents * interactible.m_currentScale));
    }

    private static Vector3 ToVector(Colour colour) => new(colour.R, colour.G, colour.B);
    private static Colour ToColour(Vector3 colour) => new(colour.X, colour.Y, colour.Z);
}
