/*
 * Builds a hollow that holds a picture frame, with a hint below the picture. The objects are made
 * at once, but what depends on the hollow's size waits for the leaf's callback: the ground, the
 * room for the picture, the collider and the hint's place. The button of type T is returned, while
 * frame and hint go out for the caller to fill.
 */
namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A hollow with a picture that the user can pull out into the room. Below the picture stands what to do.</summary>
    /// <typeparam name="T">Lets the user do so.</typeparam>
    internal T PictureHollow<T>(float height, out UIPictureFrame frame, out UIText3D hint) where T : UIButton3D, new()
    {
        const float margin = 0.006f, hintRoom = 0.02f, hintPlace = 0.0075f;
        SceneObject sceneObject = Child("Hollow");
        T button = sceneObject.Add<T>();
        button.m_myModel = AddModel(sceneObject, "Model");
        button.m_iconContainer = Child("Icon", sceneObject);
        // A lambda or local function can't capture an out parameter, so picture, and words further
        // down, hold the same objects for them.
        UIPictureFrame picture = frame = Child("Picture", button.m_iconContainer).Add<UIPictureFrame>(frame => frame.m_isSpinning = false);
        picture.m_body = Child("Body", picture.SceneObject);
        picture.m_rim = AddPart("Rim", UiStyle.k_slabHeight, m_assets.Flat(UiStyle.s_ivory));
        picture.m_ground = AddPart("Ground", UiStyle.k_slabHeight + UiStyle.k_hair / 2, m_assets.Flat(UiStyle.s_plate));
        picture.m_face = AddPart("Face", UiStyle.k_slabHeight + UiStyle.k_hair, new Material(Shading.Unlit, Colour.White));
        UIText3D words = hint = AddText(Child("Hint", sceneObject), "", UiStyle.k_labelText);
        Add(new UiLeaf(UiKind.Picture, height, height, (middle, size) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_grooveHeight);
            // The whole object was just moved forward by the groove's height; this moves the
            // ground back by as much.
            CoverAt(sceneObject, "Ground", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove)).LocalPosition += new Vector3(0, 0, UiStyle.k_grooveHeight);
            // A hollow of 0.1 by 0.08 leaves a room of 0.088 by 0.054.
            picture.m_room = size - new Vector2(2 * margin, margin + hintRoom);
            // Moves the model up by 0.007, since the hint needs more room below than the margin
            // takes above. In a hollow 0.08 high the room then reaches from -0.02 to 0.034, which
            // leaves 0.02 below and 0.006 above.
            button.m_myModel.Transform.LocalPosition = new Vector3(0, (hintRoom - margin) / 2, 0);
            button.m_myModel.SceneObject.Add<BoxCollider>(box => Fit(box, picture.m_room, UiStyle.k_slabHeight));
            words.Transform.LocalPosition = new Vector3(0, hintPlace - size.Y / 2, 0);
        }) { Object = sceneObject });
        return button;

        MeshRenderer AddPart(string name, float lift, Material material)
        {
            SceneObject part = Child(name, picture.m_body);
            part.Transform.LocalPosition = new Vector3(0, 0, -lift);
            return part.Add<MeshRenderer>(renderer => (renderer.Material, renderer.CastsShadows) = (material, false));
        }
    }
}
