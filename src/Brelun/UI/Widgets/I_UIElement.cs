namespace Brelun.UI;

/// <summary>Anything that windows and pages are made of.</summary>
public interface I_UIElement
{
    void SetInteractionEnabled(bool isEnabled);
    void SetActive(bool value);

    /// <summary>The element's own flag: it may still be hidden by something above it.</summary>
    bool GetActive();

    /// <summary>The area that it takes. Only windows, pages and labels have one; the others throw.</summary>
    Rect GetRect();

    SceneObject GetSceneObject();
}

/// <summary>An element that a pointer can rest on and click.</summary>
public interface I_UIElementFocuseable : I_UIElement
{
    void AddOnClickListener(Action listener);

    /// <summary>Tells a listener once after the pointer has rested on it for a second.</summary>
    void AddOnPointerHoverListener(Action listener);

    void AddOnPointerEnterListener(Action listener);
    void AddOnPointerExitListener(Action listener);
}

public interface I_UILabel : I_UIElement
{
    void SetText(string text);
    string GetText();
}

public interface I_UIText : I_UIElement
{
    void SetText(string text);
}
