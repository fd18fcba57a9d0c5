using Platform.Input;

namespace Brelun.UI;

/// <summary>A part of a card before the view that stands for keys: the mouse presses them there.</summary>
public sealed class CardKey : Component
{
    [Authored] internal Key[] m_keys = null!;
    [Authored] internal Vector2 m_size;

    private MeshRenderer m_slab = null!;
    private UiAssets m_assets = null!;

    internal bool IsPointedAt { get; set; }

    protected override void OnCreated() => (m_slab, m_assets) = (Get<MeshRenderer>()!, World.Service<UiAssets>());

    protected override void OnFrame() => m_slab.Material = IsHeld() ? m_assets.PressedCard : IsPointedAt ? m_assets.Pointed : m_assets.Rest;

    /// <summary>Whether the key is held, by the mouse or on the keyboard itself.</summary>
    private bool IsHeld()
    {
        foreach (Key key in m_keys)
            if (!World.Desk.IsHeld(key))
                return false;
        return true;
    }
}
