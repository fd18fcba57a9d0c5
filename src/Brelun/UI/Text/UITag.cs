using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// The name of a widget that has no room for all of its letters, on a ground that fits around them. Further lines follow
/// below the first.
/// </summary>
public sealed class UITag : UIText3D
{
    [Authored] public MeshRenderer m_ground = null!;

    /// <summary>Width with the ground.</summary>
    internal float Width { get; private set; }

    protected override void AdjustOffsetForAlignment()
    {
        base.AdjustOffsetForAlignment();
        m_ground.IsEnabled = HasVisibleText();
        if (!m_myTextData.IsAlive())
            return;
        float below = (TextService.Instance.Measure(this).Lines - 1) * TextStyle.k_linePitch * m_size;
        // Whole millimetres: grounds are shared by size.
        Width = MathF.Ceiling(GetTextBoundsUnscaled().Size.X * 1000) / 1000 + 2 * UiStyle.k_tagInset;
        m_ground.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Tag(new Vector2(Width, UiStyle.k_tagHeight + below)));
        m_myTextData.Transform.LocalPosition = m_ground.Transform.LocalPosition = new Vector3(0, -below / 2, 0);
    }
}
