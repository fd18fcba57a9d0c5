namespace Platform.Maths;

/// <summary>An upright rectangle: its place and size.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float MaxX => X + Width;
    public float MaxY => Y + Height;

    /// <summary>The smallest rectangle around both.</summary>
    public Rect With(Rect other)
    {
        float x = MathF.Min(X, other.X), y = MathF.Min(Y, other.Y);
        return new Rect(x, y, MathF.Max(MaxX, other.MaxX) - x, MathF.Max(MaxY, other.MaxY) - y);
    }
}
