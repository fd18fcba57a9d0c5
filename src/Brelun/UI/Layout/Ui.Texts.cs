using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A heading in the round font.</summary>
    public UIText3D Title(string text) => Text(UiKind.Title, text, UiStyle.k_titleText, text => text.m_font = Fonts.Round);

    /// <summary>Body text. Give the number of lines where the text comes later.</summary>
    public UIText3D Text(string text, int lines = 0) => Text(UiKind.Text, text, UiStyle.k_labelText, lines: lines);

    /// <summary>Small print: units, notes, second lines.</summary>
    public UIText3D Detail(string text, int lines = 0) =>
        Text(UiKind.Text, text, UiStyle.k_smallText, text => text.m_frontColor = UiStyle.s_soft, lines);

    /// <summary>A word in a tray of its own: what is the case now, not something to press.</summary>
    public UIText3D Sign(string text)
    {
        SceneObject sceneObject = Child(text);
        UIText3D sign = AddText(sceneObject, text, UiStyle.k_labelText);
        Add(new UiLeaf(UiKind.Tray, Measure(sign).Width + 2 * UiStyle.k_captionInset, UiStyle.k_widgetHeight, (middle, size) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_grooveHeight);
            Cover(Child("Tray", sceneObject), UiStyle.Groove(size), m_assets.Flat(UiStyle.s_groove));
        }) { Object = sceneObject });
        return sign;
    }

    private UIText3D Text(UiKind kind, string content, float size, Action<UIText3D>? configure = null, int lines = 0)
    {
        SceneObject sceneObject = Child(content.Length > 0 ? content : "Text");
        UIText3D text = AddText(sceneObject, content, size);
        text.m_alignment = TextJustify.Left;
        text.m_textAnchor = TextAnchor.UpperCenter;
        configure?.Invoke(text);
        Add(new UiLeaf(kind, MathF.Min(Measure(text).Width, UiStyle.k_leastTextWidth), HeightFor, Place));
        return text;

        float HeightFor(float width)
        {
            text.m_lineWidth = 0;
            TextSize measured = Measure(text);
            if (measured.Width > width)
            {
                text.m_lineWidth = width;
                measured = Measure(text);
            }
            int count = Math.Max(measured.Lines, lines);
            return size * (1 + (count - 1) * TextStyle.k_linePitch);
        }

        void Place(Vector2 middle, Vector2 room)
        {
            if (lines > 0 || kind == UiKind.Title)
            {
                text.m_lineWidth = room.X;
                text.m_mostLines = Math.Max(Measure(text).Lines, lines);
            }
            sceneObject.Transform.LocalPosition = new Vector3(middle + new Vector2(-room.X / 2, room.Y / 2), 0);
        }
    }

    /// <summary>Letters that stand on the ground of their object, in the middle of it.</summary>
    private static UIText3D AddText(SceneObject sceneObject, string content, float size) => AddText<UIText3D>(sceneObject, content, size);

    private static T AddText<T>(SceneObject sceneObject, string content, float size) where T : UIText3D, new() => sceneObject.Add<T>(text =>
    {
        text.m_text = content;
        text.m_size = size;
        text.m_depth = UiStyle.k_letterDepth;
        text.m_anchorZ = ZAnchor.Back;
    });

    private TextSize Measure(UIText3D text) => m_letters.Measure(text.m_text, text.GetStyle());
}
