namespace Brelun.UI;

public interface I_UIButton : I_UIElementFocuseable
{
    void SetButtonText(string text);

    /// <summary>Canvas buttons only; the others throw.</summary>
    void SetTextColor(Colour colour);

    /// <summary>Canvas buttons only; the others throw.</summary>
    Colour GetTextColor();

    void SetTextLocalPosition(Vector3 position);

    /// <summary>Keeps whatever ties the button to the thing it stands for. The button never looks at it.</summary>
    void SetMetadata1(object? value);

    void SetMetadata2(object? value);
    object? GetMetadata1();
    object? GetMetadata2();
}

public interface I_UIToggle : I_UIButton
{
    bool IsToggled();

    /// <summary>Shows a state without telling anyone.</summary>
    void SetToggleVisual(bool isOn);

    /// <summary>Switches it with a click, as if the user had done it. In a group a toggle can only be switched on.</summary>
    /// <param name="performCallbacks">Its own listeners hear of it, too.</param>
    void SetToggleState(bool isOn, bool performCallbacks);
}

public interface I_UIToggleGroup
{
    void RegisterToggle(I_UIToggle toggle);
    void UnregisterToggle(I_UIToggle toggle);
}

public interface I_UISlider : I_UIElement
{
    void SetValue(float aValue);
    float GetValue();
    float GetMaxValue();
    void SetMaxValue(float value);
}
