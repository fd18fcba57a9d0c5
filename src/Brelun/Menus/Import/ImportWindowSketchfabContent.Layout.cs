/*
 * Builds the controls of the Sketchfab content: preview, name, author, description, model figures,
 * licence, collider and animation. It fills the fields that Show, ShowLicence and ShowSize write
 * to later, so it has to run before a model is displayed. Most texts start empty because they
 * depend on the model's details.
 */
using Brelun.Content;

namespace Brelun.Menus;

public sealed partial class ImportWindowSketchfabContent
{
    private const float k_hollowHeight = 0.095f;

    internal void Layout(Ui ui)
    {
        m_deployableButton = ui.PictureHollow(k_hollowHeight, out m_previewModel, out m_hintText);
        m_pulledOut = PulledOut.AddTo(m_previewModel, canHang: false);
        m_modelNameText = ui.Text("", lines: 1);
        m_authorText = ui.Detail("", lines: 1);
        m_descriptionText = ui.Detail("", lines: 2);
        ui.Row(() =>
        {
            m_trianglesText = ui.Detail("", lines: 1);
            m_fileSizeText = ui.Detail("", lines: 1);
            // The two notes share one place: ShowSize turns on one and turns off the other, and
            // Show hides both until the size is known.
            ui.Stack(() =>
            {
                m_warningsPopup = ui.Group("Large", () => ui.Note(Icons.Error, "Large"));
                m_lightNote = ui.Group("Light", () => ui.Row(() => ui.Detail("Draws quickly", lines: 1), UiStyle.k_stepIcon));
            });
        });
        ui.Row(() =>
        {
            ui.Label("Licence", ImportWindow.k_labelWidth);
            m_licenseButton = ui.Popup("Licence", () => m_licenseText = ui.Text("", lines: 8));
        });
        ui.Row(() =>
        {
            ui.Label("Collider", ImportWindow.k_labelWidth);
            // The options come from s_colliders, so a toggle's index also finds its label in
            // ColliderToggleChanged.
            m_colliderPopupButton = ui.Popup("Box", () => m_colliderToggleGroup = ui.Options(ColliderToggleChanged, s_colliders));
            m_colliderPopupButton.m_explanation = ColliderModeSelect.k_meaning;
        });
        // Nothing happens on a press, since PreparePlacement reads the toggle's state when it is
        // needed.
        m_animatedToggle = ui.Toggle("Play its animation", () => { });
    }
}
