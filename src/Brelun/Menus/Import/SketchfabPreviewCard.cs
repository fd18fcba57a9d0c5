/*
 * Shows the thumbnail of a library model on a card. An import brings only the model's id, so its
 * details are fetched first and then passed to the InitializeWith that takes a model; a caller who
 * has the model can start there. From then on the model is marked as in use, until another
 * replaces it, the grid is taken away or the card is destroyed. The picture's renderer stays
 * hidden until ShowThumbnail has given it a texture.
 */
using Brelun.Content.Cloud;
using Brelun.Sketchfab;

namespace Brelun.Menus;

/// <summary>A card for a model of the public library. While it shows the model, its picture is kept.</summary>
public sealed class SketchfabPreviewCard : ImportPreviewCard, I_SketchfabModelInfoCallback
{
    public static readonly Template Template = Ui.Card<SketchfabPreviewCard>("Model card", Icons.Cube, (card, body, face) =>
        (card.m_cardContainer, card.m_iconRenderer) = (body, face));

    [Authored] public MeshRenderer m_iconRenderer = null!;

    private string m_modelId = "";
    private SketchfabModel? m_sketchModel;
    private bool m_isLoading;

    public override bool IsLoading() => m_isLoading;
    public override void StopLoading() => m_isLoading = false;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_iconRenderer.SceneObject.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        ReleaseModel();
        base.OnDestroyed();
    }

    /// <summary>Shows a model that may be known by its id alone.</summary>
    public override void InitializeWith(BrelunImport anImport)
    {
        base.InitializeWith(anImport);
        m_modelId = anImport.data;
        if (m_modelId.Length == 0)
        {
            Log.Error("initialized with null model id!");
            return;
        }
        m_isLoading = true;
        SketchfabManager.Instance.FetchModelDetails(m_modelId, this);
    }

    public void InitializeWith(SketchfabModel model)
    {
        // The former model is let go before the field is overwritten; afterwards nothing here
        // could take its mark back.
        ReleaseModel();
        m_sketchModel = model;
        m_modelId = model.uid;
        // One of the user's own keeps the id by which the cloud knows it.
        Import ??= new BrelunImport { type = BrelunImport.ImportType.SKETCHFAB, data = model.uid };
        if (Import.title.Length == 0)
            Import.title = model.name ?? "";
        model.MarkAsInUse();
        m_isLoading = true;
        model.FetchPreview(ShowThumbnail);
    }

    void I_SketchfabModelInfoCallback.ModelDetailsRetrieved(SketchfabModel? aModel, int responseCode)
    {
        // Loading ends with the answer, good or bad; InitializeWith raises the flag again for the
        // thumbnail. Details for an id other than the current one are dropped, as the card may
        // have been given another import meanwhile.
        m_isLoading = false;
        if (aModel is null)
            Log.Warning($"fetch model info failed: {responseCode}");
        else if (aModel.uid == m_modelId)
            InitializeWith(aModel);
    }

    public override void SetGridToCallback(UIGridDisplay? grid)
    {
        base.SetGridToCallback(grid);
        if (grid is null)
            ReleaseModel();
    }

    private void ShowThumbnail(SketchfabModel model)
    {
        // A thumbnail can arrive after the card is gone or has released its model. Then
        // m_sketchModel is null or another model, and the late picture is dropped.
        if (!this.IsAlive() || model != m_sketchModel)
            return;
        m_isLoading = false;
        m_iconRenderer.Material!.Texture = model._thumbnail;
        m_iconRenderer.SceneObject.SetActive(true);
    }

    /// <summary>
    /// May be called repeatedly: the field is null after the first call, so each mark is taken back
    /// only once.
    /// </summary>
    private void ReleaseModel()
    {
        m_sketchModel?.MarkAsNotInUse();
        m_sketchModel = null;
    }
}
