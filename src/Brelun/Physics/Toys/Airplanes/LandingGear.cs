namespace Brelun.Physics;

/// <summary>Wheels that carry only while they are out. Legs and doors are surfaces on the gear's channel.</summary>
public sealed class LandingGear : Component
{
    /// <summary>All that touches the ground.</summary>
    [Authored] public SceneObject m_wheels = null!;

    /// <param name="isUp">They are in.</param>
    public void IsDown(bool isUp) => m_wheels.SetActive(!isUp);
}
