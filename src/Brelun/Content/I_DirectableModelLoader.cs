namespace Brelun.Content;

/// <summary>A content object that can share its loaded model with others of the same key.</summary>
public interface I_DirectableModelLoader
{
    /// <summary>Load the content yourself.</summary>
    void ProceedWithModelLoad();

    /// <summary>Take a copy of a loaded model as your own.</summary>
    void CloneFromModel(SceneObject model);

    /// <summary>Nobody else has a copy any more: free what copies share.</summary>
    void ReleaseAssets();

    /// <summary>The one who loaded is leaving: take over what copies can't own.</summary>
    void SetAsNewMasterModel(SceneObject? oldMasterModel);

    string? GetModelKey();
    ModelLoadDirector.DirectableModelTypes GetModelType();

    /// <summary>Null until it is fully loaded.</summary>
    SceneObject? GetModel();
}
