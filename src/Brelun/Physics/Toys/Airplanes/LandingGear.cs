namespace Brelun.Physics;

/// <summary>Wheels that carry only while they are out. Legs and doors are surfaces on the gear's channel.</summary>
public sealed class LandingGear : Component
{
    /// <summary>The wheels with all else that touches the ground.</summary>
    [Authored] public SceneObject m_wheels = null!;

    /// <summary>Lets the wheels carry, or not.</summary>
    /// <param name="isUp">They are in.</param>
    public void IsDown(bool isUp) => m_wheels.SetActive(!isUp);
}
