namespace Brelun.UI;

public partial class UIInputTextField
{
    /// <summary>The text that was refused. While it is still there, the edge of the field says that it won't do.</summary>
    private string? m_refusedText;

    /// <summary>Says what is missing or wrong, and marks the field until one types.</summary>
    public void Demand(string what)
    {
        FloatingTextManager.Instance.Display(what, Transform.Position);
        m_refusedText = m_editingTextString;
        ShowDemand();
    }

    protected override void SetLooksOff(bool looksOff)
    {
        base.SetLooksOff(looksOff);
        ShowValue();
    }

    private void ShowDemand()
    {
        if (m_refusedText != m_editingTextString)
            m_refusedText = null;
        UiAssets assets = World.Service<UiAssets>();
        Material rest = m_refusedText is null ? assets.Field : assets.FieldRefused;
        if (m_myModel.OrNull() is not { } box || box.m_defaultMaterial == rest)
            return;
        box.m_defaultMaterial = rest;
        box.SetStateMaterial();
    }
}
