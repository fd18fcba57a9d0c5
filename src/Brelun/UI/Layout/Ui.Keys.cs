namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A key that types something, as wide as so many single keys.</summary>
    public UIKeyboardButton3D Key(UI_KEYBOARD_KEY key, UI_KEYBOARD_KEY? shifted = null, int units = 1, string? icon = null)
    {
        UIKeyboardButton3D button = AddSlab<UIKeyboardButton3D>(key.ToString(), KeyLook(icon ?? UIKeyboard.s_keyToVisualStringMap[key], units, isIcon: icon is not null));
        button.m_key = key;
        button.m_shiftKey = shifted ?? key;
        return button;
    }

    /// <summary>A key that does something else.</summary>
    public UIButton3D CommandKey(string name, string icon, Action onPressed)
    {
        UIButton3D button = AddSlab<UIButton3D>(name, KeyLook(icon, 1, isIcon: true));
        button.AddOnClickListener(onPressed);
        return button;
    }

    /// <summary>A key that stays down.</summary>
    public UIToggle3D LatchKey(string name, string caption, int units, Action onPressed, bool isIcon = false)
    {
        UIToggle3D toggle = AddSlab<UIToggle3D>(name, KeyLook(caption, units, isIcon));
        toggle.m_myModel!.m_clickedMaterial = m_assets.On;
        toggle.AddOnClickListener(onPressed);
        return toggle;
    }

    /// <summary>A free place that other things are put into.</summary>
    public SceneObject Room(string name, float height, Action<Vector2> onPlaced)
    {
        SceneObject room = Child(name);
        Add(new UiLeaf(UiKind.Slab, 0, height, (middle, size) =>
        {
            room.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_grooveHeight);
            onPlaced(size);
        }));
        return room;
    }

    /// <summary>A body like that of a window, to scale as a whole. By the bar below it the user moves it with all around it.</summary>
    public SceneObject Panel(string name, Action content, Action<Vector2> onPlaced)
    {
        SceneObject panel = Child(name);
        Add(new UiColumn
        {
            Object = panel,
            Padding = new Vector2(UiStyle.k_windowPadding),
            OnPlaced = size =>
            {
                AddBody(panel, size);
                AddGrabBar(panel, size, isTilted: true);
                onPlaced(size);
            },
        }, content);
        return panel;
    }

    /// <summary>The button that stands for all folded keys, and lies in the field that is typed into.</summary>
    public UIButton3D UnfoldKey(Action onPressed)
    {
        UIButton3D button = AddStep(m_parent, "Unfold", Icons.Keyboard, 0, 0);
        button.AddOnClickListener(onPressed);
        return button;
    }

    private static SlabLook KeyLook(string caption, int units, bool isIcon) => new(caption, null)
    {
        Width = units * UiStyle.k_keyPitch - UiStyle.k_betweenEquals,
        IsIconCaption = isIcon,
        TextSize = isIcon ? UiStyle.k_smallIcon : UiStyle.k_labelText,
    };
}
