/*
 * Serves a flat panel's button by passing presses and enabling on to a UIButton3D and wording to a
 * UIText3D, which may be absent; then the calls about text do nothing. It remembers the text's
 * normal colour, so that disabling can dim the text and enabling can bring the colour back.
 * Listeners for hovering and pointers throw.
 */
namespace Brelun.Manipulation;

[Agreed]
public sealed class UIButton : UICanvasElement, I_UIButton
{
    private static readonly Colour s_disabled = UiStyle.s_dim;

    [Authored] public UIButton3D m_buttonComponent = null!;
    [Authored(optional: true)] public UIText3D? m_textComponent;

    private Colour m_defaultColor = Colour.White;
    private bool m_isInteractable = true;

    protected override void OnCreated() => m_defaultColor = m_textComponent.OrNull()?.m_frontColor ?? m_defaultColor;

    public override void SetInteractionEnabled(bool isEnabled)
    {
        m_isInteractable = isEnabled;
        m_buttonComponent.SetInteractionEnabled(isEnabled);
        m_textComponent.OrNull()?.SetColour(isEnabled ? m_defaultColor : s_disabled);
    }

    public void SetButtonText(string text) => m_textComponent.OrNull()?.SetText(text);

    /// <summary>Sets the colour of the text, seen as long as the button can be pressed.</summary>
    public void SetTextColor(Colour colour)
    {
        // Kept even while the button is disabled: the text stays dim, and the next
        // SetInteractionEnabled(true) shows the new colour.
        m_defaultColor = colour;
        if (m_isInteractable)
            m_textComponent.OrNull()?.SetColour(colour);
    }

    /// <summary>
    /// Gives the colour for the enabled state, even while the text is shown dim.
    /// </summary>
    public Colour GetTextColor() => m_defaultColor;
    public void SetTextLocalPosition(Vector3 position) => m_textComponent.OrNull()?.Transform.LocalPosition = position;
    public void AddOnClickListener(Action listener) => m_buttonComponent.AddOnClickListener(listener);
    public void AddOnPointerHoverListener(Action listener) => throw Unsupported("hovering");
    public void AddOnPointerEnterListener(Action listener) => throw Unsupported("pointer");
    public void AddOnPointerExitListener(Action listener) => throw Unsupported("pointer");
}
