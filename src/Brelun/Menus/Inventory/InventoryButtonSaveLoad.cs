using Brelun.Keeping;
using System.Globalization;
using Brelun.VoxelEditor;
using Platform.Text;

namespace Brelun.Menus;

/// <summary>A slot, with the thumbnail of what is in it.</summary>
public abstract class InventoryButtonSaveLoad : ButtonWithVoxelPreview
{
    /// <summary>Narrower slots say in two lines that they are empty.</summary>
    private const float k_oneLine = 0.036f;

    private DateTime? m_savedAt;

    protected InventoryStorage? m_storage { get; private set; }
    protected string m_bagNumber { get; private set; } = "";
    protected string m_slotId { get; private set; } = "";
    protected bool m_isSaveMode { get; private set; }
    protected InventoryBoxContentsPage? m_parentPage { get; private set; }

    /// <summary>The name that its content was saved under.</summary>
    protected string ContentName => m_storage!.GetContentFilename(m_bagNumber, m_slotId)!;

    public virtual void SetParameters(InventoryStorage storage, string boxId, string slotId, bool isSave, InventoryBoxContentsPage page)
    {
        (m_storage, m_bagNumber, m_slotId, m_isSaveMode, m_parentPage) = (storage, boxId, slotId, isSave, page);
        LoadPreview(ContentName);
        m_savedAt = storage.WhenSaved(boxId, slotId);
        if (((UIButton3DModelArc)m_myModel!).MiddleWidth < k_oneLine)
        {
            SetButtonText(m_myText!.m_text.Replace(" ", "<br>"));
            Ui.PlaceName(this);
        }
        // Behind a thumbnail the number would be seen in part: it goes into the button.
        m_myText!.Transform.LocalPosition = m_myText.Transform.LocalPosition with { Z = m_savedAt is null ? 0 : UiStyle.k_ringThickness / 2 };
        m_myText.SetColour(UiStyle.s_soft);
    }

    /// <summary>Name and explanation of the slot, for users who point at it.</summary>
    internal (string Name, string Words) Explain() =>
        (Title.Length > 0 ? Title.AsLetters() : $"{m_bagNumber} - {m_slotId}", m_savedAt?.ToString("d MMM, HH:mm", CultureInfo.InvariantCulture)
            ?? (m_isSaveMode ? "Save here" : "Empty"));

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        m_myText!.SetColour(UiStyle.s_cream);
        base.OnPointerEnter(eventData);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        m_myText!.SetColour(UiStyle.s_soft);
        base.OnPointerExit(eventData);
    }

    protected override void VoxelLoadComplete()
    {
        FitPreview((UIButton3DModelArc)m_myModel!);
        base.VoxelLoadComplete();
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        base.OnPointerClick(eventData);
        if (!m_parentPage.IsAlive())
            return;
        if (m_isSaveMode)
            m_parentPage.SaveRequest(m_slotId, this);
        else
            Load();
    }

    protected abstract void Load();
}

/// <summary>A slot with an item, which is taken off it and dropped where it shall be.</summary>
public sealed class InventoryItemButtonSaveLoad : InventoryButtonSaveLoad, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    public override void SetParameters(InventoryStorage storage, string boxId, string slotId, bool isSave, InventoryBoxContentsPage page)
    {
        base.SetParameters(storage, boxId, slotId, isSave, page);
        if (!isSave)
            EnableDeploymentSupport(this);
    }

    protected override void Load() { }

    void I_DeploymentCompleteCallback.DeploymentStarted(out Action<Vector3, Quaternion>? action) => action = null;
    void I_DeploymentCompleteCallback.DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation) =>
        m_parentPage.OrNull()?.LoadRequest(m_slotId, stagePosition, stageRotation);
    void I_DeploymentCompleteCallback.DeploymentCancelled() { }
}

/// <summary>A slot with a scene, which replaces the present one if the user agrees.</summary>
public sealed class InventoryLayoutButtonSaveLoad : InventoryButtonSaveLoad
{
    protected override void Load() =>
        KeptScenes.Instance.AskToReplace(ContentName, () => GameManager.Instance.GetStage()?.LoadStage(ContentName));
}

/// <summary>A slot with a brush, which becomes the voxel editor's own.</summary>
public sealed class InventoryBrushButtonSaveLoad : InventoryButtonSaveLoad
{
    protected override void Load() =>
        (ServiceManager.Instance.GetServiceById(ServiceManager.SERVICE_IDS.VOXEL_EDIT) as VoxelEditorService)?.LoadCustomBrushFromSave(ContentName);
}
