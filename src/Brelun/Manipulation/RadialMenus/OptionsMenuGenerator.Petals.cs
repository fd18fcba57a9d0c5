/*
 * Builds the buttons and toggles of hand menus from a Petal, reusing the ring button code with an
 * inner radius of 0. CreateCHUIPetalButton shapes, captions and places a button;
 * CreateCHUIPetalToggle starts from such a button and moves its parts to a toggle on the same
 * object.
 */
namespace Brelun.Manipulation;

/// <summary>Petals of hand menus.</summary>
public sealed partial class OptionsMenuGenerator
{
    [Authored(optional: true)] public Template m_petalButtonPrefab = Ui.PetalTemplate;

    public UIButton3D CreateCHUIPetalButton(Petal petal)
    {
        // A circle is one full segment; any other petal is one of two, a half disc of 180 degrees
        // that is stretched lengthwise below.
        UIButton3D button = BuildButtonFromData(
            m_petalButtonPrefab, petal.Title, petal.Icon, 0, petal.IsCircle ? 1 : 2, petal.Parent, petal.Theme,
            0, petal.Radius, petal.Width, petal.Angle, null, null, null);
        (float sin, float cos) = MathF.SinCos(petal.Angle * Scalar.k_degToRad);
        if (!petal.IsCircle)
            button.m_myModel!.Transform.LocalScale = new Vector3(1, petal.Stretch, 1);
        PlaceCaption(button, petal, sin, cos);
        // The angle runs from the Z axis towards X: 0 degrees gives (0, Depth, StartDistance), 90
        // gives (StartDistance, Depth, 0).
        button.Transform.LocalPosition = new Vector3(sin * petal.StartDistance, petal.Depth, cos * petal.StartDistance);
        return button;
    }

    public UIToggle3D CreateCHUIPetalToggle(Petal petal)
    {
        UIButton3D button = CreateCHUIPetalButton(petal);
        UI3DModel model = button.m_myModel!;
        (Vector3 position, Quaternion rotation, Vector3 scale) = (model.Transform.LocalPosition, model.Transform.LocalRotation, model.Transform.LocalScale);
        button.Clear3DModel();
        var toggle = button.SceneObject.Add<UIToggle3D>(toggle =>
        {
            toggle.m_iconContainer = button.m_iconContainer;
            toggle.m_textContainer = button.m_textContainer;
            toggle.m_myText = button.m_myText;
            toggle.m_showTextOnHighlight = true;
            toggle.m_textRemainsVisibleWhenOn = false;
        });
        toggle.m_textContainer!.SetActive(false);
        toggle.Set3DModel(model);
        model.Transform.SetLocalPose(position, rotation);
        model.Transform.LocalScale = scale;
        // Only after the toggle has taken over the model, text and containers.
        button.DestroyNow();
        return toggle;
    }

    /// <summary>Puts the caption of a petal beyond its tip. The button itself keeps the caption's container in its middle.</summary>
    private static void PlaceCaption(UIButton3D button, in Petal petal, float sin, float cos)
    {
        Vector3 half = button.m_myText!.GetTextBoundsUnscaled().Extents, middle = button.GetCenterLocalPosition();
        Transform text = button.m_myText.Transform;
        float reach = petal.Radius * petal.Stretch;
        // The middle is subtracted because the caption's container sits there. At 90 degrees, with
        // a reach of 0.1, a half width of 0.02 and a middle of 0, X becomes 0.12.
        text.LocalPosition = new Vector3(sin * (reach + half.X) - middle.X, cos * (reach - half.Y) - middle.Y, text.LocalPosition.Z);
    }
}
