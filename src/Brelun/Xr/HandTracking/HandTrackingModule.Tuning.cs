using Brelun.Physics;

namespace Brelun.Xr;

public partial class HandTrackingModule
{
    private const int k_mostIterations = 200;

    internal float HandOffset => m_handRigRight.m_proxyHand.m_input.Lead;

    /// <summary>Moves both hands so many metres ahead of the real ones.</summary>
    public void SetHandOffset(float distance)
    {
        m_handRigLeft.m_proxyHand.m_input.Lead = m_handRigRight.m_proxyHand.m_input.Lead = distance;
        // Who points with the mouse allows for it.
        World.Xr.Rig.Left.Lead = World.Xr.Rig.Right.Lead = distance;
    }

    /// <summary>
    /// Sets how many rounds the solver makes for the hands at a physics step of so many seconds; at other steps it
    /// makes as many in a second.
    /// </summary>
    public void SetHandPhysicsQuality(int solverIterations, int velocityIterations, float referencePhysicsTimeStep)
    {
        if (solverIterations <= 0 || velocityIterations <= 0 || !(referencePhysicsTimeStep > 0))
        {
            Log.Error("invalid hand quality parameters!");
            return;
        }
        (m_handSolverIterations, m_handSolverVelocityIterations, m_iterationsReferenceTimestep) = (solverIterations, velocityIterations, referencePhysicsTimeStep);
        float ratio = PhysicsManager.Instance.GetTimestep() / referencePhysicsTimeStep;
        // The bodies sleep most of the time.
        foreach (RigidBody body in SceneObject.GetAllBelow<RigidBody>(inactiveToo: true))
        {
            body.SolverIterations = Scaled(solverIterations);
            body.VelocityIterations = Scaled(velocityIterations);
        }

        int Scaled(int iterations) => Math.Clamp((int)MathF.Round(ratio * iterations), 1, k_mostIterations);
    }

    [Agreed]
    public void GetHandPhysicsQuality(out int solverIterations, out int velocityIterations, out float referencePhysicsTimeStep) =>
        (solverIterations, velocityIterations, referencePhysicsTimeStep) = (m_handSolverIterations, m_handSolverVelocityIterations, m_iterationsReferenceTimestep);

    [Agreed]
    public float GetStabilizerPositionValue() => m_stabilizerPositionValue;

    [Agreed]
    public float GetStabilizerRotationValue() => m_stabilizerRotationValue;

    private void OnGamePhysicsQualityChanged() =>
        SetHandPhysicsQuality(m_handSolverIterations, m_handSolverVelocityIterations, m_iterationsReferenceTimestep);

    /// <summary>Begins the palm pointers anew with these half-lives.</summary>
    public void UpdateStabilizerValues_Internal(float positionValue, float rotationValue)
    {
        (m_stabilizerPositionValue, m_stabilizerRotationValue) = (positionValue, rotationValue);
        m_leftHandInternals.ResetStabilizer();
        m_rightHandInternals.ResetStabilizer();
    }
}
