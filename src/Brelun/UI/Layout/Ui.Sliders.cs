/*
 * Builds sliders in two phases. The private Slider method creates what doesn't depend on the room,
 * such as both handles and the number, and hands the layout a leaf; once the room is known, the
 * leaf's Place callback adds track, end pieces, caption and step buttons. Positions along the
 * track count from the slider's own origin, which Place sets on the spot of the least value: x = 0
 * is the minimum, x = length the maximum, and half a handle lies beyond each. The line sliders put
 * a label and such a slider into one row.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Names of the buttons for single steps.</summary>
    private const string k_more = "More", k_less = "Less";

    /// <summary>
    /// Taken off a z position to lift one surface just clear of another at the same depth, as
    /// smaller z is nearer to the viewer.
    /// </summary>
    private static readonly Vector3 s_hair = new(0, 0, UiStyle.k_hair);

    /// <summary>
    /// A value that is set by moving a handle. The caption stands above it with the unit; so do two buttons for single
    /// steps while a pointer is near.
    /// </summary>
    public UISlider3D Slider(string caption, float min, float max, float step, Action onChanged, string unit = "") =>
        Slider(caption, min, max, step, onChanged, unit, labelHeight: caption.Length > 0 || step > 0 ? UiStyle.k_sliderLabelHeight : 0);

    /// <summary>A slider with its name before it, in one row.</summary>
    /// <param name="nameWidth">Equal for all sliders below each other.</param>
    public UISlider3D LineSlider(string name, float nameWidth, float min, float max, float step, Action onChanged)
    {
        // Row has to run its content before it returns, because the slider handed back is assigned
        // in there.
        UISlider3D slider = null!;
        Row(() =>
        {
            Label(name, nameWidth);
            // With a label height of 0, Place adds no step buttons even for a step above 0; the
            // step still goes into m_valueStep.
            slider = Slider("", min, max, step, onChanged, "", labelHeight: 0);
            // It would rise over the number of the line above.
            slider.m_emitFloatingText = false;
        });
        return slider;
    }

    /// <summary>A slider with its name before it, and room at the right for what the number means.</summary>
    public UISlider3D LineSlider(string name, float nameWidth, float min, float max, float step, Action onChanged, float meaningWidth, out UIText3D meaning)
    {
        UISlider3D slider = null!;
        // A lambda can't assign an out parameter, so the label goes through this local first.
        UIText3D text = null!;
        Row(() =>
        {
            slider = LineSlider(name, nameWidth, min, max, step, onChanged);
            text = Label("0", meaningWidth, TextJustify.Right);
            text.m_size = UiStyle.k_tightText;
        });
        meaning = text;
        return slider;
    }

    private UISlider3D Slider(string caption, float min, float max, float step, Action onChanged, string unit, float labelHeight)
    {
        SceneObject sceneObject = Child(caption.Length > 0 ? caption : "Slider");
        UISlider3D slider = sceneObject.Add<UISlider3D>();
        slider.m_minXValue = slider.m_defaultXValue = min;
        slider.m_maxXValue = max;
        slider.m_valueStep = step;
        slider.m_onValueChanged.Add(onChanged);
        slider.m_handle = AddHandle(sceneObject, "Handle", m_assets.Flat(UiStyle.s_ivory));
        slider.m_previewHandle = AddHandle(sceneObject, "Preview", m_assets.Pointed);
        // Where both overlap, the nearer one wins.
        slider.m_previewHandle.Children[0].Transform.LocalPosition -= s_hair;
        slider.m_textContainer = Child("Value", sceneObject);
        SceneObject number = Child("Number", slider.m_textContainer);
        number.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_slabHeight);
        slider.m_myText = AddText(number, "0", UiStyle.k_labelText);
        slider.m_myText.m_font = Fonts.Bold;
        slider.m_myText.m_frontColor = UiStyle.s_ink;
        // Has to be on the object before Place runs: AddTrack fetches it from there to give it the
        // filled parts.
        sceneObject.Add<UISliderLook>();

        Add(new UiLeaf(UiKind.Slider, UiStyle.k_leastSliderWidth, labelHeight + UiStyle.k_handleHeight, Place));
        return slider;

        // The model, the corner pieces and the step buttons are assigned only from here, so they
        // can't be used before the layout has placed the slider.
        void Place(Vector2 middle, Vector2 size)
        {
            // The handle stays on the track at both ends: values begin and end half a handle inside.
            const float end = UiStyle.k_handleWidth / 2;
            // In a room 10 handles wide, end is 0.5 and length 9, so the origin goes 4.5 handles
            // left of the middle. The track lies half a handle above the bottom edge, which leaves
            // the label strip free: at the height the leaf asks for, ground is -labelHeight / 2.
            float length = size.X - 2 * end, ground = (UiStyle.k_handleHeight - size.Y) / 2;
            sceneObject.Transform.LocalPosition = new Vector3(middle + new Vector2(end - size.X / 2, ground), 0);
            AddTrack(slider, length, end);
            // With the model of the track, these two cover the whole width without a gap: -end to
            // 0, 0 to length, and length to length + end.
            slider.m_cornerPieceLeft = AddEnd(slider, "Minimum", -end / 2, end);
            slider.m_cornerPieceRight = AddEnd(slider, "Maximum", length + end / 2, end);
            // Middle of the label strip, counted from the middle of the track.
            float above = (UiStyle.k_handleHeight + labelHeight) / 2;
            if (caption.Length > 0)
                AddSliderCaption(sceneObject, caption, unit, new Vector3(-end, above, 0));
            if (step > 0 && labelHeight > 0)
            {
                // Its right edge lies on that of the slider; the other button ends one button
                // width and one gap before it.
                slider.m_plusButton = AddStep(sceneObject, k_more, Icons.Plus, length + end, above);
                slider.m_minusButton = AddStep(sceneObject, k_less, Icons.Minus, length + end - UiStyle.k_stepWidth - UiStyle.k_betweenEquals, above);
            }
        }
    }

    /// <summary>
    /// The slab is a child, so moving the handle keeps the slab's depth. Slider relies on it being
    /// child 0 when it lifts the preview.
    /// </summary>
    private SceneObject AddHandle(SceneObject slider, string name, Material material)
    {
        SceneObject handle = Child(name, slider);
        CoverAt(handle, "Slab", 0, new Slab(UiStyle.k_handleWidth, UiStyle.k_handleHeight, UiStyle.k_handleRadius), material);
        return handle;
    }

    /// <summary>The groove, its filled part and, unseen, the length in which values lie.</summary>
    private void AddTrack(UISlider3D slider, float length, float end)
    {
        var track = new Vector2(length + 2 * end, UiStyle.k_trackHeight);
        CoverAt(slider.SceneObject, "Track", length / 2, UiStyle.Groove(track), m_assets.Flat(UiStyle.s_groove));
        // Covers -end to 0, the stretch of groove before the least value; the hair keeps it in
        // front of the groove.
        Transform fillEnd = CoverAt(slider.SceneObject, "Filled end", -end / 2, UiStyle.Groove(track with { X = end }), m_assets.Flat(UiStyle.s_honey));
        fillEnd.LocalPosition -= s_hair;
        var look = slider.Get<UISliderLook>()!;
        look.m_fill = CoverAt(slider.SceneObject, "Filled", 0, UISliderLook.s_fill, m_assets.Flat(UiStyle.s_honey)).SceneObject;
        look.m_warmParts = [fillEnd.SceneObject.Get<MeshRenderer>()!, look.m_fill.Get<MeshRenderer>()!];

        slider.m_myModel = AddModel(slider.SceneObject, "Model");
        slider.m_myModel.Transform.LocalPosition = new Vector3(length / 2, 0, 0);
        // Shape needs the default material that AddModel sets. It adds a renderer as well as a
        // collider, and only the collider is wanted, so the renderer is switched off next.
        Shape(slider.m_myModel, new Slab(length, UiStyle.k_handleHeight, 0) { Bevel = 0, Shadow = 0 });
        slider.m_myModel.Get<MeshRenderer>()!.IsEnabled = false;
    }

    /// <summary>
    /// Shifting a slab by its own thickness makes it rise from the parent's plane toward the
    /// viewer, so slabs of different thickness share one ground.
    /// </summary>
    private Transform CoverAt(SceneObject parent, string name, float x, Slab slab, Material material)
    {
        SceneObject sceneObject = Child(name, parent);
        sceneObject.Transform.LocalPosition = new Vector3(x, 0, -slab.Thickness);
        Cover(sceneObject, slab, material);
        return sceneObject.Transform;
    }

    /// <summary>Adds a part beyond the last value: pointing there means that value.</summary>
    private UISliderEnd AddEnd(UISlider3D slider, string name, float x, float width)
    {
        SceneObject sceneObject = Child(name, slider.SceneObject);
        sceneObject.Transform.LocalPosition = new Vector3(x, 0, 0);
        UISliderEnd element = sceneObject.Add<UISliderEnd>();
        element.m_slider = slider;
        element.m_myModel = AddModel(sceneObject, "Model");
        // A collider without a mesh is enough, as the groove already shows here.
        element.m_myModel.SceneObject.Add<BoxCollider>(box => Fit(box, new Vector2(width, UiStyle.k_handleHeight), UiStyle.k_slabHeight));
        return element;
    }

    private void AddSliderCaption(SceneObject slider, string caption, string unit, Vector3 place)
    {
        UIText3D text = AddLeftText(caption, UiStyle.k_labelText, place);
        if (unit.Length == 0)
            return;
        // The vector is this method's own copy, already used for the caption, so it can move on to
        // where the unit begins.
        place.X += Measure(text).Width + UiStyle.k_captionInset / 2;
        AddLeftText(unit, UiStyle.k_smallText, place).m_frontColor = UiStyle.s_soft;

        UIText3D AddLeftText(string content, float size, Vector3 at)
        {
            SceneObject sceneObject = Child(content, slider);
            sceneObject.Transform.LocalPosition = at;
            UIText3D text = AddText(sceneObject, content, size);
            text.m_alignment = TextJustify.Left;
            return text;
        }
    }

    /// <summary>
    /// Takes the button's right edge, not its middle, so that buttons line up by their ends.
    /// </summary>
    private UIButton3D AddStep(SceneObject slider, string name, string icon, float right, float y)
    {
        SceneObject sceneObject = Child(name, slider);
        sceneObject.Transform.LocalPosition = new Vector3(right - UiStyle.k_stepWidth / 2, y, -UiStyle.k_slabHeight);
        UIButton3D button = sceneObject.Add<UIButton3D>();
        button.m_myModel = AddModel(sceneObject, "Model");
        Shape(button.m_myModel, new Slab(UiStyle.k_stepWidth, UiStyle.k_stepHeight, UiStyle.k_cellRadius));
        AddIcon(Child("Glyph", sceneObject), icon, UiStyle.k_stepIcon);
        return button;
    }
}
