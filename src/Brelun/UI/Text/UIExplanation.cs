namespace Brelun.UI;

/// <summary>Two lines about what is pointed at, or about whose menu it is: a name and a few words.</summary>
public class UIExplanation : Component
{
    [Authored] public UIText3D m_name = null!, m_words = null!;

    private (string Name, string Words) m_rest = ("", "");
    private UIElement3D? m_pointed;

    /// <summary>Sets what it says while nothing is pointed at.</summary>
    public void SetRest(string name, string words)
    {
        m_rest = (name, words);
        m_pointed = null;
        Show(m_rest);
    }

    /// <param name="explain">Asked whenever a pointer comes.</param>
    public void ExplainWhilePointed(UIElement3D element, Func<(string Name, string Words)> explain)
    {
        element.AddOnPointerEnterListener(() =>
        {
            m_pointed = element;
            Show(explain());
        });
        element.AddOnPointerExitListener(() =>
        {
            if (m_pointed == element)
                SetRest(m_rest.Name, m_rest.Words);
        });
    }

    protected virtual void Fit() { }

    private void Show((string Name, string Words) lines)
    {
        m_name.SetText(lines.Name);
        m_words.SetText(lines.Words);
        Fit();
    }
}
