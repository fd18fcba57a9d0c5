/*
 * Adds a colour to the shared switch: Changed leads to OnToggleChanged, which runs the listeners
 * with the current colour only when the switch is on.
 */
namespace Brelun.Manipulation;

/// <summary>Stands for a colour, which it tells when it is switched on.</summary>
[Agreed]
public sealed class UIColorToggle : UIToggle
{
    [Authored] public MeshRenderer m_colorImage = null!;

    public readonly ListenerList<Colour> m_onColorPicked = new();

    private Colour m_color = Colour.White;

    [Agreed]
    public void SetColor(Colour colour)
    {
        if (colour == m_color)
            return;
        m_color = colour;
        m_colorImage.Material = World.Service<UiAssets>().Flat(colour);
        // If the switch is already on, listeners hear the new colour at once.
        OnToggleChanged(IsToggled());
    }

    public void OnToggleChanged(bool isOn)
    {
        if (isOn)
            m_onColorPicked.Run(m_color);
    }

    protected override void Changed(bool isOn) => OnToggleChanged(isOn);
}
