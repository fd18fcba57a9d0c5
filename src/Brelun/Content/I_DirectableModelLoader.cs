namespace Brelun.Content;

/// <summary>A content object that can share its loaded model with others of the same key.</summary>
public interface I_DirectableModelLoader
{
    /// <summary>Called for the one who shall load the content himself.</summary>
    void ProceedWithModelLoad();

    /// <summary>Called with a loaded model, to take a copy of it as the own one.</summary>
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
