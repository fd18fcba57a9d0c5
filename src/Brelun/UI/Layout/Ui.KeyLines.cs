using Platform.Input;
using Platform.Text;

namespace Brelun.UI;

/// <summary>Keys of the real keyboard, the mouse and game controllers, to show what they do.</summary>
public sealed partial class Ui
{
    /// <summary>Names for the mouse in the place of a key's letter, with the part to use marked.</summary>
    public const string MouseMove = "Mouse", MouseLeft = "Mouse left", MouseRight = "Mouse right", MouseWheel = "Mouse wheel";

    /// <summary>Room on a slab before its first key cap, and between its last one and the words.</summary>
    private const float k_beforeCaps = 0.003f, k_afterCaps = 0.0045f;

    private static readonly Vector2 s_mouse = new(0.0115f, 0.0155f);

    /// <summary>How keys look on one kind of card.</summary>
    private readonly record struct CapLook(float Width, float Height, float Radius, Material Material);

    private CapLook PlainCap => new(UiStyle.k_capSide, UiStyle.k_capSide, UiStyle.k_cellRadius, m_assets.Rest);

    private CapLook SlabCap => PlainCap with { Material = m_assets.Flat(UiStyle.s_body) };

    /// <summary>The buttons of a game controller.</summary>
    private CapLook RoundCap => PlainCap with { Radius = UiStyle.k_capSide / 2 };

    /// <summary>A line with key caps and what they do.</summary>
    /// <param name="wordsAt">From the first cap on; the same for all lines below each other.</param>
    /// <param name="keys">Letters or short names, icons, or one of the mouse's parts.</param>
    /// <returns>The words, which may change.</returns>
    public UIText3D KeyLine(string words, float wordsAt, params ReadOnlySpan<string> keys) => AddKeyLine(words, wordsAt, keys, PlainCap, []);

    public UIText3D KeyLine(string words, params ReadOnlySpan<string> keys) => KeyLine(words, UiStyle.k_keyWords, keys);

    /// <summary>Buttons of a game controller, and what they do.</summary>
    public UIText3D PadLine(string words, params ReadOnlySpan<string> buttons) => AddKeyLine(words, UiStyle.k_pressedKeyWords, buttons, RoundCap, []);

    /// <summary>The mouse can press these keys on the card itself.</summary>
    /// <param name="names">What stands on them.</param>
    public UIText3D PressedKeyLine(string words, ReadOnlySpan<string> names, ReadOnlySpan<Key> keys, float wordsAt = UiStyle.k_pressedKeyWords) =>
        AddKeyLine(words, wordsAt, names, PlainCap with { Width = UiStyle.k_pressedCapWidth, Height = UiStyle.k_pressedCapHeight }, keys);

    /// <summary>Keeps the key of a line down while something is on.</summary>
    /// <param name="words">Of the line.</param>
    public static void KeepDown(UIText3D words, Func<bool> isOn) => words.SceneObject.Parent!.Children[0].Add<SwitchedKey>(key => key.m_isOn = isOn);

    /// <summary>A card of one key before the view, without a window. The mouse presses the key there.</summary>
    /// <param name="keys">None for buttons of a game controller: such a card only tells.</param>
    public static Template KeySlab(string words, string[] names, params Key[] keys) => new(words, scope =>
    {
        var ui = new Ui(scope.Root);
        SceneObject slab = ui.Child("Slab");
        Vector2 size = ui.AddKeySlab(slab, words, names, keys);
        slab.Layer = Layers.UI_BACKGROUND;
        slab.Add<BoxCollider>(box => Fit(box, size, UiStyle.k_slabHeight));
    });

