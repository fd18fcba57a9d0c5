namespace Brelun.Xr;

/// <summary>The beam never crosses letters: it ends where, as the eyes see it, the first window begins.</summary>
public sealed partial class BodyPartCursor
{
    private const int k_beamSteps = 16, k_beamHalvings = 7;
    private const int k_windows = 1 << Layers.UI_BACKGROUND;

    private Vector3 FindBeamEnd(Vector3 start, Vector3 end)
    {
        Vector3 eye = GameCamera.main.Transform.Position;
        if (!MayCrossWindow(eye, start, end))
            return end;
        for (int i = 0; i <= k_beamSteps; i++)
            if (IsOverWindow(eye, FindSeen(eye, start, end, (float)i / k_beamSteps)))
                return FindSeen(eye, start, end, FindEdge(eye, start, end, i));
        return end;
    }

    /// <summary>A part of the way as the eyes see it: equal steps there are short ones near them, where windows are.</summary>
    private static Vector3 FindSeen(Vector3 eye, Vector3 start, Vector3 end, float part)
    {
        float near = part * Vector3.Distance(eye, start), far = (1 - part) * Vector3.Distance(eye, end);
        return near + far > 0 ? Vector3.Lerp(start, end, near / (near + far)) : start;
    }

    /// <summary>One question in place of many, as long as no window is near the plane in which the eyes see the beam.</summary>
    private bool MayCrossWindow(Vector3 eye, Vector3 start, Vector3 end)
    {
        const float thin = 0.001f;
        Vector3 a = (start - eye).NormalisedOrZero(), b = (end - eye).NormalisedOrZero(), ahead = (a + b).NormalisedOrZero(), aside = Vector3.Cross(a, b);
        if (ahead == Vector3.Zero || aside == Vector3.Zero)
            return true;
        float half = m_defaultMaxGazeDistance / 2, wide = 2 * half * Vector3.Cross(a, ahead).Length() + thin;
        Span<Collider?> first = [null];
        return World.Physics.OverlapBox(eye + ahead * half, new Vector3(wide, thin, half), Rotation.LookRotation(ahead, aside), first, k_windows) > 0;
    }

    private float FindEdge(Vector3 eye, Vector3 start, Vector3 end, int firstCovered)
    {
        float free = MathF.Max(firstCovered - 1, 0) / (float)k_beamSteps, covered = firstCovered / (float)k_beamSteps;
        for (int i = 0; i < k_beamHalvings; i++)
        {
            float middle = (free + covered) / 2;
            if (IsOverWindow(eye, FindSeen(eye, start, end, middle)))
                covered = middle;
            else
                free = middle;
        }
        return free;
    }

    private bool IsOverWindow(Vector3 eye, Vector3 point) =>
        World.Physics.Raycast(new Ray(eye, (point - eye).NormalisedOrZero()), m_defaultMaxGazeDistance, out _, k_windows);
}
