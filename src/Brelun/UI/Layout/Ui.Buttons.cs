using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A small one that belongs to no window.</summary>
    public static Template LoneButton(string name, string caption, float width) => new(name, scope =>
    {
        var ui = new Ui(scope.Root);
        ui.AddSlab(scope.Add<UIButton3D>(), new SlabLook(caption, null) { Width = width });
        ui.Arrange();
    });

    public UIButton3D Button(string caption, Action onClick) => Button<UIButton3D>(caption, null, onClick);
    public UIButton3D Button(string caption, string icon, Action onClick) => Button<UIButton3D>(caption, icon, onClick);

    public T Button<T>(string caption, string? icon, Action onClick) where T : UIButton3D, new()
    {
        T button = AddSlab<T>(caption, new SlabLook(caption, icon));
        button.AddOnClickListener(onClick);
        return button;
    }

    /// <summary>One of the two to four main choices of a window.</summary>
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
    public UIButton3D Tile(string caption, string icon, Action onClick)
    {
        UIButton3D button = AddSlab<UIButton3D>(caption, new SlabLook(caption, icon)
        {
            Height = UiStyle.k_tileHeight,
            IconSize = UiStyle.k_tileIcon,
            IsTile = true,
        });
        button.AddOnClickListener(onClick);
        return button;
    }

    /// <summary>An icon alone. Its name shows below it while a pointer is on it.</summary>
    /// <param name="isWide">Shares the row as buttons with a caption do.</param>
    public UIButton3D IconButton(string icon, string name, Action onClick, bool isWide = false)
    {
        UIButton3D button = AddSlab<UIButton3D>(name, new SlabLook(name, icon) { IsIconOnly = true, IsWide = isWide });
        button.AddOnClickListener(onClick);
        return button;
    }
}
