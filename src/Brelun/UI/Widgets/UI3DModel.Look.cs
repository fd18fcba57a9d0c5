namespace Brelun.UI;

/// <summary>How a widget's shape looks: one material for each state. A press hides the highlight unless both may show.</summary>
public partial class UI3DModel
{
    /// <summary>The look of the state while the model is shown as switched off.</summary>
    private Material? m_hiddenMaterial;

    private bool m_looksOff;

    public virtual void SetActiveMaterial(Material? material)
    {
        InitializeOnDemand();
        if (m_looksOff)
            m_hiddenMaterial = material;
        else if (m_myRenderer.OrNull() is { } renderer)
            renderer.Material = material;
    }

    public virtual Material? GetActiveMaterial()
    {
        InitializeOnDemand();
        return m_looksOff ? m_hiddenMaterial : m_myRenderer.OrNull()?.Material;
    }

    /// <summary>Draws the model as switched off, or as usual; its states go on below.</summary>
    public virtual void SetLooksOff(bool looksOff)
    {
        if (looksOff == m_looksOff)
            return;
        if (looksOff)
        {
            Material? shown = GetActiveMaterial();
            SetActiveMaterial(m_offMaterial ?? World.Service<UiAssets>().Off);
            m_hiddenMaterial = shown;
            m_looksOff = true;
        }
        else
        {
            m_looksOff = false;
            SetActiveMaterial(m_hiddenMaterial);
        }
    }

    public void SetClickedState(bool isClicked)
    {
        m_isBeingPressed = isClicked;
        if (isClicked)
            Show(m_clickedMaterial);
        else
            SetStateMaterial();
    }

    public bool GetClickedState() => m_isBeingPressed;
    [Agreed] public bool GetIsBeingClicked() => m_isBeingPressed;

    public void SetHighlightedState(bool isHighlighted)
    {
        m_isHighlighted = isHighlighted;
        SetStateMaterial();
    }

    public bool GetHighlightedState() => m_isHighlighted;

    public void SetAllowHighlightWhenPressed(bool allow) => m_allowHighlightWhenPressed = allow;

    public void SetStateMaterial()
    {
        if (m_isBeingPressed && !m_allowHighlightWhenPressed)
            return;
        Show(m_isHighlighted ? m_highlightedMaterial : m_isBeingPressed ? m_clickedMaterial : m_defaultMaterial);
    }

    /// <summary>The new materials show from the next change of state on.</summary>
    public void ApplyTheme(WindowTheme theme)
    {
        m_defaultMaterial = theme.GetDefaultMaterial();
        m_highlightedMaterial = theme.GetHighlightedMaterial();
        m_clickedMaterial = theme.GetSelectedMaterial();
    }

    private void Show(Material? material)
    {
        if (material is not null && material != GetActiveMaterial())
            SetActiveMaterial(material);
    }
}
