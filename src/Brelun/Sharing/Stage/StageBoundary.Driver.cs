namespace Brelun.Sharing;

/// <summary>Who drives on although flags show the wall, and is held, reads why. Airplanes turn by themselves.</summary>
public sealed partial class StageBoundary
{
    /// <summary>Metres from the toy's middle to a wall at which the toy is held, and at which it is free again. Between them nothing changes.</summary>
    private const float k_held = 0.3f, k_farAgain = 1.5f;

    /// <summary>Seconds that a toy is held before its driver reads why.</summary>
    private const float k_patience = 1.5f;

    private float m_driverHeld;

    private void TellDriver(SceneObject? driven)
    {
        float way = driven is null ? k_farAgain : FindWayToWall(driven.Transform.Position), before = m_driverHeld;
        if (way < k_held)
            m_driverHeld += World.Clock.FrameDelta;
        else if (way >= k_farAgain)
            m_driverHeld = 0;
        if (before < k_patience && m_driverHeld >= k_patience)
            FloatingTextManager.Instance.Display("The scene ends here:<br>turn round");
    }

    /// <summary>Metres from a place to the nearest wall; less than 0 outside.</summary>
    private float FindWayToWall(Vector3 place)
    {
        Vector3 way = m_currentBoundarySize / 2 - Vector3.Abs(Transform.ToLocalPoint(place));
        return MathF.Min(way.X, way.Z);
    }
}
