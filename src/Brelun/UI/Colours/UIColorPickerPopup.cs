namespace Brelun.UI;

/// <summary>Its face shows the chosen colour, its popup holds the pickers.</summary>
public sealed class UIColorPickerPopup : UIButton3DPopupMenu
{
    [Authored] public Renderer m_myColorRenderer = null!;

    public readonly ListenerList OnColorPickedEvents = new();

    private readonly Material m_myMaterial = new(Shading.Unlit, Colour.White);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myColorRenderer.Material = m_myMaterial;
    }

    public void SetColor(Colour colour) => m_myMaterial.Colour = colour;
    public Colour GetColor() => m_myMaterial.Colour;

    /// <summary>Takes over the colour that a picker in the popup has.</summary>
    public void OnColorPickerSelect(UIButton3DColorPicker? picker)
    {
        if (!picker.IsAlive())
        {
            Log.Error("null picker!");
            return;
        }
        SetColor(picker.GetPickedColor());
        OnColorPickedEvents.Run();
    }
}
