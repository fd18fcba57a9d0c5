/*
 * Keeps the least corner and the size, and works out far edges, middle and surface from them on
 * each call; comparing and joining rectangles rely on sizes that are not negative.
 */
namespace Platform.Maths;

/// <summary>An upright rectangle: its place and size.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float MaxX => X + Width;
    public float MaxY => Y + Height;
    public Vector2 Size => new(Width, Height);
    public float Surface => Width * Height;
    public Vector2 Middle => new(X + Width / 2, Y + Height / 2);

    public static Rect Between(Vector2 least, Vector2 most) => new(least.X, least.Y, most.X - least.X, most.Y - least.Y);

    public static Rect Around(Vector2 middle, Vector2 size) => new(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y);

    /// <summary>Larger by so much on all four sides.</summary>
    public Rect GrownBy(float margin) => new(X - margin, Y - margin, Width + 2 * margin, Height + 2 * margin);

    /// <summary>
    /// Strict on both axes, so a shared edge is no touch: 0..2 beside 2..4 gives false.
    /// </summary>
    public bool Touches(Rect other) => X < other.MaxX && other.X < MaxX && Y < other.MaxY && other.Y < MaxY;

    /// <summary>The area that lies in both.</summary>
    public float SharedWith(Rect other) =>
        MathF.Max(MathF.Min(MaxX, other.MaxX) - MathF.Max(X, other.X), 0) * MathF.Max(MathF.Min(MaxY, other.MaxY) - MathF.Max(Y, other.Y), 0);

    /// <summary>The smallest rectangle around both.</summary>
    public Rect With(Rect other)
    {
        // The joined size is measured from this corner: X ranges 0..2 and 5..6 give x 0 and width
        // 6, the gap included.
        float x = MathF.Min(X, other.X), y = MathF.Min(Y, other.Y);
        return new Rect(x, y, MathF.Max(MaxX, other.MaxX) - x, MathF.Max(MaxY, other.MaxY) - y);
    }
}
