/*
 * Sets state, texts and buttons together, so that what is seen fits m_currentState. The larger
 * methods each show one state and use the small ones below to switch the alternatives.
 */
namespace Brelun.Menus;

/// <summary>What a published thing says and offers in each state.</summary>
public sealed partial class AssetBody
{
    private void ShowAsFound()
    {
        m_currentState = ImportState.EXPANDED;
        m_title.SetText(Title);
        // Words of the publisher go in as plain text, unlike the fixed texts, whose <br> is meant
        // as markup.
        m_description.SetPlainText(Description);
        ShowWords(m_wordsContent);
        ShowButtons(m_downloadButton, "Close");
    }

    private void ShowAsReady()
    {
        m_currentState = ImportState.DOWNLOAD_COMPLETE;
        // This is also the way back from a cancelled scene question.
        m_isAsking = false;
        m_title.SetText("Download<br>Complete!");
        m_description.SetText(IsScene ? "Press its picture<br>to load it." : "Pull it off its disc<br>into the room.");
        ShowWords(m_wordsContent);
        ShowButtons(m_optionsButton, "Close");
        // Only objects can be pulled out; a scene is loaded by a press on its picture.
        if (!IsScene)
            m_crystalButton.SetCanBeTaken(this);
        OptionsLender.OfferAt(m_crystalButton, AddOptions);
    }

    private void ShowError(string why)
    {
        m_currentState = ImportState.ERROR;
        m_title.SetText("Error");
        m_errorText.SetText(why);
        ShowWords(m_errorPlate);
        ShowSingle(Icons.Confirm, "Ok");
        // Without a Closed handler "Ok" would do nothing, so it is hidden.
        m_singleButton.SetActive(Closed is not null);
    }

    private void ShowProgress(float progress)
    {
        m_progress.SetProgress(progress);
        // Cut off, not rounded: 0.429 shows 42%, and 100% needs a full 1.
        m_progress.SetName($"{(int)(progress * 100)}%");
    }

    private void ShowWords(SceneObject shown)
    {
        foreach (SceneObject content in (ReadOnlySpan<SceneObject>)[m_wordsContent, m_progressContent, m_errorPlate])
            content.SetActive(content == shown);
    }

    private void ShowButtons(UIButton3D left, string right)
    {
        foreach (UIButton3D button in (ReadOnlySpan<UIButton3D>)[m_downloadButton, m_optionsButton, m_yesButton])
            button.SetActive(button == left);
        m_rightButton.SetButtonText(right);
        m_buttonsContent.SetActive(true);
        m_singleButton.SetActive(false);
    }

    private void ShowSingle(string icon, string text)
    {
        m_singleButton.SetLabel(icon, text);
        m_buttonsContent.SetActive(false);
        m_singleButton.SetActive(true);
    }
}
