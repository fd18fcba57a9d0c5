namespace Brelun.Physics;

/// <summary>Some clouds beside each other in one picture, each of many balls: lit from above, in their own shade below, and thin at the rim.</summary>
internal static class PuffPicture
{
    internal const int k_count = 4;

    private const int k_side = 64, k_balls = 13;

    private const float k_density = 2.2f;

    /// <summary>How clearly a ball stands out of those behind it.</summary>
    private const float k_clearness = 9;

    private static readonly Colour s_shade = Colour.Hex("#A3A6BD"), s_light = Colour.White;

    /// <summary>Towards the light. The picture's rows follow each other upwards.</summary>
    private static readonly Vector3 s_toLight = Vector3.Normalize(new Vector3(-0.45f, 0.8f, 0.4f));

    internal static Texture Make()
    {
        var random = new Random(2);
        byte[] pixels = new byte[k_count * k_side * k_side * 4];
        for (int cloud = 0; cloud < k_count; cloud++)
        {
            Vector4[] balls = [.. Enumerable.Range(0, k_balls).Select(i => FindBall(random, (float)i / k_balls))];
            for (int y = 0; y < k_side; y++)
                for (int x = 0; x < k_side; x++)
                {
                    Colour32 point = ColourAt(new Vector2(x + 0.5f, y + 0.5f) * (2f / k_side) - Vector2.One, balls).ToBytes();
                    int at = ((y * k_count + cloud) * k_side + x) * 4;
                    (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (point.R, point.G, point.B, point.A);
                }
        }
        return new Texture(k_count * k_side, k_side, pixels);
    }

    /// <summary>Places a ball of a cloud: its middle, and its radius, all within the picture. Large ones lie within, small ones around them.</summary>
    private static Vector4 FindBall(Random random, float outside)
    {
        float radius = Scalar.Lerp(0.56f, 0.24f, outside), away = (0.95f - radius) * Scalar.Lerp(0.3f, 1, MathF.Sqrt(outside));
        (float sine, float cosine) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        return new Vector4(sine * away, cosine * away, 0.3f * random.NextSingle(), radius);
    }

    private static Colour ColourAt(Vector2 place, Vector4[] balls)
    {
        (float thickness, float light, float all) = (0, 0, 0);
        foreach (Vector4 ball in balls)
        {
            Vector2 aside = (place - new Vector2(ball.X, ball.Y)) / ball.W;
            float inside = 1 - aside.LengthSquared();
            if (inside <= 0)
                continue;
            var normal = new Vector3(aside, MathF.Sqrt(inside));
            // The nearer to the eye, the more of it is seen.
            float share = inside * MathF.Exp(k_clearness * (ball.Z + ball.W * normal.Z));
            light += share * (0.5f + 0.5f * Vector3.Dot(normal, s_toLight));
            all += share;
            thickness += inside * inside * ball.W;
        }
        Colour lit = Colour.Lerp(s_shade, s_light, Scalar.Ease(Scalar.InverseLerp(0.2f, 0.85f, light / MathF.Max(all, 1e-6f))));
        return lit.WithAlpha(1 - MathF.Exp(-k_density * thickness));
    }
}
