namespace Brelun.Menus;

/// <summary>A page that the import window can stand beside.</summary>
public interface I_ImportWindowReceiver
{
    void OnImportWindowAttached(SceneObject theWindow);
    void OnImportWindowDetached();

    void OnImportWindowCloseRequest();

    /// <summary>What the window follows.</summary>
    Transform GetAttachmentTransform();
}
