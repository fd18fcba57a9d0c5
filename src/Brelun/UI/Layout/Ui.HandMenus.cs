using Platform.Input;
using Platform.Text;

namespace Brelun.UI;

/// <summary>The parts of hand menus, which lie flat, their faces up.</summary>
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

    /// <summary>A round face without icon and without caption.</summary>
    /// <param name="reach">The thumb can go farther than the face is wide, to the petals at its rim.</param>
    public T Disc<T>(string name, SceneObject parent, float radius, float reach, float height) where T : UICaptionedElement3D, new()
    {
        T disc = MakeRingButton(Child(name, parent).Add<T>(), "", null);
        disc.Transform.LocalEuler = new Vector3(90, 0, 0);
        var model = (UIButton3DModelArc)disc.m_myModel!;
        (model.segments, model.innerRadius, model.outerRadius, model.width) = (1, 0, reach, height);
        model.m_defaultMaterial = m_assets.Field;
        model.m_highlightedMaterial = m_assets.FieldPointed;
        model.m_clickedMaterial = m_assets.FieldActive;
        SceneObject ground = Child("Ground", disc.SceneObject);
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

    /// <summary>Adds letters in the plane of their parent.</summary>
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
