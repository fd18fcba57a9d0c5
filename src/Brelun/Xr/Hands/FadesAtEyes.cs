namespace Brelun.Xr;

/// <summary>Head or hand of somebody else: it gives way to the eyes of whoever stands in it.</summary>
internal sealed class FadesAtEyes : Component
{
    /// <summary>Metres from the eyes to its box at which it is gone, and at which it is whole again.</summary>
    private const float k_gone = 0.05f, k_whole = 0.2f;

    private readonly Material m_glass = GloveMeshes.MakeGlass();
    private MeshRenderer[] m_parts = [];
    private float m_alpha = 1;

    protected override void OnCreated() => m_parts = [.. SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true)];

    protected override void OnLateFrame()
    {
        float alpha = Scalar.Clamp01((FindDistance(GameCamera.main.Transform.Position) - k_gone) / (k_whole - k_gone));
        if (alpha == m_alpha)
            return;
        m_alpha = alpha;
        m_glass.Colour = Colour.White.WithAlpha(alpha);
        foreach (MeshRenderer part in m_parts)
        {
            part.IsEnabled = alpha > 0;
            part.Material = alpha < 1 ? m_glass : GloveMeshes.Material;
        }
    }

    private float FindDistance(Vector3 eyes)
    {
        float nearest = float.MaxValue;
        foreach (MeshRenderer part in m_parts)
            nearest = MathF.Min(nearest, Vector3.Distance(part.WorldBounds.ClosestPoint(eyes), eyes));
        return nearest;
    }
}
