namespace Brelun.Physics;

/// <summary>Draws smoke: soft puffs along its way that swell, part and thin out.</summary>
internal sealed class SmokePuffs
{
    /// <summary>Puffs that are drawn at once; what is older isn't drawn.</summary>
    private const int k_mostPuffs = 240;

    /// <summary>Least way between two puffs, in their size: closer ones are seen as one cloud.</summary>
    private const float k_apart = 0.3f;

    /// <summary>How far a puff strays from the way until it is gone, in its size.</summary>
    private const float k_straying = 0.35f;

    private const float k_opacity = 0.95f, k_fading = 1.3f, k_thickness = 0.3f;

    /// <summary>How much darker the lower ones are, which lie in the shade of the others.</summary>
    private const float k_shade = 0.08f;

    /// <summary>Parts of the way from one point to the next, and by how much larger a gap has to be for a puff there.</summary>
    private static readonly (float Part, float Gap)[] s_between = [(0, 0), (0.5f, 1), (0.25f, 2), (0.75f, 2)];

    /// <summary>Where a puff strays to, and how large it is beside others.</summary>
    private static readonly Vector4[] s_kinds = MakeKinds();

    private static readonly Material s_material = new(Shading.Unlit, Colour.White) { IsTransparent = true, Texture = PuffPicture.Make() };

    private readonly SpriteRenderer m_sprites;
    private readonly Colour m_colour;

    internal SmokePuffs(SceneObject trail, Colour colour)
    {
        m_colour = colour;
        m_sprites = trail.Add<SpriteRenderer>(static looks =>
            (looks.Sprites, looks.Material, looks.CastsShadows, looks.IsBacking) = (new Sprite[k_mostPuffs], s_material, false, true));
    }

    internal void Clear() => m_sprites.Count = 0;

    /// <summary>Adds a part of the way that the smoke takes.</summary>
    /// <param name="number">Of its older end, by which its puffs stay the same.</param>
    /// <param name="age">0 for new smoke to 1 where it is gone.</param>
    /// <param name="strength">What else lets it be seen less, 0 to 1.</param>
    internal void Add(Vector3 from, Vector3 to, int number, float size, float age, float strength)
    {
        float gap = Vector3.Distance(from, to) / (size * k_apart), puffs = 0;
        foreach ((_, float least) in s_between)
            puffs += Share(least);
        // However many lie upon each other, together they are nearly as thick: where it hardly moves, a little thicker.
        float layers = MathF.Pow(MathF.Max(puffs / MathF.Max(gap * k_apart, 0.01f), 1), k_thickness),
            opacity = 1 - MathF.Pow(1 - k_opacity * strength * MathF.Pow(1 - age, k_fading), 1 / layers);
        for (int i = 0; i < s_between.Length; i++)
            if (Share(s_between[i].Gap) is > 0 and float share)
                AddPuff(Vector3.Lerp(from, to, s_between[i].Part), number * s_between.Length + i, size, age, opacity * share);

        float Share(float least) => Scalar.Clamp01(least == 0 ? 1 : 2 * (gap / least - 1));
    }

    private void AddPuff(Vector3 place, int number, float size, float age, float opacity)
    {
        if (m_sprites.Count == k_mostPuffs)
            return;
        Vector4 kind = s_kinds[number % s_kinds.Length];
        size *= kind.W;
        place += new Vector3(kind.X, kind.Y, kind.Z) * (size * k_straying * MathF.Sqrt(age));
        float left = (float)((number + number / s_between.Length) % PuffPicture.k_count) / PuffPicture.k_count;
        Colour colour = (m_colour * (1 + k_shade * (kind.Y - 1))).WithAlpha(opacity);
        m_sprites.Sprites[m_sprites.Count++] = new Sprite(place, size, colour.ToBytes(), left, left + 1f / PuffPicture.k_count);
    }

    private static Vector4[] MakeKinds()
    {
        var random = new Random(5);
        return [.. Enumerable.Range(0, 251).Select(_ => new Vector4(Spread(), Spread(), Spread(), 1 + 0.3f * Spread()))];

        float Spread() => 2 * random.NextSingle() - 1;
    }
}
