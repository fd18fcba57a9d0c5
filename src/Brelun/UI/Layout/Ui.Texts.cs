using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A heading in the round font.</summary>
    public UIText3D Title(string text) => Text(UiKind.Title, text, UiStyle.k_titleText, text => text.m_font = Fonts.Round);

    /// <summary>A heading with an icon at the far end of its line.</summary>
    public void Title(string text, string icon) => Row(() =>
    {
        Title(text);
        if (icon != "")
            Icon(icon, UiStyle.k_largeIcon);
    });

    /// <summary>Adds body text. Give the number of lines where the text comes later.</summary>
    public UIText3D Text(string text, int lines = 0) => Text(UiKind.Text, text, UiStyle.k_labelText, lines: lines);

    /// <param name="lines">Room for the words of every device.</param>
    internal UIText3D Text(HowTo how, int lines) => Tell(Text(how.Mouse, lines), how);

    /// <summary>Stands above a field as the caption of a slider does above it.</summary>
    public UIText3D Caption(string caption, string unit)
    {
        Colour32 soft = UiStyle.s_soft.ToBytes();
        return Text(FormattableString.Invariant($"{caption} <size={UiStyle.k_smallText}><color=#{soft.R:X2}{soft.G:X2}{soft.B:X2}>{unit}"));
    }

    /// <summary>Adds small print: units, notes, second lines.</summary>
    public UIText3D Detail(string text, int lines = 0) =>
        Text(UiKind.Text, text, UiStyle.k_smallText, text => text.m_frontColor = UiStyle.s_soft, lines);

    /// <param name="lines">Room for the words of every device.</param>
    internal UIText3D Detail(HowTo how, int lines) => Tell(Detail(how.Mouse, lines), how);

    private static UIText3D Tell(UIText3D text, HowTo how)
    {
        text.Tell(how);
        return text;
    }

    /// <summary>Adds small print after an icon.</summary>
    public UIText3D Note(string icon, string text)
    {
        UIText3D note = null!;
        Row(() =>
        {
            Icon(icon, UiStyle.k_stepIcon);
            note = Detail(text);
        });
        return note;
    }

    /// <summary>Adds an icon beside a text that it belongs to.</summary>
    public UIText3D Icon(string icon, float size)
    {
        UIText3D mark = Label(icon, size);
        (mark.m_font, mark.m_size, mark.m_frontColor) = (Fonts.Icons, size, UiStyle.s_soft);
        return mark;
    }

    /// <summary>A small coloured badge, by which a source is known.</summary>
    public SceneObject Badge(string name, string icon, Colour colour)
    {
        const float side = 0.0105f, radius = 0.003f;
        SceneObject badge = Child(name);
        UIText3D sign = AddIcon(Child("Sign", badge), icon, UiStyle.k_stepIcon);
        sign.m_frontColor = UiStyle.s_ink;
        Cover(badge, new Slab(side, side, radius) { Thickness = UiStyle.k_hair, Shadow = 0 }, m_assets.Flat(colour));
        Add(new UiLeaf(UiKind.Text, side, side, (middle, _) => badge.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_hair))
        {
            Object = badge,
            GrowsWide = false,
        });
        return badge;
    }

    /// <summary>Says what went wrong, on a ground that nothing else has.</summary>
    public SceneObject Error(out UIText3D words, int lines = 2)
    {
        UIText3D text = null!;
        SceneObject plate = Child("Error");
        SceneObject ground = Child("Ground", plate);
        Add(new UiRow
        {
            Object = plate,
            Padding = new Vector2(UiStyle.k_platePadding),
            Lift = UiStyle.k_plateHeight,
            OnPlaced = size => Cover(ground, UiStyle.Plate(size), m_assets.Flat(UiStyle.s_wine)),
        }, () =>
        {
            UIText3D mark = Label(Icons.Error, UiStyle.k_largeIcon);
            (mark.m_font, mark.m_size) = (Fonts.Icons, UiStyle.k_largeIcon);
            text = Text("", lines);
        });
        words = text;
        return plate;
    }

    /// <summary>A place for what happened, why, and what to do about it.</summary>
    /// <param name="buttonWidth">Of the way out; by default that of the column.</param>
    /// <param name="above">Shown with it, where it has a page to itself.</param>
    public UIMessage Message(float? buttonWidth = null, Action? above = null) => Group<UIMessage>("Message", message =>
    {
        above?.Invoke();
        message.m_what = Text("", lines: 1);
        message.m_details = Detail("", lines: 1);
        // It may take what room there is.
        Add(new UiColumn { Width = buttonWidth, GrowsWide = buttonWidth is null, OnPlaced = _ => message.m_details.m_mostLines = 0 },
            () => message.m_wayOut = Button("", Icons.Refresh, () => { }));
    });

    /// <summary>Says what stands beside it in its row.</summary>
    /// <param name="width">Equal for all rows whose widgets shall begin below each other.</param>
    public UIText3D Label(string text, float width, TextJustify side = TextJustify.Left)
    {
        UIText3D label = AddText(Child(text.Length > 0 ? text : "Label"), text, UiStyle.k_labelText);
        label.m_alignment = side;
        Add(new UiLeaf(UiKind.Text, width, _ => LinesHigh(label, width), (middle, size) =>
        {
            (label.m_lineWidth, label.m_mostLines) = (size.X, Math.Max(1, Measure(label).Lines));
            label.Transform.LocalPosition = new Vector3(middle.X + EdgeOf(side) * size.X / 2, middle.Y, 0);
        }) { Object = label.SceneObject, GrowsWide = false });
        return label;
    }

    /// <summary>A line of a table: a name, and what is to be said of it.</summary>
    /// <returns>The name, which may change.</returns>
    public UIText3D Entry(string name, string words)
    {
        UIText3D text = null!;
        Row(() =>
        {
            text = Label(name, UiStyle.k_entryName);
            Text(words, lines: 1).m_frontColor = UiStyle.s_soft;
        });
        return text;
    }

    /// <summary>A line with a name at its left end and a value at its right one.</summary>
    /// <returns>The value, which may change.</returns>
    public UIText3D Fact(string name, string value) => NamedValue(name, value, UiStyle.k_smallText, UiStyle.s_soft).Value;

    private (UIText3D Name, UIText3D Value) NamedValue(string name, string value, float size, Colour nameColour)
    {
        SceneObject line = Child(name);
        UIText3D left = AddText(Child("Name", line), name, size), right = AddText(Child("Value", line), value, size);
        left.m_frontColor = nameColour;
        (left.m_alignment, right.m_alignment) = (TextJustify.Left, TextJustify.Right);
        Add(new UiLeaf(UiKind.Text, Measure(left).Width + UiStyle.k_betweenColumns + Measure(right).Width, size, (middle, room) =>
        {
            line.Transform.LocalPosition = new Vector3(middle, 0);
            left.Transform.LocalPosition = new Vector3(-room.X / 2, 0, 0);
            right.Transform.LocalPosition = new Vector3(room.X / 2, 0, 0);
        }) { Object = line });
        return (left, right);
    }

    private static int EdgeOf(TextJustify side) => side switch
    {
        TextJustify.Left => -1,
        TextJustify.Right => 1,
        _ => 0,
    };

    private float LinesHigh(UIText3D text, float width)
    {
        text.m_lineWidth = width;
        return text.m_size * (1 + (Measure(text).Lines - 1) * TextStyle.k_linePitch);
    }

    private UIText3D Text(UiKind kind, string content, float size, Action<UIText3D>? configure = null, int lines = 0)
    {
        SceneObject sceneObject = Child(content.Length > 0 ? content : "Text");
        UIText3D text = AddText(sceneObject, content, size);
        text.m_alignment = TextJustify.Left;
        text.m_textAnchor = TextAnchor.UpperCenter;
        configure?.Invoke(text);
        Add(new UiLeaf(kind, MathF.Min(Measure(text).Width, UiStyle.k_mostWidthAskedFor), HeightFor, Place));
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

    /// <summary>Adds letters that stand on the ground of their object, in the middle of it.</summary>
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
