using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A button for round menus, whose generator gives it its place, caption and icon.</summary>
    public static readonly Template RingButtonTemplate = new("Ring button", scope => new Ui(scope.Root).MakeRingButton(scope.Add<UIButton3D>(), "", null));

    /// <summary>A widget for round menus, of any kind.</summary>
    /// <param name="configure">Also gets the widget's shape: as it comes it is half a ring.</param>
    public static Template RingButtonOf<T>(string name, Action<T, UIButton3DModelArc>? configure = null) where T : UICaptionedElement3D, new() => new(name, scope =>
    {
        T button = new Ui(scope.Root).MakeRingButton(scope.Add<T>(), "", null);
        configure?.Invoke(button, (UIButton3DModelArc)button.m_myModel!);
    });

    private readonly List<UIButton3DModelArc> m_ring = [];

    /// <summary>
    /// A round menu: one or two rings of <see cref="RingButton"/> around a button in the middle, clockwise from the right.
    /// It takes no part in rows and columns: its middle is the middle of the object that it hangs below.
    /// </summary>
    public void Wheel(string icon, string name, Action onMiddle, params ReadOnlySpan<Action> rings)
    {
        for (int i = 0; i < rings.Length; i++)
        {
            m_ring.Clear();
            rings[i]();
            for (int k = 0; k < m_ring.Count; k++)
            {
                // The outer ring begins one place further on.
                m_ring[k].segments = m_ring.Count;
                m_ring[k].angle = -360f / m_ring.Count * (k + i);
                (m_ring[k].innerRadius, m_ring[k].outerRadius) = i == 0 ? UiStyle.s_innerRing : UiStyle.s_outerRing;
                PlaceName(m_ring[k].SceneObject.GetAbove<UICaptionedElement3D>()!);
            }
        }
        WheelGround(rings.Length);
        UIButton3D middle = MakeRingButton(Child(name).Add<UIButton3D>(), name, icon);
        middle.AddOnClickListener(onMiddle);
        var disc = (UIButton3DModelArc)middle.m_myModel!;
        (disc.segments, disc.innerRadius, disc.outerRadius) = (1, 0, UiStyle.k_wheelMiddle);
        PlaceName(middle);
    }

    /// <summary>Adds a button within <see cref="Wheel"/>. An icon stands above the caption.</summary>
    public UIButton3D RingButton(string caption, string? icon, Action onClick) => RingButton<UIButton3D>(caption, icon, onClick);

    public T RingButton<T>(string caption, string? icon, Action onClick) where T : UICaptionedElement3D, new()
    {
        T button = MakeRingButton(Child(caption).Add<T>(), caption, icon);
        button.AddOnClickListener(onClick);
        m_ring.Add((UIButton3DModelArc)button.m_myModel!);
        return button;
    }

    private T MakeRingButton<T>(T element, string caption, string? icon) where T : UICaptionedElement3D
    {
        SceneObject model = Child("Model", element.SceneObject);
        model.Layer = Layers.UI;
        model.Add<MeshRenderer>();
        model.Add<MeshCollider>();
        element.m_myModel = model.Add<UIButton3DModelArc>(arc =>
        {
            arc.m_defaultMaterial = m_assets.Rest;
            arc.m_highlightedMaterial = m_assets.Pointed;
            arc.m_clickedMaterial = m_assets.Pressed;
            arc.width = UiStyle.k_ringThickness;
        });
        element.m_textContainer = Child("Caption", element.SceneObject);
        element.m_iconContainer = Child("Icon", element.SceneObject);
        bool isLetter = caption.Length == 1;
        element.m_myText = AddText(Child("Text", element.m_textContainer), caption, isLetter ? UiStyle.k_titleText : UiStyle.k_tightText);
        element.m_myText.m_font = isLetter ? Fonts.Round : Fonts.Plain;
        if (icon is null)
            return element;
        AddIcon(Child(k_iconName, element.m_iconContainer), icon, UiStyle.k_ringIcon);
        return element;
    }

    /// <summary>Puts the icon, if there is one, and the name below it in the middle of a ring button that has its place.</summary>
    internal static void PlaceName(UICaptionedElement3D button)
    {
        // Petals have their names beside them.
        if (button.m_myText.OrNull() is not { } name || name is UITag)
            return;
        var field = (UIButton3DModelArc)button.m_myModel!;
        UIText3D? icon = button.m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true);
        PictureWithName found = icon is null ? PictureWithName.Fit(field, Vector2.Zero, smallest: 1, between: 0, name)
            : PictureWithName.Fit(field, new Vector2(UiStyle.k_ringIcon), smallest: 1, UiStyle.k_betweenEquals, name);
        icon?.Transform.LocalPosition = new Vector3(found.Picture - field.Middle, 0);
        name.Transform.LocalPosition = new Vector3(found.Name - field.Middle, 0);
    }

    /// <summary>The line above a round menu of one ring that tells of its entries.</summary>
    public UIHeadline WheelHeadline(string name)
    {
        SceneObject sceneObject = Child(name), ground = Child("Ground", sceneObject);
        Cover(ground, UiStyle.Body(new Vector2(UiStyle.k_titleText)), m_assets.Flat(UiStyle.s_body));
        UIHeadline headline = sceneObject.Add<UIHeadline>();
        headline.m_ground = ground.Get<MeshRenderer>()!;
        headline.m_name = AddText(Child("Name", sceneObject), "", UiStyle.k_titleText);
        headline.m_name.m_font = Fonts.Round;
        headline.m_words = AddText(Child("Words", sceneObject), "", UiStyle.k_labelText);
        headline.m_words.m_frontColor = UiStyle.s_soft;
        headline.StandAbove(UiStyle.WheelRadius(1));
        return headline;
    }

    /// <summary>The disc behind so many rings of buttons.</summary>
    public SceneObject WheelGround(int rings)
    {
        float radius = UiStyle.WheelRadius(rings);
        SceneObject ground = Child("Ground");
        ground.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_hair);
        ground.Layer = Layers.UI_BACKGROUND;
        Slab disc = UiStyle.Body(new Vector2(2 * radius)) with { Radius = radius };
        Cover(ground, disc, m_assets.Flat(UiStyle.s_body));
        ground.Add<BoxCollider>(box => Fit(box, new Vector2(2 * radius), disc.Thickness));
        return ground;
    }
}
