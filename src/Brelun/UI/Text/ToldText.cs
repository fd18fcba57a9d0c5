namespace Brelun.UI;

/// <summary>Keeps a text in the words of whatever the user has in the hands, until something else is written there.</summary>
internal sealed class ToldText : Component
{
    private UIText3D m_text = null!;
    private HowTo? m_told;
    private string m_before = "";

    /// <summary>The words of <see cref="m_told"/> that are shown, and the text that they became.</summary>
    private string? m_words, m_shown;

    /// <param name="before">Stands there for every device.</param>
    internal static void Tell(UIText3D text, HowTo how, string before)
    {
        if (text.Get<ToldText>() is not { } told)
        {
            text.SceneObject.Add<ToldText>(told => told.Begin(text, how, before));
            return;
        }
        told.Begin(text, how, before);
        told.Follow();
    }

    private void Begin(UIText3D text, HowTo how, string before) => (m_text, m_told, m_before, m_words) = (text, how, before, null);

    protected override void OnEnabled() => Follow();
    protected override void OnFrame() => Follow();

    private void Follow()
    {
        if (m_words is not null && m_text.m_text != m_shown)
            m_told = null;
        if (m_told is null || m_told.Choose(World) is var words && ReferenceEquals(words, m_words))
            return;
        m_words = words;
        m_text.SetText(m_shown = m_before + HowTo.NameKeys(words, World));
    }
}
