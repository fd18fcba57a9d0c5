/*
 * Builds the export window's controls and hands them to the fields that the rest of the class
 * works with. Below the title row stand two groups: the thing, with its case beside the form,
 * upload and published pages, and the notice, with a message, an error plate and a way back.
 * Layout only creates them; ShowPage and ShowNotice decide which are visible, and the texts left
 * empty here are filled when their page is shown.
 */
namespace Brelun.Menus;

public sealed partial class AssetExportWindow
{
    private const float k_width = 0.284f, k_caseWidth = 0.092f, k_caseHeight = 0.128f, k_codeSide = 0.05f;

    [Authored] public SceneObject m_thingContent = null!, m_defaultPage = null!, m_uploadingPage = null!, m_publishCompletePage = null!, m_errorPage = null!;
    [Authored] public UIInputTextField m_titleInput = null!, m_descriptionInput = null!, m_linkField = null!;
    [Authored] public UIText3D m_titleText = null!, m_uploadingTitleText = null!, m_publishCompleteDescription = null!, m_codeNote = null!, m_errorText = null!;
    [Authored] public UIButton3D m_publishButton = null!, m_backButton = null!;
    [Authored] public UIProgressBar m_progress = null!;
    [Authored] public UICase m_case = null!;
    [Authored] public UICodePicture m_code = null!;
    [Authored] public SceneObject m_errorPlate = null!, m_onlyHereNote = null!;
    [Authored] public UIMessage m_message = null!;

    /// <summary>
    /// The shared template from which such windows are made; it runs Layout on the window it
    /// builds.
    /// </summary>
    internal static readonly Template Template = Ui.Window<AssetExportWindow>("Export window", theme: 0, (window, ui) => window.Layout(ui));

    private void Layout(Ui ui)
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        ui.Row(() =>
        {
            m_titleText = ui.Title("Publish complete");
            ui.Help(TooltipID.EXPORT);
            ui.CloseButton(DismissButtonPressed);
        });
        ui.Stack(() =>
        {
            // The three pages share this group with the case, so the model stays in view from form
            // to link. The notice stands outside it, which lets ShowPage hide the case together
            // with the pages.
            m_thingContent = ui.Group("Thing", () => ui.Row(() =>
            {
                ui.Column(k_caseWidth, () => m_case = ui.Case(k_caseHeight));
                ui.Stack(() =>
                {
                    m_defaultPage = ui.Group("Form", () => AddForm(ui));
                    m_uploadingPage = ui.Group("Uploading", () => AddUploading(ui));
                    m_publishCompletePage = ui.Group("Published", () => AddPublished(ui));
                });
            }));
            m_errorPage = ui.Group("Notice", () =>
            {
                // The message and the error plate share this page, and ShowNotice shows one of
                // them. "Back" returns to the form with the typed text and appears only after a
                // failed publication.
                m_message = ui.Message();
                m_errorPlate = ui.Error(out m_errorText, lines: 3);
                m_backButton = ui.Button("Back", Icons.Back, ShowForm);
            });
        });
    }

    private void AddForm(Ui ui)
    {
        ui.Detail("Title");
        // The callback does nothing, as the text is read only when "Publish" is pressed.
        m_titleInput = ui.TextField("What it is called", static () => { });
        m_titleInput.m_characterLimit = k_longestTitle;
        ui.Detail("Description");
        m_descriptionInput = ui.TextField("What it is, what it can do", static () => { });
        m_descriptionInput.m_characterLimit = k_longestDescription;
        ui.Spacer();
        // ShowForm switches this note on or off by whether the cloud service is only on this
        // computer.
        m_onlyHereNote = ui.Group("Only here", () => ui.Note(Icons.Info, "Only this computer can see it:<br>go online to share it."));
        m_publishButton = ui.MainButton("Publish", Icons.Publish, PublishButtonPressed);
    }

    private void AddUploading(Ui ui)
    {
        // Both stay blank until ShowProgress writes the step and the percentage.
        m_uploadingTitleText = ui.Text("", lines: 2);
        m_progress = ui.Progress();
        // Here and on the next page no button stands where "Publish" was: some press that twice.
        ui.Button("Stop", Icons.Close, StopPressed);
    }

    private void AddPublished(Ui ui)
    {
        m_publishCompleteDescription = ui.Text("", lines: 2);
        ui.Row(() =>
        {
            // Shows the link or, when only this computer can see the thing, its code. "Copy" takes
            // m_copied instead of this text, since the link is shown here without its scheme.
            m_linkField = ui.TextField("Link", static () => { });
            m_linkField.m_keepsColour = true;
            ui.IconButton(Icons.Copy, "Copy", CopyPressed);
        });
        ui.Spacer();
        ui.Row(() =>
        {
            m_code = ui.CodePicture(k_codeSide);
            ui.Column(() =>
            {
                ui.Button("Open page", Icons.Link, OpenShareLinkInBrowser);
                ui.Spacer();
                m_codeNote = ui.Detail("", lines: 3);
            });
        });
    }
}
