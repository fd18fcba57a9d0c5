namespace Brelun.UI;

/// <summary>How far something is that takes its time.</summary>
public sealed class UIProgressBar : Component
{
    /// <summary>Width of each of the two round ends, between which the bar stretches.</summary>
    internal const float k_end = UiStyle.k_trackHeight;

    internal static readonly Slab s_stretch = UiStyle.Groove(new Vector2(0.1f, UiStyle.k_trackHeight)) with { Radius = 0 };

    [Authored] public UIText3D m_name = null!, m_value = null!;
    [Authored] public SceneObject m_filled = null!, m_stretch = null!, m_lastEnd = null!;

    /// <summary>Length of the whole track.</summary>
    [Authored] public float m_length;

    protected override void OnCreated() => SetProgress(0);

    /// <param name="share">0 to 1.</param>
    public void SetProgress(float share)
    {
        share = Scalar.Clamp01(share);
        m_filled.SetActive(share > 0);
        float stretch = MathF.Max(0, share * m_length - k_end);
        m_stretch.SetActive(stretch > 0);
        m_stretch.Transform.LocalPosition = new Vector3((k_end + stretch) / 2, 0, -UiStyle.k_hair);
        m_stretch.Transform.LocalScale = new Vector3(stretch / s_stretch.Width, 1, 1);
        m_lastEnd.Transform.LocalPosition = new Vector3(k_end / 2 + stretch, 0, 0);
    }

    /// <param name="value">In words, as "42 %".</param>
    public void SetProgress(float share, string value)
    {
        SetProgress(share);
        m_value.SetText(value);
    }

    /// <summary>What is being done.</summary>
    public void SetName(string name) => m_name.SetText(name);
}
