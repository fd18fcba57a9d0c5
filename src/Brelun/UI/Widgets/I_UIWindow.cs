namespace Brelun.UI;

public interface I_UIPage : I_UIElement
{
    void SetTitle(string title);
    string GetTitle();
    void SetParentWindow(I_UIWindow window);
    void AddUIElement(I_UIElement element);

    /// <summary>The window is about to be shown with this page.</summary>
    void OnParentWindowActivated();

    /// <summary>The window is about to be hidden with this page.</summary>
    void OnParentWindowHiding();

    void SetMetadata1(object? value);
    void SetMetadata2(object? value);
    object? GetMetadata1();
    object? GetMetadata2();
}

/// <summary>Shows at most one of its pages.</summary>
public interface I_UIWindow : I_UIElement
{
    void SetTitle(string title);
    string GetTitle();
    bool AddPage(I_UIPage page);
    bool RemovePage(I_UIPage page);

    /// <summary>Shows one of its pages. Null shows none.</summary>
    bool ShowPage(I_UIPage? page);

    I_UIPage? GetCurrentActivePage();

    /// <summary>To be called when something in the window may have changed its size.</summary>
    void ContentChanged(I_UIElement? whoChanged);

    void PageTitleChanged(I_UIPage page);
    void OnActivate();
    void OnDeactivate();
    void AddWindowObserver(I_UIWindowObserver observer);
    void RemoveWindowObserver(I_UIWindowObserver observer);
    void SetTheme(WindowTheme? theme);
    WindowTheme? GetTheme();
}

public interface I_UIWindowObserver
{
    void OnContentChanged();
    void OnTitleChanged();
}
