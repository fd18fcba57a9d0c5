/*
 * Builds a square control that sets an x and a y value through one UISlider3D. Pad makes the
 * slider, its two knobs and its model first, and adds a leaf to the layout last; the leaf's
 * callback puts the finished control in its place. AddCross needs the handle to exist, because its
 * arms hang below it and so move with it, and the renderers it returns become the warm parts of
 * the UISliderLook.
 */
namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A square to set two values at once.</summary>
    public UISlider3D Pad((float Min, float Max) x, (float Min, float Max) y, Action onChanged)
    {
        const float side = UiStyle.k_padSide;
        SceneObject sceneObject = Child("Pad");
        UISlider3D pad = sceneObject.Add<UISlider3D>();
        pad.m_useYAxis = true;
        (pad.m_minXValue, pad.m_maxXValue, pad.m_defaultXValue) = (x.Min, x.Max, (x.Min + x.Max) / 2);
        (pad.m_minYValue, pad.m_maxYValue, pad.m_defaultYValue) = (y.Min, y.Max, (y.Min + y.Max) / 2);
        pad.m_onValueChanged.Add(onChanged);
        pad.m_handle = AddKnob("Handle", m_assets.Flat(UiStyle.s_ivory), UiStyle.k_padKnob);
        pad.m_previewHandle = AddKnob("Preview", m_assets.Pointed, UiStyle.k_padKnob / 2);
        sceneObject.Add<UISliderLook>().m_warmParts = AddCross(pad.m_handle);
        pad.m_myModel = AddModel(sceneObject, "Model");
        pad.m_myModel.m_defaultMaterial = m_assets.Field;
        pad.m_myModel.m_highlightedMaterial = m_assets.FieldPointed;
        pad.m_myModel.m_clickedMaterial = m_assets.FieldActive;
        pad.m_myModel.m_offMaterial = m_assets.Flat(UiStyle.s_off);
        // Half a side right and up puts the origin of the slider's object at the lower left corner
        // of the square. The leaf below takes the same half side off again, so the square still
        // ends up around the leaf's middle.
        pad.m_myModel.Transform.LocalPosition = new Vector3(side / 2, side / 2, 0);
        Shape(pad.m_myModel, UiStyle.Field(new Vector2(side)));
        // The given size is ignored, as the model has already been shaped with the fixed side.
        Add(new UiLeaf(UiKind.Picture, side, side, (middle, _) =>
            sceneObject.Transform.LocalPosition = new Vector3(middle - new Vector2(side / 2), -UiStyle.k_grooveHeight)) { GrowsWide = false });
        return pad;

        SceneObject AddKnob(string name, Material material, float diameter)
        {
            SceneObject handle = Child(name, sceneObject);
            CoverAt(handle, "Knob", 0, UiStyle.Knob(diameter), material);
            return handle;
        }
    }

    /// <summary>Short arms that make the handle's place easy to read.</summary>
    private MeshRenderer[] AddCross(SceneObject handle)
    {
        // One arm is wide and low, the other narrow and high; both are centred on the handle,
        // which makes the cross.
        return [AddArm(UiStyle.k_padCross, UiStyle.k_padLine), AddArm(UiStyle.k_padLine, UiStyle.k_padCross)];

        MeshRenderer AddArm(float width, float height)
        {
            SceneObject arm = Child("Arm", handle);
            arm.Transform.LocalPosition = -s_hair * 2;
            Cover(arm, new Slab(width, height, 0) { Thickness = 0, Bevel = 0, Shadow = 0 }, m_assets.Flat(UiStyle.s_honey));
            return arm.Get<MeshRenderer>()!;
        }
    }
}
