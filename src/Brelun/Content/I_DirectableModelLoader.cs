namespace Brelun.Content;

/// <summary>A content object that can share its loaded model with others of the same key.</summary>
public interface I_DirectableModelLoader
{
    /// <summary>Load the content yourself.</summary>
    void ProceedWithModelLoad();

    /// <summary>Take a copy of a loaded model as your own.</summary>
    void CloneFromModel(SceneObject model);

    /// <summary>Frees what copies share: nobody else has one any more.</summary>
    void ReleaseAssets();

    /// <summary>Takes over what copies can't own: the one who loaded is leaving.</summary>
    void SetAsNewMasterModel(SceneObject? oldMasterModel);

    string? GetModelKey();
    ModelLoadDirector.DirectableModelTypes GetModelType();

    /// <summary>The loaded model. Null until all of it is there.</summary>
    SceneObject? GetModel();
}
