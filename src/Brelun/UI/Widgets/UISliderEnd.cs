namespace Brelun.UI;

/// <summary>Half a handle beyond the last value of a slider. Who takes the handle there leads it as from anywhere else.</summary>
public sealed class UISliderEnd : UIElement3D, I_OnPointerUpdate
{
    [Authored] public UISlider3D m_slider = null!;

    public void OnPointerPositionUpdate(Vector3 worldPosition) => m_slider.OnPointerPositionUpdate(worldPosition);
}
