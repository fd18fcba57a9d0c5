namespace Brelun.UI;

/// <summary>The name of a widget that has no room for letters, on a ground that fits around it.</summary>
public sealed class UITag : UIText3D
{
    [Authored] public MeshRenderer m_ground = null!;

    protected override void AdjustOffsetForAlignment()
    {
        base.AdjustOffsetForAlignment();
        // Whole millimetres: grounds are shared by size.
        float width = MathF.Ceiling(GetTextBoundsUnscaled().Size.X * 1000) / 1000 + 2 * UiStyle.k_tagInset;
        m_ground.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Tag(width));
        m_ground.IsEnabled = HasVisibleText();
    }
}
