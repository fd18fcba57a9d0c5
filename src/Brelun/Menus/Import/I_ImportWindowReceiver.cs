namespace Brelun.Menus;

/// <summary>A page that the import window can stand beside.</summary>
public interface I_ImportWindowReceiver
{
    void OnImportWindowAttached(SceneObject theWindow);
    void OnImportWindowDetached();

    /// <summary>Called when the window asks to be closed.</summary>
    void OnImportWindowCloseRequest();

    /// <summary>What the window follows.</summary>
    Transform GetAttachmentTransform();
}
