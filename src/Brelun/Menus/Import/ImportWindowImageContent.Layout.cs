/*
 * Builds the controls of the image content and fills the fields that the other half of the class
 * reads. The preview comes first, since the pull-out handle, the loading ring and the picture are
 * attached to it. The file size, source badges and collider choice sit in one group, so ShowLoaded
 * can hide them together while the ring turns.
 */
using Brelun.Content;

namespace Brelun.Menus;

public sealed partial class ImportWindowImageContent
{
    private const float k_ringRadius = 0.018f;

    internal void Layout(Ui ui)
    {
        m_deployableButton = ui.PictureHollow(ImportWindow.k_hollowHeight, out m_previewModel, out m_hintText);
        m_pulledOut = PulledOut.AddTo(m_previewModel, canHang: true);
        // It goes along with the frame.
        m_loadingRing = ui.ProgressRing(m_previewModel.m_body, k_ringRadius);
        m_loadingRing.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_slabHeight);
        m_picture = WebPicture.AddTo(m_previewModel);
        m_titleText = ui.Text("", lines: 1);
        m_loadedContent = ui.Group("Loaded", () =>
        {
            ui.Row(() =>
            {
                m_fileSizeText = ui.Detail("", lines: 1);
                ui.Stack(() =>
                {
                    // Both badges are built here, and ShowPicture later switches them by the
                    // source named in the import's author.
                    m_giphyLogo = ui.Badge("From the GIFs", Icons.Gif, UiStyle.s_honey);
                    m_redditLogo = ui.Badge("From the pictures", Icons.Posts, UiStyle.s_periwinkle);
                }, growsHigh: false, growsWide: false);
            });
            ui.Row(() =>
            {
                ui.Label("Collider", ImportWindow.k_labelWidth);
                // The order of the options matters: ColliderToggleChanged reads index 0 as None
                // and 1 as Box, and PreparePlacement casts the index straight to a CollisionMode.
                m_colliderPopupButton = ui.Popup("Box", () => m_colliderToggleGroup = ui.Options(ColliderToggleChanged, "None", "Box"));
                m_colliderPopupButton.m_explanation = ColliderModeSelect.k_meaning;
            });
        });
    }
}
