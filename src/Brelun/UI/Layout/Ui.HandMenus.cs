using Platform.Input;
using Platform.Text;

namespace Brelun.UI;

/// <summary>Hand menus lie flat, their faces up.</summary>
public sealed partial class Ui
{
    /// <summary>A petal, whose page gives it its place, caption and icon.</summary>
    public static readonly Template PetalTemplate = new("Petal", scope =>
    {
        var ui = new Ui(scope.Root);
        UIButton3D petal = ui.MakeRingButton(scope.Add<UIButton3D>(), "", null);
        petal.m_myText!.SceneObject.Destroy();
        petal.m_myText = ui.AddTag(ui.Child("Text", petal.m_textContainer), new SlabLook("", null) { Height = 0 });
    });

    /// <summary>The face of a page: a button, with an icon in its middle.</summary>
    public CHUIButtonMain Disc(HandUIPage page, string caption, string icon, Action onClick)
    {
        CHUIButtonMain disc = Disc<CHUIButtonMain>(page, caption, page.SceneObject);
        disc.m_myHandUIPage = page;
        AddIcon(Child(k_iconName, disc.m_iconContainer), icon, UiStyle.k_largeIcon);
        disc.AddOnClickListener(onClick);
        return disc;
    }

    /// <summary>Above the icon of a disc; below it lies its key.</summary>
    public UIText3D DiscName(HandUIPage page, CHUIButtonMain disc, string text)
    {
        UIText3D letters = Letters(disc.SceneObject, text, UiStyle.k_smallText, new Vector2(0, page.m_cursorDiskRadius * 0.55f));
        letters.Transform.LocalPosition -= new Vector3(0, 0, page.m_cursorDiskHeight);
        return letters;
    }

    /// <summary>A face without icon and without caption.</summary>
    public T Disc<T>(HandUIPage page, string name, SceneObject parent) where T : UICaptionedElement3D, new()
    {
        T disc = MakeRingButton(Child(name, parent).Add<T>(), "", null);
        disc.Transform.LocalEuler = new Vector3(90, 0, 0);
        var model = (UIButton3DModelArc)disc.m_myModel!;
        // The thumb can reach the petals at the rim.
        (model.segments, model.innerRadius, model.outerRadius, model.width) = (1, 0, page.GetPetalStartDistance(), page.m_cursorDiskHeight);
        model.m_defaultMaterial = m_assets.Field;
        model.m_highlightedMaterial = m_assets.FieldPointed;
        model.m_clickedMaterial = m_assets.FieldActive;
        SceneObject ground = Child("Ground", disc.SceneObject);
        float radius = page.m_cursorDiskRadius;
        Cover(ground, new Slab(2 * radius, 2 * radius, radius) { Thickness = UiStyle.k_plateHeight, Shadow = 0 }, m_assets.Flat(UiStyle.s_body));
        return disc;
    }

    /// <summary>A key cap with what is printed on it here: it does the same as the button that it lies on.</summary>
    public static Template KeyCap(Key key) => new($"Key {key}", scope =>
    {
        const float size = 0.0075f;
        var ui = new Ui(scope.Root);
        ui.Cover(scope.Root, new Slab(size, size, size / 4) { Thickness = UiStyle.k_plateHeight, Shadow = 0 }, ui.m_assets.Flat(UiStyle.s_ivory));
        ui.Letters(scope.Root, scope.World.Desk.LabelOf(key), UiStyle.k_smallText, Vector2.Zero).m_frontColor = UiStyle.s_ink;
    });

    /// <summary>A piece of a ring. The first one lies ahead, the others follow clockwise.</summary>
    /// <param name="isTouchable">Else it only shows its state.</param>
    public UIButton3D Sector(SceneObject parent, string icon, int index, int count, (float Inner, float Outer) ring, bool isTouchable)
    {
        UIButton3D sector = MakeRingButton(Child(icon, parent).Add<UIButton3D>(), "", null);
        var model = (UIButton3DModelArc)sector.m_myModel!;
        (model.segments, model.innerRadius, model.outerRadius, model.width) = (count, ring.Inner, ring.Outer, UiStyle.k_plateHeight);
        model.angle = 90 - 360f / count * (index + 0.5f);
        if (!isTouchable)
            model.Get<MeshCollider>()!.Destroy();
        AddIcon(Child(k_iconName, sector.m_iconContainer), icon, UiStyle.k_stepIcon);
        return sector;
    }

    /// <summary>Letters in the plane of their parent.</summary>
    public UIText3D Letters(SceneObject parent, string text, float size, Vector2 place)
    {
        UIText3D letters = AddText(Child(text, parent), text, size);
        letters.Transform.LocalPosition = new Vector3(place, 0);
        return letters;
    }

    public UIText3D Mark(SceneObject parent, string icon, float size, Vector2 place, Colour colour)
    {
        UIText3D mark = Letters(parent, icon, size, place);
        mark.m_font = Fonts.Icons;
        mark.m_frontColor = colour;
        return mark;
    }
}
