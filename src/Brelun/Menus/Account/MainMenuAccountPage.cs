/*
 * Lets the user switch between two login pages by a toggle, whose picks lead through OnPicked to
 * Show.
 */
namespace Brelun.Menus;

/// <summary>The logins to the cloud and to the model library.</summary>
public sealed class MainMenuAccountPage : UIPage3D, I_UiLayout<MainMenuAccountPage>
{
    [Authored] public UIToggleGroup m_choice = null!;
    [Authored] public BrelunAccountPage m_brelunPage = null!;
    [Authored] public SketchfabAccountPage m_sketchfabPage = null!;

    public static void Layout(MainMenuAccountPage page, Ui ui)
    {
        page.m_choice = ui.Choice(page.OnPicked, "Brelun", "Sketchfab");
        ui.Stack(() =>
        {
            page.m_brelunPage = ui.Group<BrelunAccountPage>("Brelun");
            page.m_sketchfabPage = ui.Group<SketchfabAccountPage>("Model library");
        });
    }

    protected override void OnCreated()
    {
        // Marks the toggle only; the page that matches index 0 is shown by the call after it.
        m_choice.SetToggleVisualByIndex(0);
        BrelunPressed();
    }

    public void BrelunPressed() => Show(m_brelunPage, m_sketchfabPage);
    public void SketchFabPressed() => Show(m_sketchfabPage, m_brelunPage);

    private void OnPicked()
    {
        // Any index but 0 leads to Sketchfab, so a third choice would need its own case.
        if (m_choice.GetActiveToggleIndex() == 0)
            BrelunPressed();
        else
            SketchFabPressed();
    }

    private static void Show(UIPage3D shown, UIPage3D hidden)
    {
        // Hidden first, so the two don't stand in the stack together in between.
        hidden.SetActive(false);
        shown.SetActive(true);
    }
}
