namespace Platform.Graphics;

/// <summary>
/// What hangs below its object is drawn a little smaller at first, whenever it appears. Only drawn so: transforms and
/// colliders are at once where they will be.
/// </summary>
public sealed class OpeningMotion : Component
{
    private double m_start;

    public float FromSize { get; set; } = 0.92f;
    public float Seconds { get; set; } = 0.16f;

    public bool IsMoving => World.Clock.Time < m_start + Seconds;

    /// <summary>The motion from where things are to where they are drawn.</summary>
    public Matrix4x4 Drawn
    {
        get
        {
            float left = 1 - Scalar.Clamp01((float)(World.Clock.Time - m_start) / Seconds);
            return Matrix4x4.CreateScale(Scalar.Lerp(1, FromSize, left * left * left), Transform.Position);
        }
    }

    protected override void OnEnabled() => m_start = World.Clock.Time;

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (OpeningMotion)source;
        (FromSize, Seconds) = (original.FromSize, original.Seconds);
    }
}
