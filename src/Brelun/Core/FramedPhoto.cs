namespace Brelun.Core;

/// <summary>A photograph that can be cut closer to the things that it is of.</summary>
/// <param name="Filled">How much of its width and height the things take, around its middle.</param>
public sealed record FramedPhoto(Texture Picture, Vector2 Filled)
{
    public float Aspect => (float)Picture.Width / Picture.Height;

    /// <summary>The smallest part of the photograph that shows all its things in a place of this shape; 1 is as much as the place can show.</summary>
    /// <param name="aspect">Width of the place by its height.</param>
    public float PartFor(float aspect)
    {
        float shape = aspect / Aspect;
        return MathF.Min(1, shape > 1 ? MathF.Max(Filled.X, Filled.Y * shape) : MathF.Max(Filled.Y, Filled.X / shape));
    }
}
