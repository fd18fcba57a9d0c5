namespace Brelun.Xr;

/// <summary>A beam as the eyes see it. It never crosses letters: windows hide it, and beyond them it goes on to its end.</summary>
internal readonly record struct SeenBeam(World World, Vector3 Eye, Vector3 Start, Vector3 End)
{
    private const int k_steps = 16, k_halvings = 7;
    private const int k_windows = 1 << Layers.UI_BACKGROUND;
    private const float k_farthestWindow = 10;

    internal static void Show(LaserLine line, Vector3 start, Vector3 end)
    {
        var beam = new SeenBeam(line.World, GameCamera.main.Transform.Position, start, end);
        int first = beam.MayCrossWindow() ? 0 : k_steps + 1, last = k_steps;
        while (first <= k_steps && !beam.IsHidden(first / (float)k_steps))
            first++;
        if (first > k_steps)
        {
            line.SetPositions(start, end);
            return;
        }
        while (last > first && !beam.IsHidden(last / (float)k_steps))
            last--;
        Vector3 before = beam.FindEdge(Math.Max(first - 1, 0), first);
        if (last == k_steps)
            line.SetPositions(start, before);
        else
            line.SetPositions(start, before, beam.FindEdge(last + 1, last), end);
    }

    /// <summary>The place at a part of the beam, from 0 to 1. Equal steps are short ones near the eyes, where windows are.</summary>
    private Vector3 At(float part)
    {
        float near = part * Vector3.Distance(Eye, Start), far = (1 - part) * Vector3.Distance(Eye, End);
        return near + far > 0 ? Vector3.Lerp(Start, End, near / (near + far)) : Start;
    }

    /// <summary>Whether a window is near the plane in which the eyes see the beam: one question in place of many.</summary>
    private bool MayCrossWindow()
    {
        const float thin = 0.001f, half = k_farthestWindow / 2;
        Vector3 a = (Start - Eye).NormalisedOrZero(), b = (End - Eye).NormalisedOrZero(), ahead = (a + b).NormalisedOrZero(), aside = Vector3.Cross(a, b);
        if (ahead == Vector3.Zero || aside == Vector3.Zero)
            return true;
        float wide = 2 * half * Vector3.Cross(a, ahead).Length() + thin;
        Span<Collider?> first = [null];
        return World.Physics.OverlapBox(Eye + ahead * half, new Vector3(wide, thin, half), Rotation.LookRotation(ahead, aside), first, k_windows) > 0;
    }

    /// <summary>The place where the beam goes behind a window, between two steps.</summary>
    /// <param name="free">A step that is seen, beside one that is not.</param>
    private Vector3 FindEdge(int free, int hidden)
    {
        float seen = free / (float)k_steps, unseen = hidden / (float)k_steps;
        for (int i = 0; i < k_halvings; i++)
        {
            float middle = (seen + unseen) / 2;
            if (IsHidden(middle))
                unseen = middle;
            else
                seen = middle;
        }
        return At(seen);
    }

    private bool IsHidden(float part) => World.Physics.Raycast(new Ray(Eye, (At(part) - Eye).NormalisedOrZero()), k_farthestWindow, out _, k_windows);
}
