namespace Brelun.Physics;

/// <summary>The one wind of the room, which turns and swells with gusts that travel along with it. Wings and smoke ask for it.</summary>
public sealed class WindManager : Singleton<WindManager>
{
    /// <summary>Degrees that gusts turn the wind at most, about either axis.</summary>
    private const float k_gustTurn = 7;

    private readonly float m_gustIntensity = 0.25f;

    /// <summary>World units a second.</summary>
    private Vector3 m_windVel;
    private float m_windMag;
    private float m_noiseScale;

    /// <summary>How far the gusts have travelled.</summary>
    private Vector4 m_currentOffset;

    public Vector3 GetWindAt(Vector3 position)
    {
        if (m_windVel == Vector3.Zero)
            return Vector3.Zero;
        float noise = GetNoise(position, mirror: false);
        Quaternion turn = Rotation.AngleAxis(-k_gustTurn * noise, Transform.Up)
            * Rotation.AngleAxis(k_gustTurn * GetNoise(position, mirror: true), Transform.Right);
        return turn.Rotate(m_windVel) * GustOf(noise);
    }

    /// <summary>How much stronger than its mean the wind blows there; 0 when there is none.</summary>
    public float GetWindGustMultAt(Vector3 position) => m_windVel == Vector3.Zero ? 0 : GustOf(GetNoise(position, mirror: false));

    /// <summary>Noise at a place, about -1 to 1.</summary>
    /// <param name="mirror">For a second value that has nothing to do with the first.</param>
    public float GetNoise(Vector3 position, bool mirror)
    {
        Vector4 offset = mirror ? -m_currentOffset : m_currentOffset;
        return Noise.Octaves(new Vector4(position + offset.AsVector3(), m_currentOffset.Z) * m_noiseScale);
    }

    /// <param name="gustIntensity">Gusts are the same in every wind.</param>
    public void WindReport(Vector3 velocity, float noiseScale, float gustIntensity)
    {
        bool rises = m_windVel == Vector3.Zero && velocity != Vector3.Zero;
        (m_windVel, m_windMag, m_noiseScale) = (velocity, velocity.Length(), noiseScale);
        if (!rises)
            return;
        foreach (Aircraft airplane in World.FindAll<Aircraft>())
            airplane.WakeParts();
    }

    [Agreed]
    public float DebugGetNoise() => m_noiseScale;
    public float DebugGetWind() => m_windMag;

    protected override void OnPhysicsStep() => m_currentOffset -= new Vector4(m_windVel, m_windMag) * World.Clock.Delta;

    private float GustOf(float noise) => noise * m_gustIntensity + 1;
}
