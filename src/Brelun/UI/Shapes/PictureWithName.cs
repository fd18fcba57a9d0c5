using Platform.Text;

namespace Brelun.UI;

/// <summary>A picture on a piece of a ring and below it its name, both as far from its edges as there is room for.</summary>
/// <param name="Picture">Its middle.</param>
/// <param name="Size">Of the picture.</param>
/// <param name="Name">The middle of all its lines.</param>
internal readonly record struct PictureWithName(Vector2 Picture, Vector2 Size, Vector2 Name)
{
    private const float k_smaller = 0.05f;

    /// <summary>Free room around letters, and around pictures, which may come nearer to an edge: they hardly fill their frame.</summary>
    private const float k_free = 0.0025f, k_inFrame = 0.0025f;

    /// <summary>Width of a name in two lines, as a part of its width in one.</summary>
    private const float k_halfName = 0.7f;

    /// <summary>Distance over which the push of an edge falls to about a third.</summary>
    private const float k_reach = 0.002f;

    /// <summary>About how far aside the name's middle may lie from that of the picture.</summary>
    private const float k_aside = 0.005f;

    /// <summary>About how far both may lie from the middle of the piece: in a wide one narrow pictures would move to its ends.</summary>
    private const float k_fromMiddle = 0.03f;

    private const float k_firstStep = 0.004f, k_lastStep = 0.0005f;

    /// <summary>The ways that are tried: picture and name together in all directions, and the name alone to the sides.</summary>
    private static readonly (Vector2 Picture, Vector2 Name)[] s_steps =
    [
        .. Enumerable.Range(0, 8).Select(static i => MathF.SinCos(i * MathF.PI / 4)).Select(static way => (new Vector2(way.Cos, way.Sin), new Vector2(way.Cos, way.Sin))),
        (default, Vector2.UnitX), (default, -Vector2.UnitX),
    ];

    /// <summary>Points of a picture's rim that keep away from edges: icons and what is cut out of a photo leave the corners free.</summary>
    private static readonly Vector2[] s_rim =
        [new(-0.5f, -0.1f), new(-0.5f, 0.1f), new(0.5f, -0.1f), new(0.5f, 0.1f), new(-0.15f, -0.5f), new(0.15f, -0.5f), new(-0.15f, 0.5f), new(0.15f, 0.5f)];

    private static readonly Vector2[] s_letters = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(-0.5f, 0.5f), new(0.5f, 0.5f), new(0, -0.5f), new(0, 0.5f)];

    /// <summary>
    /// Fits a picture and its name into a piece of a ring. The name takes two lines where one would be too near to an
    /// edge; where both are, the picture is smaller than the largest.
    /// </summary>
    /// <param name="between">The picture and the name.</param>
    internal static PictureWithName Fit(UIButton3DModelArc field, Vector2 largest, float smallest, float between, UIText3D name)
    {
        TextSize line = Measure(name.m_text, 0);
        string[] words = name.m_text.Split(' ');
        float half = words.Length > 1 ? MathF.Max(k_halfName * line.Width, words.Max(word => Measure(word, 0).Width) + UiStyle.k_hair) : 0;
        TextSize lines = Measure(name.m_text, half);
        for (float size = 1; ; size -= k_smaller)
        {
            bool isLast = size - k_smaller < smallest;
            PictureWithName place = Settle(field, size * largest, between, line, out float free);
            if (free < k_free && half > 0 && Settle(field, size * largest, between, lines, out float freeOfTwo) is var higher && freeOfTwo > free)
            {
                if (freeOfTwo >= k_free || isLast)
                    return Write(half, higher);
            }
            else if (free >= k_free || isLast)
                return Write(0, place);
        }

        TextSize Measure(string text, float width) => name.World.Service<TextMeshGenerator>().Measure(text, name.GetStyle() with { LineWidth = width });

        PictureWithName Write(float width, PictureWithName place)
        {
            if (name.m_lineWidth == width)
                return place;
            name.m_lineWidth = width;
            if (name.GetTextObject() is not null)
                name.Rebuild();
            return place;
        }
    }

    /// <summary>Moves picture and name to where the edges around push them least.</summary>
    private static PictureWithName Settle(UIButton3DModelArc field, Vector2 picture, float between, TextSize name, out float free)
    {
        float half = (picture.Y + (name.Width > 0 ? between : 0) + name.Height) / 2;
        var best = new PictureWithName(field.Middle + new Vector2(0, half - picture.Y / 2), picture, field.Middle - new Vector2(0, half - name.Height / 2));
        (float least, free) = best.FindPush(field, name);
        for (float step = k_firstStep; step >= k_lastStep; step /= 2)
            for (int i = 0; i < s_steps.Length; i++)
            {
                PictureWithName next = best with { Picture = best.Picture + step * s_steps[i].Picture, Name = best.Name + step * s_steps[i].Name };
                (float push, float room) = next.FindPush(field, name);
                if (push >= least)
                    continue;
                (best, least, free) = (next, push, room);
                i = -1;
            }
        return best;
    }

    /// <returns>Also how far it is from the nearest edge.</returns>
    private (float Push, float Free) FindPush(UIButton3DModelArc field, TextSize name)
    {
        float aside = (Picture.X - Name.X) / k_aside, push = aside * aside + (((Picture + Name) / 2 - field.Middle) / k_fromMiddle).LengthSquared();
        float free = float.MaxValue;
        foreach (Vector2 point in s_rim)
            Add(Picture + point * Size, k_inFrame);
        foreach (Vector2 point in s_letters)
            Add(Name + point * new Vector2(name.Width, name.Height), 0);
        return (push, free);

        void Add(Vector2 point, float more)
        {
            (float inner, float outer, float left, float right) = field.FindRoomAround(point);
            push += MathF.Exp(-inner / k_reach) + MathF.Exp(-outer / k_reach) + MathF.Exp(-left / k_reach) + MathF.Exp(-right / k_reach);
            free = MathF.Min(free, MathF.Min(MathF.Min(inner, outer), MathF.Min(left, right)) + more);
        }
    }
}
