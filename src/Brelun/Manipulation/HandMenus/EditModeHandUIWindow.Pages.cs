namespace Brelun.Manipulation;

/// <summary>One page for each thing that the hand may be doing, made for the kind of input that the hand has.</summary>
public sealed partial class EditModeHandUIWindow
{
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_selectingPagePrefabs = new();
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_grabbingPagePrefabs = new();
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_uiContextPagePrefabs = new();
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_equipPagePrefabs = new();
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_unequipPagePrefabs = new();
    [Authored(optional: true)] public EditModeHandUIPagePrefabs m_dismissContextPagePrefabs = new();

    private HandUIPage? m_selectingPage, m_grabbingPage, m_uiContextPage, m_equipPage, m_unequipPage, m_dismissContextPage;

    /// <summary>The kind of input that the pages were made for; <see cref="BPInputType.Count"/> before there are pages.</summary>
    private BPInputType m_initializedForInput = BPInputType.Count;

    /// <summary>The templates of one page, by the kind of input. Each may be missing: the menu then shows nothing in that state.</summary>
    public sealed record EditModeHandUIPagePrefabs(
        Template? m_motionControllerPrefab = null, Template? m_handTrackingPrefab = null, Template? m_phoneScreenPrefab = null);

    private HandUIPage?[] RolePages => [m_selectingPage, m_grabbingPage, m_uiContextPage, m_equipPage, m_unequipPage, m_dismissContextPage];

    /// <summary>Makes the pages for a kind of input. Those made for another kind go.</summary>
    public void InitializePagesForInputType(BPInputType inputType)
    {
        if (inputType == m_initializedForInput)
            return;
        m_initializedForInput = inputType;
        ShowPage(null);
        foreach (HandUIPage? page in RolePages)
        {
            page?.RemoveFromWindow();
            page?.SceneObject.Destroy();
        }
        m_selectingPage = InitializePageForInputType(inputType, m_selectingPagePrefabs);
        m_grabbingPage = InitializePageForInputType(inputType, m_grabbingPagePrefabs);
        m_uiContextPage = InitializePageForInputType(inputType, m_uiContextPagePrefabs);
        m_equipPage = InitializePageForInputType(inputType, m_equipPagePrefabs);
        m_unequipPage = InitializePageForInputType(inputType, m_unequipPagePrefabs);
        m_dismissContextPage = InitializePageForInputType(inputType, m_dismissContextPagePrefabs);
    }

    public HandUIPage? InitializePageForInputType(BPInputType inputType, EditModeHandUIPagePrefabs prefabs)
    {
        Template? template = inputType switch
        {
            BPInputType.PhoneScreen => prefabs.m_phoneScreenPrefab,
            BPInputType.Hand => prefabs.m_handTrackingPrefab,
            _ => prefabs.m_motionControllerPrefab,
        };
        if (template is null)
            return null;
        SceneObject sceneObject = World.Instantiate(template, SceneObject);
        sceneObject.SetActive(false);
        var page = sceneObject.Get<HandUIPage>()!;
        page.SetParentWindow(this);
        return page;
    }

    /// <summary>Leaves out the page for things pointed at, for editors whose equipment stays in view meanwhile.</summary>
    public void HACK_MarkAsUsesEquipment()
    {
        m_selectingPage = null;
        m_selectingPagePrefabs = new EditModeHandUIPagePrefabs();
    }
}
