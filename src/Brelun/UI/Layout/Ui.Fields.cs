using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A text that the user types. Set its content type and limits on the answer.</summary>
    /// <param name="placeholder">Shown while it is empty.</param>
    public UIInputTextField TextField(string placeholder, Action onComplete)
    {
        SceneObject sceneObject = Child(placeholder.Length > 0 ? placeholder : "Text field");
        UIInputTextField field = sceneObject.Add<UIInputTextField>();
        field.m_emptyFieldText = placeholder;
        field.m_edgePadding = UiStyle.k_captionInset;
        field.AddOnInputCompleteListener(onComplete);
        field.m_myModel = AddModel(sceneObject, "Model");
        // The model is seen only as an edge around the box that lies on it.
        field.m_myModel.m_defaultMaterial = m_assets.Flat(UiStyle.s_groove);
        field.m_myModel.m_highlightedMaterial = m_assets.Flat(UiStyle.s_periwinkle);
        field.m_myModel.m_clickedMaterial = m_assets.Flat(UiStyle.s_honey);
        field.m_inputBox = Child("Box", sceneObject);
        field.m_text = AddText(Child("Text", sceneObject), "", UiStyle.k_labelText);
        field.m_text.m_alignment = TextJustify.Left;
        Add(new UiLeaf(UiKind.Slab, UiStyle.k_leastFieldWidth, UiStyle.k_widgetHeight, Place));
        return field;

        void Place(Vector2 middle, Vector2 size)
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, -2 * UiStyle.k_grooveHeight);
            field.m_myModel!.Transform.LocalPosition = new Vector3(0, 0, UiStyle.k_grooveHeight);
            Shape(field.m_myModel, UiStyle.Groove(size) with { IsHollow = false, Bevel = 0 });
            Cover(field.m_inputBox, UiStyle.Groove(size - new Vector2(2 * UiStyle.k_fieldEdge)), m_assets.Flat(UiStyle.s_groove));
        }
    }

    /// <summary>A button that opens further widgets below it.</summary>
    public UIButton3DPopupMenu Popup(string caption, Action content) => Popup<UIButton3DPopupMenu>(caption, null, content);

    public T Popup<T>(string caption, string? icon, Action content) where T : UIButton3DPopupMenu, new()
    {
        UiColumn menu = null!;
        T button = AddSlab<T>(caption, new SlabLook(caption, icon)
        {
            Reserved = UiStyle.k_smallIcon,
            OnPlaced = size =>
            {
                float width = MathF.Max(size.X, menu.LeastWidth), height = menu.HeightFor(width);
                menu.Place(new Vector2(0, -(size.Y + height) / 2 - UiStyle.k_belowWidget), new Vector2(width, height));
                SceneObject arrow = AddIcon(Child("Arrow", menu.Object!.Parent), Icons.Down, UiStyle.k_smallIcon).SceneObject;
                arrow.Transform.LocalPosition = new Vector3(size.X / 2 - UiStyle.k_iconInset - UiStyle.k_smallIcon / 2, 0, 0);
            },
        });
        button.m_popupMenu = Child("Popup", button.SceneObject);
        menu = new UiColumn
        {
            Object = button.m_popupMenu,
            Padding = new Vector2(UiStyle.k_popupPadding),
            Lift = UiStyle.k_popupLift,
            OnPlaced = size => AddBackground(button.m_popupMenu, size, UiStyle.Popup(size), UiStyle.s_plate),
        };
        Fill(menu, content);
        button.m_popupMenu.SetActive(false);
        return button;
    }

    /// <summary>Stops the pointer, so that nothing behind it is hit.</summary>
    private void AddBackground(SceneObject owner, Vector2 size, Slab slab, Colour colour)
    {
        SceneObject ground = Child("Ground", owner);
        Cover(ground, slab, m_assets.Flat(colour));
        ground.Layer = Layers.UI_BACKGROUND;
        ground.Add<BoxCollider>(box => Fit(box, size, slab.Thickness));
    }
}
