namespace Brelun.UI;

/// <summary>A key on a card that stays down as long as what it switched on lasts.</summary>
public sealed class SwitchedKey : Component
{
    [Authored] internal Func<bool> m_isOn = null!;

    private MeshRenderer m_slab = null!;
    private UiAssets m_assets = null!;
    private bool m_wasOn;

    protected override void OnCreated() => (m_slab, m_assets) = (Get<MeshRenderer>()!, World.Service<UiAssets>());

    /// <summary>Shows whether the key is down, later than a press changes its look.</summary>
    protected override void OnLateFrame()
    {
        bool isOn = m_isOn();
        if (isOn || m_wasOn)
            m_slab.Material = isOn ? m_assets.PressedCard : m_assets.Rest;
        m_wasOn = isOn;
    }
}
