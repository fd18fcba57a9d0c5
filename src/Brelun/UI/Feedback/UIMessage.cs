using Platform.Text;

namespace Brelun.UI;

/// <summary>Says in the place of something why it isn't there, and offers a way out.</summary>
public sealed class UIMessage : Component
{
    [Authored] public UIText3D m_what = null!, m_details = null!;
    [Authored] public UIButton3D m_wayOut = null!;

    private Vector3? m_placeBelowOneLine;
    private Action? m_onWayOut;

    protected override void OnCreated() => m_wayOut.AddOnClickListener(() => m_onWayOut?.Invoke());

    /// <param name="text">The first line is what happened, the others why or what to do.</param>
    public void Show(string text)
    {
        const string newLine = "<br>";
        int end = text.IndexOf(newLine, StringComparison.Ordinal);
        SceneObject.SetActive(true);
        m_what.SetText(end < 0 ? text : text[..end]);
        m_details.SetText(end < 0 ? "" : text[(end + newLine.Length)..]);
        m_wayOut.SetActive(false);
    }

    /// <param name="wayOut">Of the button that leads out.</param>
    public void Show(string text, string icon, string wayOut, Action onWayOut)
    {
        Show(text);
        m_onWayOut = onWayOut;
        m_wayOut.SetActive(true);
        m_wayOut.SetLabel(icon, wayOut);
        int lines = m_details.HasVisibleText() ? TextService.Instance.Measure(m_details).Lines : 0;
        // It may be filled before it is shown for the first time.
        m_placeBelowOneLine ??= m_wayOut.Transform.LocalPosition;
        m_wayOut.Transform.LocalPosition = m_placeBelowOneLine.Value - new Vector3(0, (lines - 1) * TextStyle.k_linePitch * m_details.m_size, 0);
    }

    public void Hide() => SceneObject.SetActive(false);
}
