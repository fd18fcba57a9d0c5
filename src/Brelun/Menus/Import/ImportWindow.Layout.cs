namespace Brelun.Menus;

public sealed partial class ImportWindow
{
    private const float k_width = 0.19f, k_height = 0.276f;

    /// <summary>Height of the place for pictures and films, and width of the words before a choice.</summary>
    internal const float k_hollowHeight = 0.174f, k_labelWidth = 0.053f;

    /// <summary>Height of a page below the title line. All have the same, so that the window never jumps.</summary>
    private const float k_pageHeight = k_height - 2 * UiStyle.k_platePadding - UiStyle.k_widgetHeight - UiStyle.k_belowTitle;

    /// <summary>Degrees by which the window is turned to the eyes, like a second leaf of a screen.</summary>
    private const float k_turn = 22;

    internal static readonly Template Template = Ui.Part<ImportWindow>("Import window", (window, ui) => window.Layout(ui));

    /// <summary>Adds the place for the window beside the menu in its larger size, their upper edges level.</summary>
    internal static Transform AddPlaceBeside(UIWindowBody menu)
    {
        (float sin, float cos) = MathF.SinCos(k_turn * MathF.PI / 180);
        float edge = menu.m_wideSize.X - menu.m_size.X / 2 + UiStyle.k_betweenGroups;
        Transform place = menu.World.CreateObject("Import window place", menu.SceneObject).Transform;
        place.SetLocalPose(new Vector3(edge + cos * k_width / 2, (menu.m_size.Y - k_height) / 2, -sin * k_width / 2), Rotation.FromEuler(0, k_turn, 0));
        return place;
    }

    private void Layout(Ui ui)
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        ui.Row(() =>
        {
            m_windowTitleText = ui.Title("Brelun XR Import");
            ui.CloseButton(DismissButtonPressed);
        });
        ui.Stack(() =>
        {
            m_imageContent = ui.Group<ImportWindowImageContent>("Picture", content => content.Layout(ui), k_pageHeight);
            m_sketchfabContent = ui.Group<ImportWindowSketchfabContent>("Model", content => content.Layout(ui), k_pageHeight);
            m_youtubeContent = ui.Group<ImportWindowYoutubeContent>("Film", content => content.Layout(ui), k_pageHeight);
            m_brelunContent = ui.Group<ImportWindowBrelunContent>("Published thing", content => content.Layout(ui), k_pageHeight);
            m_errorPage = ui.Group("Message", () => ui.Row(() =>
            {
                m_errorText = ui.Message();
                ui.Column(UiStyle.k_widgetHeight, () => m_tooltipContainer = ui.Group("Explained", () => m_tooltip = ui.Help(TooltipID.SKETCHFAB_LOGIN)));
            }));
            m_confirmPage = ui.Group("Question", () =>
            {
                m_confirmText = ui.Message();
                ui.Answers(ConfirmButtonPressed, CancelButtonPressed);
                ui.Row(() =>
                {
                    ui.Button("Yes", Icons.Confirm, ConfirmButtonPressed);
                    ui.Button("No", Icons.Close, CancelButtonPressed);
                });
            });
        });
    }
}
