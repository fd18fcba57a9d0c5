namespace Brelun.Xr;

/// <summary>The beam never crosses letters: it ends where, as the eyes see it, the first window begins.</summary>
public sealed partial class BodyPartCursor
{
    private const int k_beamSteps = 16, k_beamHalvings = 7;

    private Vector3 FindBeamEnd(Vector3 start, Vector3 end)
    {
        Vector3 eye = GameCamera.main.Transform.Position;
        for (int i = 0; i <= k_beamSteps; i++)
            if (IsOverWindow(eye, Vector3.Lerp(start, end, (float)i / k_beamSteps)))
                return Vector3.Lerp(start, end, FindEdge(eye, start, end, i));
        return end;
    }

    private float FindEdge(Vector3 eye, Vector3 start, Vector3 end, int firstCovered)
    {
        float free = MathF.Max(firstCovered - 1, 0) / (float)k_beamSteps, covered = firstCovered / (float)k_beamSteps;
        for (int i = 0; i < k_beamHalvings; i++)
        {
            float middle = (free + covered) / 2;
            if (IsOverWindow(eye, Vector3.Lerp(start, end, middle)))
                covered = middle;
            else
                free = middle;
        }
        return free;
    }

    private bool IsOverWindow(Vector3 eye, Vector3 point) =>
        World.Physics.Raycast(new Ray(eye, (point - eye).NormalisedOrZero()), m_defaultMaxGazeDistance, out _, 1 << Layers.UI_BACKGROUND);
}
