namespace Brelun.Menus;

/// <summary>What the import window shows of one kind of things.</summary>
public interface I_ImportWindowContent
{
    void InitializeWith(ImportWindow window);
    void DisplayImport(BrelunImport anImport);

    /// <summary>Where the thing is seen, for the trail that leads there.</summary>
    Vector3 GetPreviewWorldPosition();

    void SetActive(bool isActive);
    string GetTitle();

    /// <summary>Called when the window closes or goes on to something else: nothing is waited for any more.</summary>
    void OnMainWindowDisabled();

    void ConfirmPressed();
    void CancelPressed();
}
