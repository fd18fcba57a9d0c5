namespace Brelun.Physics;

/// <summary>The room's one wind. Wings and smoke ask for it.</summary>
public sealed class WindManager : Singleton<WindManager>
{
    private Vector3 m_windVel;

    /// <summary>Metres a second; zero costs nothing.</summary>
    public Vector3 GetWindAt(Vector3 position) => m_windVel;

    /// <param name="velocity">Metres a second.</param>
    /// <param name="noiseScale">Gusts in a metre.</param>
    public void WindReport(Vector3 velocity, float noiseScale, float gustIntensity) => m_windVel = velocity;
}
