namespace Brelun.UI;

/// <summary>The tag below a widget: all of a caption that had to be cut, or what a press does.</summary>
public abstract partial class UICaptionedElement3D
{
    /// <summary>Seconds: who only passes by reads nothing.</summary>
    private const float k_timeToExplain = 0.4f;

    private SceneObject? m_tag;

    private bool IsCaptionWhole => m_showTextOnHighlight || m_myText.OrNull() is not { m_mostLines: > 0 } text
        || m_textContainer!.IsActive && TextService.Instance.OrNull()?.Measure(text).IsCut != true;

    /// <summary>Whether the tag has room: below a widget that has opened something, it would lie half behind that.</summary>
    protected virtual bool HasRoomForTag => true;

    private void ShowTag()
    {
        if (!IsCaptionWhole)
            ShowTag(m_myText!.m_text);
        else if (m_explanation.Length > 0)
            After(k_timeToExplain, Explain);
    }

    private void Explain() => ShowTag(m_explanation);

    protected void HideTag()
    {
        Cancel(Explain);
        m_tag.OrNull()?.Destroy();
        m_tag = null;
    }

    private void ShowTag(string words)
    {
        if (!HasRoomForTag || FindFace() is not { } face)
            return;
        HideTag();
        m_tag = World.Instantiate(Ui.WholeCaptionTemplate, SceneObject);
        // Over the lower edge of a flat widget it hides no letters, neither of this one nor of the next below.
        float below = face.Height > 1.1f * UiStyle.k_widgetHeight ? UiStyle.k_belowWidget : -UiStyle.k_tagLap;
        UITag tag = m_tag.Get<UITag>()!;
        tag.SetText(words);
        // A longer one begins where the widget does: left of that is another page or column.
        m_tag.Transform.LocalPosition = new Vector3(
            face.X + MathF.Max(face.Width, tag.Width) / 2, face.Y - UiStyle.k_tagHeight / 2 - below, -UiStyle.k_popupLift);
        KeepWithinWindow(tag);
    }

    /// <summary>What is seen of the widget's shape.</summary>
    private Rect? FindFace()
    {
        if (m_myModel.OrNull() is UIButton3DModelArc arc)
        {
            Vector2 size = new(arc.MiddleWidth, arc.outerRadius - arc.innerRadius);
            return Rect.Between(arc.Middle - size / 2, arc.Middle + size / 2);
        }
        return m_myModel.OrNull()?.Get<BoxCollider>() is { } slab ? new Rect(-slab.Size.X / 2, -slab.Size.Y / 2, slab.Size.X, slab.Size.Y) : null;
    }

    private void KeepWithinWindow(UITag tag)
    {
        SceneObject? window = SceneObject;
        while (window is not null && window.FindChild("Body")?.Layer != Layers.UI_BACKGROUND)
            window = window.Parent;
        if (window?.FindChild("Body")?.Get<BoxCollider>() is not { } body)
            return;
        float room = MathF.Max(0, (body.Size.X - tag.Width) / 2 - UiStyle.k_windowPadding - UiStyle.k_platePadding);
        Vector3 place = body.Transform.ToLocalPoint(tag.Transform.Position);
        tag.Transform.Position = body.Transform.ToWorldPoint(place with { X = Math.Clamp(place.X, -room, room) });
    }
}
