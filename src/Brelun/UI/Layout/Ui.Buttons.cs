/*
 * Builds the kinds of button a window can have, from a plain slab to an icon alone. The methods
 * differ mainly in the SlabLook they fill in; AddSlab makes the button from it, and the click
 * listener is added afterwards. PurposeButton also places its parts itself, once the layout has
 * told it its size. LoneButton makes a whole template around one button.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A small one that belongs to no window.</summary>
    public static Template LoneButton(string name, string caption, float width) => new(name, scope =>
    {
        // No window surrounds this button, so it opens a Ui on its own root, gives the width
        // itself and calls Arrange once the slab is added. It gets no click listener here.
        var ui = new Ui(scope.Root);
        ui.AddSlab(scope.Add<UIButton3D>(), new SlabLook(caption, null) { Width = width });
        ui.Arrange();
    });

    public UIButton3D Button(string caption, Action onClick) => Button<UIButton3D>(caption, null, onClick);
    public UIButton3D Button(string caption, string icon, Action onClick) => Button<UIButton3D>(caption, icon, onClick);

    /// <summary>
    /// T is the caller's own kind of button, which comes back as that type with the same look as a
    /// plain one.
    /// </summary>
    public T Button<T>(string caption, string? icon, Action onClick) where T : UIButton3D, new()
    {
        T button = AddSlab<T>(caption, new SlabLook(caption, icon));
        button.AddOnClickListener(onClick);
        return button;
    }

    /// <summary>Adds one of the two to four main choices of a window.</summary>
    public UIButton3D MainButton(string caption, string? icon, Action onClick)
    {
        UIButton3D button = AddSlab<UIButton3D>(caption, MainLook(caption, icon));
        button.AddOnClickListener(onClick);
        return button;
    }

    private static SlabLook MainLook(string caption, string? icon) => new(caption, icon)
    {
        Height = UiStyle.k_largeHeight,
        TextSize = UiStyle.k_largeText,
        IconSize = UiStyle.k_largeIcon,
        IsCentred = true,
    };

    /// <summary>A big icon above its caption.</summary>
    public UIButton3D Tile(string caption, string icon, Action onClick, float height = UiStyle.k_tileHeight)
    {
        UIButton3D button = AddSlab<UIButton3D>(caption, new SlabLook(caption, icon)
        {
            Height = height,
            IconSize = UiStyle.k_tileIcon,
            IsTile = true,
        });
        button.AddOnClickListener(onClick);
        return button;
    }

    /// <summary>A high button that says below its caption what it is for.</summary>
    public UIButton3D PurposeButton(string caption, string purpose, string icon, Action onClick)
    {
        // The first two are distances from the left edge. The last is how far caption and purpose
        // lie above and below the middle, so their centres are 0.015 apart.
        const float iconAt = 0.023f, wordsAt = 0.045f, apart = 0.0075f;
        // Both are declared ahead because OnPlaced captures them. They are null until the lines
        // below have run, so the placing must come after those.
        UIButton3D button = null!;
        UIText3D line = null!;
        button = AddSlab<UIButton3D>(caption, new SlabLook(caption, icon)
        {
            Height = UiStyle.k_purposeHeight,
            Radius = UiStyle.k_plateRadius,
            IconSize = UiStyle.k_tileIcon,
            TextSize = UiStyle.k_largeText,
            OnPlaced = size =>
            {
                // Places count from the middle: on a button 0.2 wide, left is -0.1, the icon
                // stands at -0.077 and the words begin at -0.055. The purpose gets the remaining
                // 0.155 less the inset, on one line.
                float left = -size.X / 2;
                button.m_iconContainer!.FindChild(k_iconName)!.Transform.LocalPosition = new Vector3(left + iconAt, 0, 0);
                button.m_myText!.Transform.LocalPosition = new Vector3(left + wordsAt, apart, 0);
                line.Transform.LocalPosition = new Vector3(left + wordsAt, -apart, 0);
                (line.m_lineWidth, line.m_mostLines) = (size.X - wordsAt - UiStyle.k_captionInset, 1);
            },
        });
        // It hangs below the text container, so that it goes wherever the caption's container
        // goes.
        line = AddText(Child("Purpose", button.m_textContainer), purpose, UiStyle.k_smallText);
        (line.m_alignment, line.m_frontColor) = (TextJustify.Left, UiStyle.s_soft);
        button.AddOnPointerEnterListener(() => line.SetColour(UiStyle.s_cream));
        // Gives back the colour that the line started with, so the two have to be changed
        // together.
        button.AddOnPointerExitListener(() => line.SetColour(UiStyle.s_soft));
        button.AddOnClickListener(onClick);
        return button;
    }

    /// <summary>An icon alone. Its name shows below it while a pointer is on it.</summary>
    /// <param name="isWide">Shares the row as buttons with a caption do.</param>
    public UIButton3D IconButton(string icon, string name, Action onClick, bool isWide = false)
    {
        // The name is still handed over as the caption although only the icon is drawn at rest,
        // because it is what shows under a pointer.
        UIButton3D button = AddSlab<UIButton3D>(name, new SlabLook(name, icon) { IsIconOnly = true, IsWide = isWide });
        button.AddOnClickListener(onClick);
        return button;
    }
}
