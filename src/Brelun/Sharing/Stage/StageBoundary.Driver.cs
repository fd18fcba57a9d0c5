namespace Brelun.Sharing;

/// <summary>Who drives or flies sees the toy, not the walls: words come before them.</summary>
public sealed partial class StageBoundary
{
    /// <summary>Parts of the way from the middle to a wall. Between them nothing changes.</summary>
    private const float k_near = 0.7f, k_farAgain = 0.6f;

    private bool m_isDriverNear;

    private void WarnDriver()
    {
        bool wasNear = m_isDriverNear;
        m_isDriverNear = GameManager.Instance.m_localConnectedToy.OrNull() is { } toy
            && PartOfWayToWall(toy.Transform.Position) > (wasNear ? k_farAgain : k_near);
        if (m_isDriverNear && !wasNear)
            FloatingTextManager.Instance.Display("The scene ends here:<br>turn round");
    }

    private float PartOfWayToWall(Vector3 place)
    {
        Vector3 part = Vector3.Abs(Transform.ToLocalPoint(place)) / m_currentBoundarySize;
        return MathF.Max(part.Y, 2 * MathF.Max(part.X, part.Z));
    }
}
