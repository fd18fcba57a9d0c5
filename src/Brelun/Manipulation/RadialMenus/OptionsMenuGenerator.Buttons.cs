namespace Brelun.Manipulation;

public sealed partial class OptionsMenuGenerator
{
    /// <summary>More children than these share two rings.</summary>
    private const int k_mostOnOneRing = 8;

    /// <summary>Shares buttons out: up to eight lie on one ring. Of more, a third goes on an inner ring and the rest around it.</summary>
    public static ButtonLayerLayout GetButtonLayout(int currentCount, int totalCount)
    {
        (float Inner, float Outer) inner = UiStyle.s_innerRing, outer = UiStyle.s_outerRing;
        if (totalCount <= k_mostOnOneRing)
            return new ButtonLayerLayout(currentCount, totalCount, inner.Inner, inner.Outer);
        int onInnerRing = totalCount / 3;
        return currentCount < onInnerRing
            ? new ButtonLayerLayout(currentCount, onInnerRing, inner.Inner, inner.Outer)
            : new ButtonLayerLayout(currentCount - onInnerRing + 1, totalCount - onInnerRing, outer.Inner, outer.Outer);
    }

    private static int CountRings(int buttons) => buttons > k_mostOnOneRing ? 2 : 1;

    /// <summary>Makes an interface element and runs its creation hooks at once, though its later parent may be hidden.</summary>
    public static SceneObject BuildUIElementFromPrefab(Template template)
    {
        SceneObject element = World.Current.Instantiate(template);
        element.Transform.LocalScale = Vector3.One;
        return element;
    }

    /// <summary>A button that is a piece of a ring, or the disc in its middle.</summary>
    /// <param name="buttonPrefab">Its model is an arc, as that of <see cref="Ui.RingButtonTemplate"/>.</param>
    /// <param name="width">Its thickness.</param>
    /// <param name="angleOffset">Degrees, clockwise.</param>
    public static UIButton3D BuildButtonFromData(
        Template buttonPrefab, string title, Template? iconPrefab, int buttonIndex, int totalButtons, SceneObject parent, WindowTheme theme,
        float innerRadius, float outerRadius, float width, float angleOffset, object? metadata1, object? metadata2, object? metadata3)
    {
        SceneObject element = BuildUIElementFromPrefab(buttonPrefab);
        element.Name = title;
        UIButton3D button = element.Get<UIButton3D>()!;
        button.SetButtonText(title, theme.GetFontFrontMaterial(), theme.GetFontSideMaterial());
        button.SetIcon(iconPrefab);
        button.SetMetadata1(metadata1);
        button.SetMetadata2(metadata2);
        button.SetMetadata3(metadata3);

        var arc = (UIButton3DModelArc)button.m_myModel!;
        arc.ApplyTheme(theme);
        arc.BuildFrame(theme.GetFrameMaterial());
        (arc.segments, arc.innerRadius, arc.outerRadius, arc.width) = (totalButtons, innerRadius, outerRadius, width);
        arc.angle = -360f / totalButtons * buttonIndex - angleOffset;
        arc.UpdateData();
        Ui.PlaceName(button);
        element.SetParent(parent, keepWorldPose: false);
        return button;
    }
}
