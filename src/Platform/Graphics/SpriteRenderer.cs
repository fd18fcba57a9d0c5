namespace Platform.Graphics;

/// <summary>Draws pictures in the world that always face the camera, as puffs of smoke do.</summary>
public sealed class SpriteRenderer : Renderer
{
    /// <summary>How far a square of one metre reaches from its middle, however it is turned.</summary>
    private const float k_halfDiagonal = 0.71f;

    public Sprite[] Sprites { get; set; } = [];

    /// <summary>How many of them count.</summary>
    public int Count { get; set; }

    public override Bounds WorldBounds
    {
        get
        {
            Bounds box = Count > 0 ? new Bounds(Sprites[0].Place, default) : default;
            float largest = 0;
            foreach (ref readonly Sprite sprite in Sprites.AsSpan(0, Count))
                (box, largest) = (box.With(sprite.Place), MathF.Max(largest, sprite.Size));
            return box.Grown(largest * k_halfDiagonal);
        }
    }
}

/// <summary>A square that faces the camera and shows a part of its material's texture.</summary>
/// <param name="Place">Its middle in the world.</param>
/// <param name="Size">Its side, in metres.</param>
/// <param name="Left">Where its part of the texture begins, 0 to 1.</param>
/// <param name="Right">Where its part of the texture ends, 0 to 1.</param>
public readonly record struct Sprite(Vector3 Place, float Size, Colour32 Colour, float Left, float Right);
