/*
 * Scales a panel to fit behind the text: InitializeOnDemand measures it once, and
 * AdjustOffsetForAlignment divides by that size whenever the letters are laid out.
 */
namespace Brelun.UI;

/// <summary>A text with a panel behind it that fits around it and hides without it.</summary>
[Agreed]
public sealed class UIText3DWithBackground : UIText3D
{
    [Authored] public SceneObject m_backgroundPanel = null!;
    [Authored(optional: true)] public float m_edgeSpacing = 0.01f, m_edgeSpacingY = 0.01f;

    private Vector3 m_backgroundPanelSize = Vector3.One;
    private bool m_calculatedBackgroundSize;

    protected override void InitializeOnDemand()
    {
        if (!m_calculatedBackgroundSize)
        {
            m_calculatedBackgroundSize = true;
            m_backgroundPanel.Transform.LocalScale = Vector3.One;
            m_backgroundPanelSize = GameUtils.GetMeshBoundsIn(m_backgroundPanel.Transform, m_backgroundPanel).Size;
            // For an empty text the base returns before any layout, so the panel has to be hidden
            // here.
            m_backgroundPanel.SetActive(false);
        }
        // The first build already lays out the panel, so its size must be known by now.
        base.InitializeOnDemand();
    }

    protected override void AdjustOffsetForAlignment()
    {
        base.AdjustOffsetForAlignment();
        if (!m_myTextData.IsAlive())
        {
            m_backgroundPanel.SetActive(false);
            return;
        }
        Bounds text = GetTextBoundsUnscaled();
        bool isVisible = text.Size is { X: > 0, Y: > 0, Z: > 0 };
        m_backgroundPanel.SetActive(isVisible);
        if (!isVisible)
            return;
        Transform panel = m_backgroundPanel.Transform;
        // Both sides share the spacing: a text 0.19 wide with 0.01 needs 0.2, so a panel 0.1 wide
        // is scaled by 2.
        panel.LocalScale = new Vector3((text.Size.X + m_edgeSpacing) / m_backgroundPanelSize.X, (text.Size.Y + m_edgeSpacingY) / m_backgroundPanelSize.Y, 1);
        panel.LocalPosition = new Vector3(text.Center.X + m_myTextData.Transform.LocalPosition.X, text.Center.Y, text.Size.Z);
    }
}
