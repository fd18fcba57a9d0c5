/*
 * Builds the controls of a published thing and ties them to the methods of AssetBody. Both
 * templates call the same Layout, one inside a framed window, the other in a bare column for a
 * page. Layout fills the authored fields that the rest of the class writes to. Things that exclude
 * each other share a stack, and ShowWords, ShowButtons and ShowSingle choose which of them is
 * active.
 */
namespace Brelun.Menus;

public sealed partial class AssetBody
{
    private const float k_width = 0.21f, k_caseSide = 0.08f, k_aboutWidth = 0.15f;

    /// <summary>Width on a page, beside the main menu's page title and on its plate.</summary>
    private const float k_widthOnPage = 0.19f;

    [Authored] public UIText3D m_title = null!, m_description = null!, m_errorText = null!, m_wholeText = null!, m_authorText = null!;
    [Authored] public ButtonWithCase m_crystalButton = null!;
    [Authored] public UIProgressBar m_progress = null!;
    [Authored] public UIButton3D m_downloadButton = null!, m_optionsButton = null!, m_yesButton = null!;
    [Authored] public UIButton3D m_rightButton = null!, m_singleButton = null!, m_sourceButton = null!;
    [Authored] public UIButton3DPopupMenu m_aboutButton = null!;
    [Authored] public SceneObject m_wordsContent = null!, m_progressContent = null!, m_errorPlate = null!, m_buttonsContent = null!;

    /// <summary>A published thing in a window of its own.</summary>
    internal static readonly Template WindowTemplate = Ui.Part<AssetBody>("Asset", (body, ui) =>
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        Layout(body, ui);
    });

    /// <summary>A published thing without a ground, to lie on that of a page.</summary>
    internal static readonly Template PageTemplate = Ui.Part<AssetBody>("Asset", (body, ui) => ui.Column(k_widthOnPage, () => Layout(body, ui)));

    public static void Layout(AssetBody body, Ui ui)
    {
        ui.Row(() =>
        {
            // The picture is a button too: pressing it asks whether to load a scene, pulling at it
            // takes an object.
            ui.Column(k_caseSide, () => body.m_crystalButton = ui.ThingButton(k_caseSide, body.PreviewPressed));
            ui.Column(() =>
            {
                body.m_title = ui.Title("Download<br>Complete!");
                // Description, progress and error are alternatives; ShowWords leaves exactly one
                // of them active.
                ui.Stack(() =>
                {
                    body.m_wordsContent = ui.Group("Words", () => body.m_description = ui.Text("", lines: 3));
                    body.m_progressContent = ui.Group("Downloading", () => body.m_progress = ui.Progress());
                    body.m_errorPlate = ui.Error(out body.m_errorText, lines: 3);
                }, growsHigh: false);
            });
        });
        ui.Stack(() =>
        {
            body.m_buttonsContent = ui.Group("Buttons", () => ui.Row(() =>
            {
                // Not one with changing words: the second half of a double click does nothing where the button has gone.
                ui.Stack(() =>
                {
                    body.m_downloadButton = ui.Button("Download", Icons.Import, body.Download);
                    body.m_optionsButton = ui.Button("Options", Icons.Options, body.ShowOptions);
                    body.m_yesButton = ui.Button("Yes", Icons.Confirm, body.LoadScene);
                }, growsHigh: false);
                // Its text changes between "Close" and "Cancel" but the handler stays: NoPressed
                // looks at m_isAsking to tell them apart.
                body.m_rightButton = ui.Button("Close", Icons.Close, body.NoPressed);
                // Show fills these texts. The source button stays hidden until the preview names a
                // model.
                body.m_aboutButton = ui.IconPopup(Icons.Info, "About it", k_aboutWidth, () =>
                {
                    body.m_wholeText = ui.Detail("", lines: 8);
                    body.m_authorText = ui.Detail("", lines: 1);
                    body.m_sourceButton = ui.Button("Its model", Icons.Link, body.OpenSourceModel);
                });
            }));
            // Takes the place of the whole row during a download ("Stop") and after an error
            // ("Ok"). ErrorAcceptPressed decides by the state which is meant.
            body.m_singleButton = ui.Button("Stop", Icons.Close, body.ErrorAcceptPressed);
        }, growsHigh: false);
    }
}
