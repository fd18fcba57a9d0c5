namespace Brelun.Physics;

/// <summary>Some round clouds beside each other in one picture: thick in the middle, and lighter where light from above reaches them.</summary>
internal static class PuffPicture
{
    internal const int k_count = 4;

    private const int k_side = 64, k_balls = 9;

    /// <summary>How bright a cloud is below, and how much its light changes with how thick it is above.</summary>
    private const float k_shade = 0.86f, k_light = 0.3f;

    private const float k_density = 0.9f;

    internal static Texture Make()
    {
        var random = new Random(2);
        byte[] pixels = new byte[k_count * k_side * k_side * 4];
        for (int cloud = 0; cloud < k_count; cloud++)
        {
            Vector3[] balls = [.. Enumerable.Range(0, k_balls).Select(_ => FindBall(random))];
            for (int y = 0; y < k_side; y++)
                for (int x = 0; x < k_side; x++)
                {
                    Vector2 place = new Vector2(x + 0.5f, y + 0.5f) * (2f / k_side) - Vector2.One;
                    float thickness = ThicknessAt(place, balls), above = ThicknessAt(place - new Vector2(0, 0.25f), balls);
                    byte light = (byte)(255 * Math.Clamp(0.5f * (1 + k_shade) + k_light * (thickness - above), k_shade, 1));
                    int at = ((y * k_count + cloud) * k_side + x) * 4;
                    (pixels[at], pixels[at + 1], pixels[at + 2]) = (light, light, light);
                    pixels[at + 3] = (byte)(255 * (1 - MathF.Exp(-k_density * thickness)));
                }
        }
        return new Texture(k_count * k_side, k_side, pixels);
    }

    /// <summary>Places a ball of a cloud: its middle, and its radius, all within the picture.</summary>
    private static Vector3 FindBall(Random random)
    {
        float radius = Scalar.Lerp(0.5f, 0.8f, random.NextSingle()), away = (0.97f - radius) * MathF.Sqrt(random.NextSingle());
        (float sine, float cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        return new Vector3(sine * away, cosine * away, radius);
    }

    private static float ThicknessAt(Vector2 place, Vector3[] balls)
    {
        float thickness = 0;
        foreach (Vector3 ball in balls)
        {
            float inside = MathF.Max(1 - Vector2.DistanceSquared(place, new Vector2(ball.X, ball.Y)) / (ball.Z * ball.Z), 0);
            thickness += inside * inside;
        }
        return thickness;
    }
}
