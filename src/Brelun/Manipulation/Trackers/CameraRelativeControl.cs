namespace Brelun.Manipulation;

/// <summary>
/// Turns a stick's position into a direction of the room as the user sees it. While the stick rests in a position, the
/// direction stays, however the user looks around.
/// </summary>
internal sealed class CameraRelativeControl
{
    private const float k_degreesForLockReset = 1;
    private const float k_magnitudeDeltaForLockReset = 0.01f;

    private Vector3 m_lockedInResult = Vector3.UnitZ;
    private Vector3 m_lockedInInput = Vector3.One;

    /// <param name="input">x to the right, y up, z away.</param>
    internal Vector3 MakeCamRelative(Vector3 input, Transform camera)
    {
        if (input.AngleTo(m_lockedInInput) <= k_degreesForLockReset && MathF.Abs(input.Length() - m_lockedInInput.Length()) < k_magnitudeDeltaForLockReset)
            return m_lockedInResult;
        m_lockedInInput = input;
        return m_lockedInResult = GameUtils.MakeCamRelative(input, camera);
    }
}
