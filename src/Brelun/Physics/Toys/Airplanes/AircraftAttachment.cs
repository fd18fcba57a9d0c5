namespace Brelun.Physics;

/// <summary>A part of an airplane.</summary>
public abstract class AircraftAttachment : Component
{
    /// <summary>Whether it follows its input.</summary>
    public bool Controllable { get; set; }

    /// <summary>The airplane that it is part of.</summary>
    protected Aircraft Aircraft { get; private set; } = null!;

    protected override void OnCreated()
    {
        Aircraft = SceneObject.GetAbove<Aircraft>()!;
        Aircraft.RestChanged += rests => IsIdle = rests;
    }
}
