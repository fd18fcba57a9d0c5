using Platform.Text;

namespace Brelun.VoxelEditor;

/// <summary>A photo on a piece of a ring, as large as there is room for, and close below it its name.</summary>
/// <param name="Photo">Its middle.</param>
/// <param name="Size">Of the photo.</param>
/// <param name="Name">The middle of all its lines.</param>
internal readonly record struct PhotoWithName(Vector2 Photo, Vector2 Size, Vector2 Name)
{
    private const float k_between = 0.001f, k_smallest = 0.4f, k_smaller = 0.05f;

    /// <summary>Of a name in one line, for two.</summary>
    private const float k_halfName = 0.7f;

    /// <summary>From the middle of the field, and of the name from that of its photo.</summary>
    private const float k_step = 0.0015f;
    private const int k_stepsAside = 6, k_stepsApart = 2;

    /// <summary>What is cut out of a photo leaves its corners free.</summary>
    private static readonly Vector2[] s_rim =
        [new(-0.5f, -0.2f), new(-0.5f, 0.2f), new(0.5f, -0.2f), new(0.5f, 0.2f), new(-0.25f, -0.5f), new(0.25f, -0.5f), new(-0.25f, 0.5f), new(0.25f, 0.5f)];

    private static readonly Vector2[] s_letters = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(-0.5f, 0.5f), new(0.5f, 0.5f), new(0, -0.5f), new(0, 0.5f)];

    /// <summary>The name takes two lines where the photo can be larger then.</summary>
    internal static PhotoWithName Fit(UIButton3DModelArc field, Vector2 middle, Vector2 largest, UIText3D name)
    {
        TextSize line = Measure(0);
        float half = k_halfName * line.Width;
        for (float size = 1; size > k_smallest; size -= k_smaller)
        {
            if (Find(field, middle, size * largest, line) is { } found)
                return Write(0, found);
            if (name.m_text.Contains(' ') && Find(field, middle, size * largest, Measure(half)) is { } above)
                return Write(half, above);
        }
        return Stack(middle, k_smallest * largest, line.Height);

        TextSize Measure(float width) => name.World.Service<TextMeshGenerator>().Measure(name.m_text, name.GetStyle() with { LineWidth = width });

        PhotoWithName Write(float width, PhotoWithName place)
        {
            if (name.m_lineWidth != width)
            {
                name.m_lineWidth = width;
                if (name.GetTextObject() is not null)
                    name.Rebuild();
            }
            return place;
        }
    }

    /// <returns>Where both are nearest to the middle and to each other, or null.</returns>
    private static PhotoWithName? Find(UIButton3DModelArc field, Vector2 middle, Vector2 photo, TextSize name)
    {
        const int apartCounts = 3;
        var letters = new Vector2(name.Width, name.Height);
        PhotoWithName? best = null;
        int least = int.MaxValue;
        for (int y = -k_stepsAside; y <= k_stepsAside; y++)
        {
            for (int x = -k_stepsAside; x <= k_stepsAside; x++)
            {
                PhotoWithName place = Stack(middle + k_step * new Vector2(x, y), photo, name.Height);
                if (Math.Abs(x) + Math.Abs(y) >= least || !Holds(field, place.Photo, photo, s_rim))
                    continue;
                for (int apart = -k_stepsApart; apart <= k_stepsApart; apart++)
                {
                    int far = Math.Abs(x) + Math.Abs(y) + apartCounts * Math.Abs(apart);
                    Vector2 below = place.Name + new Vector2(apart * k_step, 0);
                    if (far < least && Holds(field, below, letters, s_letters))
                        (best, least) = (place with { Name = below }, far);
                }
            }
        }
        return best;
    }

    private static PhotoWithName Stack(Vector2 middle, Vector2 photo, float name)
    {
        float half = (photo.Y + k_between + name) / 2;
        return new PhotoWithName(middle + new Vector2(0, half - photo.Y / 2), photo, middle - new Vector2(0, half - name / 2));
    }

    private static bool Holds(UIButton3DModelArc field, Vector2 middle, Vector2 size, Vector2[] outline)
    {
        foreach (Vector2 point in outline)
            if (!field.Holds(middle + point * size))
                return false;
        return true;
    }
}
