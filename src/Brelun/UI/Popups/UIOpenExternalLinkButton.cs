namespace Brelun.UI;

/// <summary>Asks in a popup before it opens a web page.</summary>
[Agreed]
public sealed class UIOpenExternalLinkButton : UIButton3DPopupMenu
{
    [Authored] public string m_url = "";

    /// <summary>Opens the link, for the button in the popup.</summary>
    [Agreed]
    public void OnOpenPressed() => GameUtils.OpenURL(m_url);
}
