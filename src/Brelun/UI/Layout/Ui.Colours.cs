namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A disc to pick colours from. The listener asks <see cref="UIButton3DColorPicker.GetPickedColor"/>.</summary>
    public UIButton3DColorPicker ColourDisc(Action onPicked)
    {
        const float radius = UiStyle.k_discRadius, rim = UiStyle.k_discRim;
        SceneObject sceneObject = Child("Colours");
        UIButton3DColorPicker picker = sceneObject.Add<UIButton3DColorPicker>();
        picker.m_diskRadius = radius;
        picker.m_colorMaterialInside = picker.m_colorMaterialOutside = m_assets.Colours;
        picker.m_grayscaleMaterialInside = picker.m_grayscaleMaterialOutside = m_assets.Greys;
        picker.OnColorPickedEvents.Add(onPicked);

        picker.m_myModel = AddModel(sceneObject, "Model");
        picker.m_myModel.m_defaultMaterial = picker.m_myModel.m_highlightedMaterial = picker.m_myModel.m_clickedMaterial = m_assets.Colours;
        picker.m_outsideModelRenderer = AddDisc(picker.m_myModel.SceneObject, radius / 2, radius);
        picker.m_myModel.SceneObject.Add<BoxCollider>(box => Fit(box, new Vector2(2 * radius), UiStyle.k_slabHeight));
        picker.m_insideModelRenderer = AddDisc(Child("Inside", sceneObject), 0, radius / 2);
        SceneObject frame = Child("Rim", sceneObject);
        frame.Transform.LocalPosition = new Vector3(0, 0, UiStyle.k_hair);
        Cover(frame, UiStyle.Knob(2 * (radius + rim)), m_assets.Rest);

        SceneObject swatch = Child("Picked", sceneObject);
        SceneObject drop = Child("Drop", swatch);
        drop.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_slabHeight);
        Cover(drop, UiStyle.Knob(UiStyle.k_swatch), m_assets.Flat(Colour.White));
        picker.m_colorContainer = swatch.Add<UIColorContainer>(container => container.m_colorIconRenderer = drop.Get<MeshRenderer>()!);
        swatch.SetActive(false);

        float side = 2 * (radius + rim);
        Add(new UiLeaf(UiKind.Picture, side, side, (middle, _) => sceneObject.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_slabHeight)) { GrowsWide = false });
        return picker;
    }

    private MeshRenderer AddDisc(SceneObject sceneObject, float inner, float outer) => sceneObject.Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = m_assets.DiscOf(inner, outer);
        renderer.Materials = [m_assets.Colours];
        renderer.CastsShadows = false;
    });
}
