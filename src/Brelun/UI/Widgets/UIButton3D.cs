/*
 * Adds to the captioned widget a text with its own materials, an icon that can be swapped, and
 * setters that log an error when their container is missing. The position setters check the
 * container and leave the placing to the base class.
 */
namespace Brelun.UI;

public partial class UIButton3D : UICaptionedElement3D
{
    /// <summary>Whether a click is heard.</summary>
    [Authored(optional: true)] public bool m_clickFeedback = true;

    private SceneObject? m_currentIcon;
    private object? m_metadata3;

    /// <summary>
    /// A hover caption starts hidden each time the button is enabled; ShowHoverCaption leaves
    /// permanent captions alone.
    /// </summary>
    protected override void OnEnabled() => ShowHoverCaption(false);

    /// <summary>Changes nothing without a text; without one of the materials the caption keeps its own.</summary>
    public void SetButtonText(string? text, Material? front, Material? side)
    {
        if (text is null)
            return;
        // Materials count only as a pair: with either missing, the inherited overload sets the
        // text.
        if (front is null || side is null)
            SetButtonText(text);
        else
            m_myText.OrNull()?.SetText(text, front, side);
    }

    public override void SetTextLocalPosition(Vector3 position)
    {
        // A change of shape doesn't pass through this check, since On3DModelChanged places the
        // text by a private method of the base. A button without a text container is therefore
        // reported only when a caller asks for a position.
        if (!m_textContainer.IsAlive())
            Log.Error("No im_textContainer!");
        else
            base.SetTextLocalPosition(position);
    }

    /// <summary>Turns the text by these degrees.</summary>
    [Agreed]
    public void SetTextLocalRotation(Vector3 degrees)
    {
        if (!m_textContainer.IsAlive())
            Log.Error("No im_textContainer!");
        else
            m_textContainer.Transform.LocalEuler = degrees;
    }

    public override void SetIconLocalPosition(Vector3 position)
    {
        if (!m_iconContainer.IsAlive())
            Log.Error("No icon container!");
        else
            base.SetIconLocalPosition(position);
    }

    /// <summary>Sets the icon. Null takes it away.</summary>
    public void SetIcon(Template? icon)
    {
        if (!m_iconContainer.IsAlive())
        {
            Log.Error("No icon container!");
            return;
        }
        // Only an icon made by an earlier call goes; whatever else the container holds stays.
        m_currentIcon.OrNull()?.Destroy();
        m_currentIcon = icon is null ? null : World.Instantiate(icon, m_iconContainer);
    }

    public void SetMetadata3(object? value) => m_metadata3 = value;
    [Agreed]
    public object? GetMetadata3() => m_metadata3;
}