    /// <summary>A key on a card with other things, that the mouse can press there.</summary>
    public void KeyButton(string words, string[] names, params Key[] keys)
    {
        SceneObject slab = Child(words);
        Vector2 size = AddKeySlab(slab, words, names, keys);
        Add(new UiLeaf(UiKind.Slab, size.X, size.Y, (middle, _) => slab.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_slabHeight))
        {
            Object = slab,
            GrowsWide = false,
        });
    }

    /// <summary>A button that belongs to no window and names the keys that do the same, if there are any.</summary>
    public static Template LoneKeyButton(string caption, string[] names) => new(caption, scope =>
    {
        var ui = new Ui(scope.Root);
        SceneObject line = ui.Child("Keys");
        float end = ui.AddCaps(line, names, ui.SlabCap, []);
        ui.AddSlab(scope.Add<UIButton3D>(), new SlabLook(caption, null)
        {
            Height = UiStyle.k_keySlabHeight,
            IsLeft = true,
            Before = names.Length > 0 ? k_beforeCaps + end - UiStyle.k_betweenCaps + k_afterCaps : 0,
            OnPlaced = size => line.Transform.LocalPosition = new Vector3(k_beforeCaps - size.X / 2, 0, 0),
        });
        ui.Arrange();
    });

    private Vector2 AddKeySlab(SceneObject slab, string words, string[] names, Key[] keys)
    {
        bool isPressable = keys.Length > 0;
        SceneObject line = Child("Line", slab);
        float start = AddCaps(line, names, isPressable ? SlabCap : RoundCap, []) - UiStyle.k_betweenCaps + k_afterCaps;
        var size = new Vector2(k_beforeCaps + start + Measure(AddWords(line, words, start)).Width + UiStyle.k_captionInset, UiStyle.k_keySlabHeight);
        line.Transform.LocalPosition = new Vector3(k_beforeCaps - size.X / 2, 0, 0);
        Cover(slab, UiStyle.Widget(size), isPressable ? m_assets.Rest : m_assets.Flat(UiStyle.s_body));
        if (isPressable)
            MakePressable(slab, size, keys);
        return size;
    }

    private static void MakePressable(SceneObject slab, Vector2 size, Key[] keys) => slab.Add<CardKey>(key => (key.m_size, key.m_keys) = (size, keys));

    private UIText3D AddKeyLine(string words, float wordsAt, ReadOnlySpan<string> names, CapLook look, ReadOnlySpan<Key> keys)
    {
        SceneObject line = Child(words);
        float end = AddCaps(line, names, look, keys);
        float start = wordsAt > 0 ? MathF.Max(wordsAt, end) : end + UiStyle.k_betweenEquals;
        UIText3D text = AddWords(line, words, start);
        Add(new UiLeaf(UiKind.Slab, start + Measure(text).Width, look.Height, (middle, size) =>
            line.Transform.LocalPosition = new Vector3(middle.X - size.X / 2, middle.Y, 0)) { Object = line });
        return text;
    }

    /// <param name="keys">Those that can be pressed.</param>
    /// <returns>Where the next one would begin.</returns>
    private float AddCaps(SceneObject line, ReadOnlySpan<string> names, CapLook look, ReadOnlySpan<Key> keys)
    {
        float x = 0;
        for (int i = 0; i < names.Length; i++)
        {
            bool isMouse = names[i].StartsWith(MouseMove, StringComparison.Ordinal);
            (SceneObject cap, float width) = isMouse ? AddMouse(line, names[i]) : AddCap(line, names[i], look);
            cap.Transform.LocalPosition = new Vector3(x + width / 2, 0, -UiStyle.k_capHeight);
            if (i < keys.Length && !isMouse)
                MakePressable(cap, new Vector2(width, look.Height), [keys[i]]);
            x += width + UiStyle.k_betweenCaps;
        }
        return x;
    }

    private UIText3D AddWords(SceneObject line, string words, float start)
    {
        UIText3D text = AddText(Child("Words", line), words, UiStyle.k_labelText);
        text.m_alignment = TextJustify.Left;
        text.Transform.LocalPosition = new Vector3(start, 0, 0);
        return text;
    }

    private (SceneObject Cap, float Width) AddCap(SceneObject line, string key, CapLook look)
    {
        SceneObject cap = Child(key, line);
        bool isIcon = char.IsSurrogate(key[0]);
        UIText3D letters = isIcon ? AddIcon(Child("Icon", cap), key, UiStyle.k_stepIcon) : AddText(Child("Letters", cap), key, UiStyle.k_smallText);
        float width = isIcon ? look.Width : MathF.Max(look.Width, Measure(letters).Width + 2 * UiStyle.k_cellInset);
        Cover(cap, new Slab(width, look.Height, look.Radius) { Thickness = UiStyle.k_capHeight }, look.Material);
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
