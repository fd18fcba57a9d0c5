namespace Brelun.Physics;

/// <summary>What a channel turns: a flap, a brake, a leg of the gear.</summary>
public class AircraftControlSurface : AircraftAttachment
{
    [Authored(optional: true)] public Aircraft.AircraftChannel m_channel;

    [Authored(optional: true)] public float MaxDeflectionDegrees = 30;

    /// <summary>Degrees that are taken from each deflection, or added where the channel is inverted.</summary>
    [Authored(optional: true)] public float MinDeflectionDegrees;

    /// <summary>Makes the size of the deflection from that of the input.</summary>
    [Authored(optional: true)] public Curve InputCurve = Curve.Linear;

    /// <summary>The surface is fully deflected at no input.</summary>
    [Authored(optional: true)] public bool m_startsAtMaxDeflection;

    /// <summary>The object that is seen to turn.</summary>
    [Authored(optional: true)] public SceneObject? Model;

    [Authored(optional: true)] public Vector3 ModelRotationAxis = -Vector3.UnitX;

    [Authored(optional: true)] public InputController Controller = new();

    private Quaternion m_initialModelRotation;

    /// <summary>Degrees; trailing edges go down.</summary>
    public float CurrentDeflection { get; private set; }

    protected override void OnStart() => m_initialModelRotation = Model.OrNull()?.Transform.LocalRotation ?? Quaternion.Identity;

    /// <summary>Takes the surface's input. Told in each physics step, before the air acts.</summary>
    internal void Deflect()
    {
        if (!Controllable)
            return;
        float input = Controller.GetAxisInput(), most = Controller.Invert ? -MaxDeflectionDegrees : MaxDeflectionDegrees;
        float deflection = InputCurve.At(MathF.Min(MathF.Abs(input), 1)) * (input < 0 ? -1 : 1) * MaxDeflectionDegrees;
        deflection += Controller.Invert ? MinDeflectionDegrees : -MinDeflectionDegrees;
        CurrentDeflection = m_startsAtMaxDeflection ? most - deflection : deflection;
    }

    protected override void OnFrame()
    {
        if (Model.IsAlive())
            Model.Transform.LocalRotation = m_initialModelRotation * Rotation.AngleAxis(CurrentDeflection, ModelRotationAxis);
    }
}
