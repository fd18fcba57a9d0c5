namespace Brelun.Sharing;

/// <summary>Who drives on although lines show the wall, and is held, reads why.</summary>
public sealed partial class StageBoundary
{
    /// <summary>Metres from the toy's middle to a wall. Between them nothing changes.</summary>
    private const float k_held = 0.3f, k_farAgain = 1.5f;

    private bool m_isDriverHeld;

    private void TellDriver(SceneObject? driven)
    {
        bool wasHeld = m_isDriverHeld;
        m_isDriverHeld = driven is not null && FindWayToWall(driven.Transform.Position) < (wasHeld ? k_farAgain : k_held);
        if (m_isDriverHeld && !wasHeld)
            FloatingTextManager.Instance.Display("The scene ends here:<br>turn round");
    }

    /// <summary>Metres to the nearest one; less than 0 outside.</summary>
    private float FindWayToWall(Vector3 place)
    {
        Vector3 way = m_currentBoundarySize / 2 - Vector3.Abs(Transform.ToLocalPoint(place));
        return MathF.Min(way.X, way.Z);
    }
}
