namespace Brelun.UI;

public partial class UIInputTextField
{
    /// <summary>What must be typed before its user can go on; empty for nothing.</summary>
    private string m_demand = "";

    /// <summary>Says across the field that it must be filled, and marks it until it is.</summary>
    public void Demand(string what)
    {
        m_demand = what;
        FloatingTextManager.Instance.Display(what, Transform.Position);
        ShowValue();
    }

    private void ShowDemand()
    {
        if (m_editingTextString.Length > 0)
            m_demand = "";
        if (m_myModel.OrNull() is not { } box)
            return;
        var assets = World.Service<UiAssets>();
        box.m_defaultMaterial = m_demand.Length > 0 ? assets.Flat(UiStyle.s_wine) : assets.Field;
        box.SetStateMaterial();
    }
}
