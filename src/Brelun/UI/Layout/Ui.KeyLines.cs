using Platform.Text;

namespace Brelun.UI;

/// <summary>Keys of the real keyboard and the mouse, to show what they do.</summary>
public sealed partial class Ui
{
    /// <summary>In the place of a key's letter: the mouse, with the part to use marked.</summary>
    public const string MouseMove = "Mouse", MouseLeft = "Mouse left", MouseRight = "Mouse right", MouseWheel = "Mouse wheel";

    private static readonly Vector2 s_mouse = new(0.0115f, 0.0155f);

    /// <summary>A line with key caps and what they do.</summary>
    /// <param name="wordsAt">From the first cap on; the same for all lines below each other.</param>
    /// <param name="keys">Letters or short names, icons, or one of the mouse's parts.</param>
    /// <returns>The words, which may change.</returns>
    public UIText3D KeyLine(string words, float wordsAt, params ReadOnlySpan<string> keys)
    {
        SceneObject line = Child(words);
        float x = 0;
        var caps = new List<SceneObject>();
        foreach (string key in keys)
        {
            (SceneObject cap, float width) = key.StartsWith(MouseMove, StringComparison.Ordinal) ? AddMouse(line, key) : AddCap(line, key);
            cap.Transform.LocalPosition = new Vector3(x + width / 2, 0, -UiStyle.k_capHeight);
            x += width + UiStyle.k_betweenCaps;
            caps.Add(cap);
        }
        UIText3D text = AddText(Child("Words", line), words, UiStyle.k_labelText);
        text.m_alignment = TextJustify.Left;
        float start = wordsAt > 0 ? MathF.Max(wordsAt, x) : x + UiStyle.k_betweenEquals;
        text.Transform.LocalPosition = new Vector3(start, 0, 0);
        Add(new UiLeaf(UiKind.Slab, start + Measure(text).Width, UiStyle.k_capSide, (middle, size) =>
            line.Transform.LocalPosition = new Vector3(middle.X - size.X / 2, middle.Y, 0)) { Object = line });
        return text;
    }

    public UIText3D KeyLine(string words, params ReadOnlySpan<string> keys) => KeyLine(words, UiStyle.k_keyWords, keys);

    private (SceneObject Cap, float Width) AddCap(SceneObject line, string key)
    {
        SceneObject cap = Child(key, line);
        bool isIcon = char.IsSurrogate(key[0]);
        UIText3D letters = isIcon ? AddIcon(Child("Icon", cap), key, UiStyle.k_stepIcon) : AddText(Child("Letters", cap), key, UiStyle.k_smallText);
        float width = isIcon ? UiStyle.k_capSide : MathF.Max(UiStyle.k_capSide, Measure(letters).Width + 2 * UiStyle.k_cellInset);
        Cover(cap, new Slab(width, UiStyle.k_capSide, UiStyle.k_cellRadius) { Thickness = UiStyle.k_capHeight }, m_assets.Rest);
        return (cap, width);
    }

    private (SceneObject Mouse, float Width) AddMouse(SceneObject line, string part)
    {
        SceneObject mouse = Child(part, line);
        Cover(mouse, new Slab(s_mouse.X, s_mouse.Y, s_mouse.X / 2) { Thickness = UiStyle.k_capHeight }, m_assets.Rest);
        (Vector2 place, Vector2 size) = part switch
        {
            MouseLeft => (new Vector2(-0.0021f, 0.0032f), new Vector2(0.0042f, 0.0058f)),
            MouseRight => (new Vector2(0.0021f, 0.0032f), new Vector2(0.0042f, 0.0058f)),
            MouseWheel => (new Vector2(0, 0.003f), new Vector2(0.0026f, 0.0066f)),
            _ => (Vector2.Zero, s_mouse - new Vector2(0.0034f)),
        };
        SceneObject mark = Child("Mark", mouse);
        mark.Transform.LocalPosition = new Vector3(place, -2 * UiStyle.k_hair);
        Cover(mark, new Slab(size.X, size.Y, size.X / 2) { Thickness = UiStyle.k_hair, Bevel = 0, Shadow = 0 }, m_assets.Flat(UiStyle.s_cream));
        return (mouse, s_mouse.X);
    }
}
