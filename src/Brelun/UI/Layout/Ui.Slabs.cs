using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    private const string k_iconName = "Glyph";

    /// <summary>What stands on the slab of a button or toggle, and how.</summary>
    private readonly record struct SlabLook(string Caption, string? Icon)
    {
        internal float Height { get; init; } = UiStyle.k_widgetHeight;
        internal float Radius { get; init; } = UiStyle.k_widgetRadius;
        internal float Thickness { get; init; } = UiStyle.k_slabHeight;
        internal float Shadow { get; init; } = UiStyle.k_slabShadow;
        internal float TextSize { get; init; } = UiStyle.k_labelText;
        internal float IconSize { get; init; } = UiStyle.k_smallIcon;

        /// <summary>Caption in the middle; always so without an icon.</summary>
        internal bool IsCentred { get; init; }

        /// <summary>The caption begins at the left edge although there is no icon: for lists.</summary>
        internal bool IsLeft { get; init; }

        internal bool IsTile { get; init; }
        internal bool IsIconOnly { get; init; }

        /// <summary>An icon alone, but on a slab that takes what room there is.</summary>
        internal bool IsWide { get; init; }

        internal bool HasTwoLines => Caption.Contains("<br>");

        /// <summary>Way from the edge to the caption, which keeps clear of the icon before it.</summary>
        internal float CaptionStart => Icon is null || IsTile ? MathF.Max(Before, Inset) : UiStyle.k_iconInset + IconSize + UiStyle.k_betweenEquals;

        internal bool IsIconCaption { get; init; }

        /// <summary>Fixed, whatever room there is.</summary>
        internal float? Width { get; init; }

        /// <summary>Least way from the edge to the caption.</summary>
        internal float Inset { get; init; } = UiStyle.k_captionInset;

        /// <summary>Room kept free at the left, as for a key.</summary>
        internal float Before { get; init; }

        /// <summary>Room kept free at the right.</summary>
        internal float Reserved { get; init; }

        /// <summary>Adds what is special to the widget once its size is known.</summary>
        internal Action<Vector2>? OnPlaced { get; init; }
    }

    /// <summary>A widget with one slab as its model, a caption and an icon.</summary>
    private T AddSlab<T>(string name, SlabLook look) where T : UICaptionedElement3D, new() => AddSlab(Child(name).Add<T>(), look);

    private T AddSlab<T>(T element, SlabLook look) where T : UICaptionedElement3D
    {
        if (look.HasTwoLines && !look.IsTile && !look.IsIconOnly)
            look = look with { IsLeft = true, Height = MathF.Max(look.Height, UiStyle.k_twoLinesHeight) };
        SceneObject sceneObject = element.SceneObject;
        element.m_myModel = AddModel(sceneObject, "Model");
        element.m_textContainer = Child("Caption", sceneObject);
        element.m_iconContainer = Child("Icon", sceneObject);
        SceneObject text = Child("Text", element.m_textContainer);
        element.m_myText = look.IsIconCaption ? AddIcon(text, look.Caption, look.TextSize)
            : look.IsIconOnly ? AddTag(text, look)
            : AddText(text, look.Caption, look.TextSize);
        element.m_showTextOnHighlight = look.IsIconOnly;
        if (look.IsIconOnly)
            element.m_textContainer.SetActive(false);
        if (look.Icon is not null)
            AddIcon(Child(k_iconName, element.m_iconContainer), look.Icon, look.IconSize);
        Add(new UiLeaf(UiKind.Slab, LeastWidth(element.m_myText, look), look.Height, Place)
        {
            Object = sceneObject,
            GrowsWide = look.Width is null && (look.IsWide || !look.IsIconOnly),
        });
        return element;

        void Place(Vector2 middle, Vector2 size)
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, -look.Thickness);
            Shape(element.m_myModel!, new Slab(size.X, size.Y, look.Radius) { Thickness = look.Thickness, Shadow = look.Shadow });
            PlaceCaption(element, look, size);
            LimitCaption(element.m_myText!, look, size);
            look.OnPlaced?.Invoke(size);
        }
    }

    private float LeastWidth(UIText3D text, SlabLook look)
    {
        if (look.Width is { } width)
            return width;
        if (look.IsIconOnly)
            return look.Height;
        return look.CaptionStart + Measure(text).Width + look.Inset + look.Reserved;
    }

    /// <summary>Puts caption and icon into their containers, within which they move: the widget itself puts these in its middle.</summary>
    private void PlaceCaption(UICaptionedElement3D element, SlabLook look, Vector2 size)
    {
        if (look.IsIconOnly)
            return;
        Transform caption = element.m_myText!.Transform;
        Transform? icon = element.m_iconContainer!.FindChild(k_iconName)?.Transform;
        if (look.IsTile)
        {
            icon!.LocalPosition = new Vector3(0, size.Y * (look.HasTwoLines ? 0.19f : 0.11f), 0);
            caption.LocalPosition = new Vector3(0, -size.Y * (look.HasTwoLines ? 0.24f : 0.31f), 0);
            return;
        }
        if (icon is null && look.Reserved == 0 && !look.IsLeft)
            return;
        float width = Measure(element.m_myText).Width;
        float left = -size.X / 2;
        if (look.IsCentred)
            left = -(look.CaptionStart - UiStyle.k_iconInset + width) / 2 - UiStyle.k_iconInset;
        (element.m_myText.m_alignment, element.m_isCentred) = (TextJustify.Left, look.IsCentred);
        caption.LocalPosition = new Vector3(left + look.CaptionStart, 0, 0);
        if (icon is not null)
            icon.LocalPosition = new Vector3(left + UiStyle.k_iconInset + look.IconSize / 2, 0, 0);
    }

    /// <summary>Limits the caption to the slab: words that come later may need more room than that has.</summary>
    private static void LimitCaption(UIText3D caption, SlabLook look, Vector2 size)
    {
        if (look.IsIconOnly || look.IsIconCaption)
            return;
        const float aroundLetter = 0.001f, aboveLines = 0.003f;
        float inset = look.Inset - aroundLetter, spare = size.Y - 2 * aboveLines - caption.m_size;
        caption.m_mostLines = look.IsTile ? look.HasTwoLines ? 2 : 1 : 1 + (int)(spare / (caption.m_size * TextStyle.k_linePitch));
        caption.m_lineWidth = caption.m_alignment == TextJustify.Left
            ? size.X / 2 - inset - look.Reserved - caption.Transform.LocalPosition.X
            : size.X - 2 * inset;
    }

    /// <summary>Shows all of a caption that was cut, to hang below its widget.</summary>
    internal static readonly Template WholeCaptionTemplate = new("Whole caption", scope => new Ui(scope.Root).AddTag(scope.Root, new SlabLook("", null)));

    /// <summary>The name of a widget that shows only an icon: below it, while a pointer is on it.</summary>
    private UITag AddTag(SceneObject sceneObject, SlabLook look)
    {
        sceneObject.Transform.LocalPosition = new Vector3(0, -(look.Height + UiStyle.k_tagHeight) / 2 - UiStyle.k_belowWidget, 0);
        UITag tag = AddText<UITag>(sceneObject, look.Caption, UiStyle.k_smallText);
        (tag.m_lineWidth, tag.m_mostLines) = (UiStyle.k_tagWidth, UiStyle.k_tagLines);
        SceneObject ground = Child("Ground", sceneObject);
        Cover(ground, UiStyle.Tag(new Vector2(UiStyle.k_tagHeight)), m_assets.Tag);
        tag.m_ground = ground.Get<MeshRenderer>()!;
        return tag;
    }

    /// <summary>The shape that a pointer finds, in the widget's own place.</summary>
    private UI3DModel AddModel(SceneObject element, string name)
    {
        SceneObject sceneObject = Child(name, element);
        sceneObject.Layer = Layers.UI;
        return sceneObject.Add<UI3DModel>(model =>
        {
            model.m_defaultMaterial = m_assets.Rest;
            model.m_highlightedMaterial = m_assets.Pointed;
            model.m_clickedMaterial = m_assets.Pressed;
        });
    }

    private void Shape(UI3DModel model, Slab slab)
    {
        Cover(model.SceneObject, slab, model.m_defaultMaterial!);
        model.SceneObject.Add<BoxCollider>(box => Fit(box, new Vector2(slab.Width, slab.Height), slab.Thickness));
    }

    internal static UIText3D AddIcon(SceneObject sceneObject, string icon, float size)
    {
        UIText3D text = AddText(sceneObject, icon, size);
        text.m_font = Fonts.Icons;
        return text;
    }

    private void Cover(SceneObject sceneObject, Slab slab, Material material) => sceneObject.Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = m_assets.MeshOf(slab);
        renderer.Materials = slab.Shadow > 0 ? [material, m_assets.Shadow] : [material];
        renderer.CastsShadows = false;
    });

    /// <summary>Sets the width of a widget of the usual height whose neighbours come and go.</summary>
    internal static void SetWidth(UICaptionedElement3D widget, float width) => SetWidth(widget.m_myModel!, width);

    /// <summary>Widens a toggle to the right, by what was beside it.</summary>
    internal static void Widen(UIToggle3D toggle, float more)
    {
        var aside = new Vector3(more / 2, 0, 0);
        toggle.Transform.LocalPosition += aside;
        toggle.m_myText!.Transform.LocalPosition -= aside;
        foreach (UI3DModel model in (ReadOnlySpan<UI3DModel>)[toggle.m_myModel!, toggle.m_mySelectedModel!])
        {
            SetWidth(model, model.Get<BoxCollider>()!.Size.X + more);
            // Its rocker stays at the end.
            foreach (SceneObject part in model.SceneObject.Children)
                part.Transform.LocalPosition += aside;
        }
    }

    private static void SetWidth(UI3DModel model, float width)
    {
        var look = new SlabLook("", null);
        model.Get<MeshRenderer>()!.Mesh = model.World.Service<UiAssets>()
            .MeshOf(new Slab(width, look.Height, look.Radius) { Thickness = look.Thickness, Shadow = look.Shadow });
        Fit(model.Get<BoxCollider>()!, new Vector2(width, look.Height), look.Thickness);
    }

    private static void Fit(BoxCollider box, Vector2 size, float thickness)
    {
        box.Size = new Vector3(size, thickness);
        box.Center = new Vector3(0, 0, thickness / 2);
    }
}
