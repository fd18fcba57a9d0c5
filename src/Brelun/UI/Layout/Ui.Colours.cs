namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A disc to pick colours from. The listener asks <see cref="UIButton3DColorPicker.GetPickedColor"/>.</summary>
    /// <param name="radius">By default as large as the column is wide, within reason.</param>
    public UIButton3DColorPicker ColourDisc(Action onPicked, float? radius = null)
    {
        SceneObject sceneObject = Child("Colours");
        UIButton3DColorPicker picker = sceneObject.Add<UIButton3DColorPicker>();
        picker.m_colorMaterialInside = picker.m_colorMaterialOutside = m_assets.Colours;
        picker.m_grayscaleMaterialInside = picker.m_grayscaleMaterialOutside = m_assets.Greys;
        picker.OnColorPickedEvents.Add(onPicked);

        picker.m_myModel = AddModel(sceneObject, "Model");
        picker.m_myModel.m_defaultMaterial = picker.m_myModel.m_highlightedMaterial = picker.m_myModel.m_clickedMaterial = m_assets.Colours;
        picker.m_myModel.m_offMaterial = m_assets.DimColours;
        picker.m_outsideModelRenderer = picker.m_myModel.SceneObject.Add<MeshRenderer>();
        picker.m_insideModelRenderer = Child("Inside", sceneObject).Add<MeshRenderer>();
        picker.m_colorContainer = AddSwatch(sceneObject);
        float side = 2 * ((radius ?? UiStyle.k_discRadius) + UiStyle.k_discRim);
        Add(new UiLeaf(UiKind.Picture, side, width => radius is null ? MathF.Min(width, UiStyle.k_largestDisc) : side, Place) { GrowsWide = radius is null });
        return picker;

        void Place(Vector2 middle, Vector2 size)
        {
            float rim = MathF.Min(size.X, size.Y) / 2, disc = rim - UiStyle.k_discRim;
            sceneObject.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_slabHeight);
            picker.m_diskRadius = disc;
            ShowDisc(picker.m_outsideModelRenderer, disc / 2, disc, disc);
            ShowDisc(picker.m_insideModelRenderer, 0, disc / 2, disc);
            // Round as well: a box would lie over the petals of a hand.
            Mesh round = m_assets.MeshOf(new Slab(2 * disc, 2 * disc, disc) { Shadow = 0 });
            picker.m_myModel!.SceneObject.Add<MeshCollider>(solid => (solid.Mesh, solid.IsConvex) = (round, true));
            AddRim(picker, 2 * rim);
        }
    }

    /// <summary>A button that shows a colour and opens a disc to change it.</summary>
    public UIColorPickerPopup ColourPopup(string caption, Action onPicked)
    {
        UIColorPickerPopup popup = null!;
        UIButton3DColorPicker picker = null!;
        // The icon has no letters: the colour lies in its place.
        popup = Popup<UIColorPickerPopup>(caption, "", () => picker = ColourDisc(() => popup.OnColorPickerSelect(picker)));
        SceneObject icon = popup.m_iconContainer!.FindChild(k_iconName)!;
        popup.m_myColorRenderer = CoverAt(icon, "Colour", 0, UiStyle.Knob(UiStyle.k_smallIcon), m_assets.Flat(Colour.White)).SceneObject.Get<MeshRenderer>()!;
        popup.OnColorPickedEvents.Add(onPicked);
        return popup;
    }

    private void ShowDisc(Renderer renderer, float inner, float outer, float whole)
    {
        ((MeshRenderer)renderer).Mesh = m_assets.DiscOf(inner, outer, whole);
        renderer.Materials = [m_assets.Colours];
        renderer.CastsShadows = false;
    }

    /// <summary>Shows the picked colour beside the pointer, which would hide it.</summary>
    private UIColorContainer AddSwatch(SceneObject picker)
    {
        UIColorContainer swatch = Swatch(picker, "Picked", new Vector2(-UiStyle.k_swatch, UiStyle.k_swatch) / 2);
        swatch.SceneObject.SetActive(false);
        return swatch;
    }

    /// <summary>A drop of colour that lies on something.</summary>
    internal UIColorContainer Swatch(SceneObject parent, string name, Vector2 place)
    {
        SceneObject swatch = Child(name, parent), drop = Child("Drop", swatch);
        drop.Transform.LocalPosition = new Vector3(place, -UiStyle.k_knobHeight);
        Cover(drop, UiStyle.Knob(UiStyle.k_swatch), m_assets.Flat(Colour.White));
        return swatch.Add<UIColorContainer>(container => container.m_colorIconRenderer = drop.Get<MeshRenderer>()!);
    }

    /// <summary>Gives a colour disc a rim that shows its state: the disc itself keeps its colours.</summary>
    private void AddRim(UIButton3DColorPicker picker, float side)
    {
        SceneObject rim = Child("Rim", picker.SceneObject);
        rim.Transform.LocalPosition = s_hair;
        Cover(rim, UiStyle.Knob(side), m_assets.Rest);
        MeshRenderer renderer = rim.Get<MeshRenderer>()!;
        picker.AddOnPointerEnterListener(() => renderer.Material = m_assets.Pointed);
        picker.AddOnPointerDownListener(() => renderer.Material = m_assets.Pressed);
        picker.AddOnPointerUpListener(() => renderer.Material = m_assets.Pointed);
        picker.AddOnPointerExitListener(() => renderer.Material = m_assets.Rest);
    }
}
