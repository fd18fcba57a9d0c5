/*
 * Builds the controls of the YouTube content: the preview with its picture, title, author and a
 * quality choice. The quality popup's text and the toggle that starts switched on both stand for
 * 720p, so they have to be changed together. SetUp in the other half later hides the qualities the
 * device cannot play.
 */
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Menus;

public sealed partial class ImportWindowYoutubeContent
{
    internal void Layout(Ui ui)
    {
        m_deployableButton = ui.PictureHollow(ImportWindow.k_hollowHeight, out m_previewModel, out m_hintText);
        m_pulledOut = PulledOut.AddTo(m_previewModel, canHang: true);
        m_picture = WebPicture.AddTo(m_previewModel);
        m_titleText = ui.Text("", lines: 1);
        m_authorText = ui.Detail("", lines: 1);
        ui.Row(() =>
        {
            ui.Label("Quality", ImportWindow.k_labelWidth);
            m_qualityPopupButton = ui.Popup(s_qualities[1], () => m_qualityToggleGroup = ui.Options(QualityToggleChanged, s_qualities));
            m_qualityToggleGroup.m_togglesToPreregister[(int)YoutubeQuality.p720].IsOn = true;
        });
    }
}
