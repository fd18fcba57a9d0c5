namespace Brelun.Manipulation;

/// <summary>A page of a hand menu: a disc in the middle and petals around it.</summary>
public partial class HandUIPage : UIPage3D
{
    /// <summary>Radius of the disc that the cursor moves on; 0 for a page without one.</summary>
    [Authored(optional: true)] public float m_cursorDiskRadius = 0.02f;

    [Authored(optional: true)] public float m_cursorDiskHeight = 0.005f;

    /// <summary>The hand's cursor takes <see cref="m_vfxColor"/> while the page shows.</summary>
    [Authored(optional: true)] public bool m_changeVFXColors;

    [Authored(optional: true)] public Colour m_vfxColor = UiStyle.s_honey;

    private BodyPart? m_bodyPart;
    private BPInputType m_bodyPartInputType;

    public BodyPart? GetBodyPart() => m_bodyPart.OrNull();

    /// <summary>The hand menu that shows this page. Null, and a note in the log, before <see cref="UIPage3D.SetParentWindow"/>.</summary>
    public HandUIWindow? GetParentHandUIWindow()
    {
        if (GetParentWindow().OrNull() is HandUIWindow window)
            return window;
        Log.Error("The window was never set, use SetParentWindow first");
        return null;
    }

    protected EditModeHandUIWindow? GetEditModeWindow() => GetParentHandUIWindow() as EditModeHandUIWindow;

    public virtual void SetBodyPart(BPNode node)
    {
        if (node == BPNode.None)
        {
            m_bodyPart = null;
            return;
        }
        m_bodyPart = PlayerManager.Instance.GetLocalPlayer()?.GetBodyPart(node);
        m_bodyPartInputType = BodyPartManager.Instance.GetBodyPartInputType(node);
    }

    public virtual void BodyPartInputTypeChanged(BPInputType inputType) { }

    public override void SetActive(bool value)
    {
        base.SetActive(value);
        if (GetParentWindow().OrNull() is not HandUIWindow window)
            return;
        if (m_cursorDiskRadius > 0)
            window.ShowTouchpadCursor(FindReachOfThumb(), m_cursorDiskHeight);
        else
            window.HideTouchpadCursor();
        if (m_changeVFXColors)
            window.SetContextMenuAvailable(m_vfxColor);
        else
            window.ResetToNoContextMenuAvailable();
    }

    [Agreed]
    public void DisplayFloatingText(string text) => GetParentHandUIWindow()?.DisplayFloatingText(text);
    public void DisplayFloatingTextAtCursorLoc(string text) => GetParentHandUIWindow()?.DisplayFloatingTextAtCursorLoc(text);
}
