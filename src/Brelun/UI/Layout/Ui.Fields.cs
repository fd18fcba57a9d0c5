/*
 * Builds the fields that a user types into, for text and for numbers. Both public methods go
 * through the private generic one, which makes the object with its text and box and adds a leaf to
 * the layout. The leaf's callback, Place, gives the box its final size, so nothing before it may
 * rely on that size. What only numbers need is set on the field after the generic method returns.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Most letters of a field: an invitation has room.</summary>
    private const int k_mostLetters = 900;

    /// <summary>A text that the user types. Set its content type and limits on the answer.</summary>
    /// <param name="placeholder">Shown while it is empty.</param>
    public UIInputTextField TextField(string placeholder, Action onComplete, string? icon = null, int lines = 1) =>
        TextField<UIInputTextField>(placeholder, onComplete, icon, besides: 0, lines);

    /// <summary>A number to type, or to change in steps with a button on either side.</summary>
    public UIInputNumericWithButtons NumberField(float min, float max, float step, Action onComplete)
    {
        // Room for one step button with one and a half paddings; the field leaves this much free
        // on either side.
        const float padding = UiStyle.k_betweenEquals, button = UiStyle.k_stepWidth + 1.5f * padding;
        UIInputNumericWithButtons field = TextField<UIInputNumericWithButtons>("", onComplete, null, besides: 2 * button);
        (field.m_minValue, field.m_maxValue, field.m_valueStep) = (min, max, step);
        (field.m_contentType, field.m_isReplacedByTyping) = (UIInputTextField.CONTENT_TYPE.DECIMAL, true);
        field.m_edgePadding = padding;
        // Replaces the left alignment that the generic method has set, so it has to come after
        // that call.
        field.m_text.m_alignment = TextJustify.Center;
        field.m_plusButton = AddStep(field.SceneObject, k_more, Icons.Plus, 0, 0);
        field.m_minusButton = AddStep(field.SceneObject, k_less, Icons.Minus, 0, 0);
        return field;
    }

    /// <param name="besides">Width that the field leaves to its own buttons.</param>
    private T TextField<T>(string placeholder, Action onComplete, string? icon, float besides, int lines = 1) where T : UIInputTextField, new()
    {
        // Number fields pass an empty placeholder, so their object takes the fallback name.
        SceneObject sceneObject = Child(placeholder.Length > 0 ? placeholder : "Text field");
        T field = sceneObject.Add<T>();
        (field.m_emptyFieldText, field.m_characterLimit, field.m_linesAtRest) = (placeholder, k_mostLetters, lines);
        field.AddOnInputCompleteListener(onComplete);
        field.m_text = AddText<UIFieldText>(Child("Text", sceneObject), "", UiStyle.k_labelText);
        field.m_text.m_alignment = TextJustify.Left;
        field.m_myModel = AddModel(sceneObject, "Box");
        field.m_myModel.m_defaultMaterial = m_assets.Field;
        field.m_myModel.m_highlightedMaterial = m_assets.FieldPointed;
        field.m_myModel.m_clickedMaterial = m_assets.FieldActive;
        field.m_myModel.m_offMaterial = m_assets.FieldOff;
        field.m_inputBox = field.m_myModel.SceneObject;
        // One line gives just the widget height; each further line adds one line pitch at label
        // size, so three lines add two.
        Add(new UiLeaf(UiKind.Slab, UiStyle.k_leastFieldWidth + besides, UiStyle.k_widgetHeight + (lines - 1) * TextStyle.k_linePitch * UiStyle.k_labelText, Place));
        return field;

        void Place(Vector2 middle, Vector2 size)
        {
            // The box shrinks but keeps its middle, so half of besides stays free at each end: one
            // button's room for a number field.
            size.X -= besides;
            sceneObject.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_grooveHeight);
            Shape(field.m_myModel!, UiStyle.Field(size));
            field.m_boxSize = size;
            // Fields with buttons beside them keep the inset they already have.
            if (besides == 0)
                field.m_textInset = (icon is null ? UiStyle.k_captionInset : UiStyle.k_captionAfterIcon) - field.m_edgePadding;
            if (icon is null)
                return;
            field.m_icon = Child(k_iconName, field.m_inputBox);
            AddIcon(field.m_icon, icon, UiStyle.k_smallIcon).m_frontColor = UiStyle.s_soft;
        }
    }
}
