using System.Globalization;
using static Brelun.Physics.Aircraft;

namespace Brelun.Physics;

/// <summary>
/// Puts an airplane toy together. Places are those of its model in Toys.shapes; flaps, which move, are added to it. Air
/// carries toys better than it does real airplanes, and by as much as this one needs to fly at its speed.
/// </summary>
internal sealed class AirplaneBuilder
{
    /// <summary>Lift coefficient with which the wings carry the airplane at cruise.</summary>
    private const float k_cruiseLift = 0.35f;

    /// <summary>Speed at which the wind is loudest, in cruising speeds.</summary>
    private const float k_loudestWind = 2.5f;

    private const float k_density = 1.05f, k_gravity = 9.8f;

    private static readonly Material s_specks = new(Shading.Unlit, new Colour(0.6f, 0.86f, 1));
    private static readonly Material s_flame = FlameCone.MakeMaterial("#BFE6FF");

    private static readonly Template s_exhaust = new("Exhaust", scope =>
    {
        scope.Add<ParticleSystem>(flame =>
        {
            (flame.Rate, flame.Lifetime, flame.StartSpeed) = (90, 0.13f, 0.45f);
            (flame.StartSize, flame.Spread) = (0.003f, 8);
            flame.Material = s_specks;
        });
        scope.Add<ParticleThrustJetController>();
    });

    private readonly BuildScope m_scope;
    private readonly float m_mass;
    private readonly float m_cruise;
    private readonly List<Wing> m_wings = [];
    private readonly AirplaneController m_controller;
    private SceneObject? m_wheels;
    private float m_carryingArea;

    /// <param name="cruise">Metres a second.</param>
    internal AirplaneBuilder(BuildScope scope, string look, float mass, float cruise, Vector3 centerOfMass, Action<Balance>? configure = null)
    {
        (m_scope, m_mass, m_cruise) = (scope, mass, cruise);
        Model = ToyTemplates.Toy<AirplaneController>(scope, look, mass);
        m_controller = scope.Root.Get<AirplaneController>()!;
        scope.Add<Aircraft>();
        scope.Add<WindAudio>(wind => wind.VelocityForMaxVolume = k_loudestWind * cruise);
        scope.Add<Balance>(balance =>
        {
            balance.m_cruise = cruise;
            configure?.Invoke(balance);
        });
        scope.Root.Get<PhysicsComponent>()!.m_unscaledCenterOfMass.Set(centerOfMass);
        AddCameras();
    }

    internal SceneObject Model { get; }

    internal void AddBox(Vector3 size, Vector3 center) => ToyTemplates.AddBox(Model, size, center);

    /// <summary>Adds a left and a right wing, with ailerons on their outer halves.</summary>
    /// <param name="root">Of the right one.</param>
    /// <param name="rise">Of the tips, in degrees.</param>
    /// <param name="sweep">How far behind the root the tip is.</param>
    /// <param name="flaps">The colour of the ailerons.</param>
    internal void AddWings(Vector3 root, float reach, float chord, string flaps, float rise = 3, float tips = 1, float sweep = 0,
        float thickness = 0.005f, Aerofoil? shape = null)
    {
        for (int side = -1; side <= 1; side += 2)
        {
            Wing wing = AddWing(root with { X = root.X * side }, new Vector3(0, 0, side * rise), side * reach, chord, shape ?? Aerofoil.s_cambered, tips, -sweep, 4);
            AddFlap(wing, side > 0 ? AircraftChannel.AILERON_R : AircraftChannel.AILERON_L, 22, isInverted: side > 0, 0.45f, 0.94f, 0.3f, thickness, flaps);
            m_carryingArea += wing.WingArea;
        }
    }

    /// <param name="place">Its middle.</param>
    internal void AddElevator(Vector3 place, float span, float chord, string flaps, float thickness = 0.004f) =>
        AddFlap(AddWing(place - new Vector3(span / 2, 0, 0), default, span, chord, Aerofoil.s_straight, 1, 0, 2), AircraftChannel.ELEVATOR, 20,
            isInverted: true, 0.06f, 0.94f, 0.4f, thickness, flaps);

    /// <summary>Adds a tail that turns as a whole.</summary>
    internal void AddMovingTail(Vector3 root, float reach, float chord, string colour, float sweep)
    {
        for (int side = -1; side <= 1; side += 2)
        {
            Wing wing = AddWing(root with { X = root.X * side }, default, side * reach, chord, Aerofoil.s_straight, 0.6f, -sweep, 2);
            float tip = side * reach;
            SceneObject plate = MakePart(wing.SceneObject, default,
                Text($"plate {colour} .0045 0 0 0 0, 0 {chord / 2}, {tip} {chord * 0.1f - sweep}, {tip} {-chord * 0.5f - sweep}, 0 {-chord / 2}"));
            wing.SceneObject.Add<ControlSurfaceAllMoving>(tail =>
                (tail.m_channel, tail.MaxDeflectionDegrees, tail.Controller, tail.Model) = (AircraftChannel.ELEVATOR, 12, new InputController { Invert = true }, plate));
        }
    }

    /// <param name="root">Where it stands.</param>
    /// <param name="lean">Outwards, in degrees; two of them then.</param>
    internal void AddFin(Vector3 root, float height, float chord, string flap, float lean = 0, float thickness = 0.004f)
    {
        for (int side = root.X == 0 ? 1 : -1; side <= 1; side += 2)
            AddFlap(AddWing(root with { X = root.X * side }, new Vector3(0, 0, 90 - side * lean), height, chord, Aerofoil.s_straight, 0.62f, 0, 2),
                AircraftChannel.RUDDER, 20, isInverted: false, 0.08f, 0.8f, 0.4f, thickness, flap);
    }

    /// <summary>Adds two main wheels and a third one, at the nose or the tail.</summary>
    /// <param name="look">Of the third one, where it isn't a fixed part of the airplane's or of a leg's.</param>
    internal void AddWheels(Vector3 main, float radius, Vector3 third, float thirdRadius, string? look = null)
    {
        m_wheels = m_scope.Child("Wheels", parent: Model);
        m_wheels.Layer = Layers.DynamicObj;
        AddWheel(main, radius);
        AddWheel(main with { X = -main.X }, radius);
        SceneObject steered = AddWheel(third, thirdRadius);
        steered.Add<SteerableNosewheel>(wheel =>
        {
            wheel.m_model = look is null ? null : ToyTemplates.AddLimb(Model, look, third);
            wheel.MaxDeflectionDegrees = third.Z > main.Z ? 25 : -25;
            wheel.Controller = new InputController
            {
                Source = InputController.InputSource.Reflected,
                ReflectedComponent = m_controller,
                ReflectedFieldName = nameof(AirplaneController.m_yawInput),
            };
        });
    }

    /// <summary>Adds legs that go in: each about its upper end.</summary>
    internal void AddLegs(params (string Look, Vector3 Joint, Vector3 Axis, float Turn)[] legs)
    {
        m_controller.m_hasGear = true;
        m_scope.Add<LandingGear>(gear => gear.m_wheels = m_wheels!);
        foreach ((string look, Vector3 joint, Vector3 axis, float turn) in legs)
        {
            SceneObject leg = ToyTemplates.AddLimb(Model, look, joint);
            leg.Add<AircraftControlSurface>(surface =>
                (surface.m_channel, surface.Model, surface.ModelRotationAxis, surface.MaxDeflectionDegrees) = (AircraftChannel.GEAR, leg, axis, turn));
        }
    }

    /// <param name="power">Its part of what the airplane weighs, at full power and cruise.</param>
    /// <param name="pull">Standing, in percent of that.</param>
    internal Engine AddPropeller(Vector3 hub, float length, float power, AudioClip sound, string colour = "wood", int blades = 2,
        string hubColour = "gold", float pull = 150)
    {
        Vector3 nose = new Vector3(0.14f, 0.14f, 0.2f) * length;
        // Its blades would else stick through a picture that stands before it. As high as they are it would touch the ground.
        AddBox(2 * nose with { X = length }, hub);
        SceneObject pivot = m_scope.Child("Propeller", hub, parent: Model);
        SceneObject slow = MakePart(pivot, default, Text($"blades {colour} {blades} {length} {length * 0.19f} 0 0 0"));
        SceneObject fast = PropellerDisc.AddTo(m_scope, pivot, length, PropellerDisc.s_pale);
        MakePart(pivot, default, Text($"ball {hubColour} {nose.X} {nose.Y} {nose.Z} 0 0 0"));
        return AddEngine(hub, power, sound, engine => (engine.AnimatedPropellerPivot, engine.SlowPropeller, engine.FastPropeller) = (pivot, slow, fast), pull);
    }

    /// <param name="nozzle">Where its flame begins.</param>
    internal Engine AddJet(Vector3 nozzle, float power, float afterburner = 0, float size = 1, float pull = 150) => AddEngine(nozzle, power, ToySounds.Jet, engine =>
    {
        (engine.IdleRPM, engine.MaxRPM, engine.m_afterburner) = (1000, 9000, afterburner);
        (engine.PitchAtIdleRPM, engine.PitchAtMaxRPM, engine.RPMToAddPerKTOfSpeed) = (0.55f, 1.25f, 60);
        engine.m_jetParticles = AddExhaust(engine.SceneObject, default, new Vector3(0, 180, 0), size);
    }, pull);

    /// <summary>Adds a jet that points down with the wheels out and back with the wheels in. Where it sits it also shows.</summary>
    internal void AddLiftJet(Vector3 place)
    {
        Engine jet = AddEngine(place, 0, ToySounds.Jet, engine =>
        {
            (engine.IdleRPM, engine.MaxRPM, engine.EngineRunVolume, engine.m_setForceForHovering) = (1000, 9000, 0.2f, true);
            (engine.PitchAtIdleRPM, engine.PitchAtMaxRPM, engine.RPMToAddPerKTOfSpeed) = (0.55f, 1.25f, 60);
            // In the air there is less to carry.
            engine.PercentageForceAppliedVSAirspeedKTS = new Curve((0, 300), (m_cruise * 0.97f, 200),
                (m_cruise * Conversions.MetersPerSecondToKnots, 40), (m_cruise * 4, 10));
            (engine.m_verticalVectoring, engine.m_thrustVectoringExpo) = (new Engine.ThrustVector(AircraftChannel.GEAR, 90), 0);
            engine.m_jetParticles = AddExhaust(engine.SceneObject, new Vector3(0, 0, -0.016f), new Vector3(0, 180, 0), 0.9f);
        });
        // Its thrust points up at first.
        jet.Transform.LocalRotation = Rotation.FromEuler(-90, 0, 0);
        MakePart(jet.SceneObject, default, "drum night .0085 .018 z 0 0 -.005\ndrum gold .0092 .004 z 0 0 -.0125");
    }

    /// <summary>Adds a little jet that turns the airplane while it hovers.</summary>
    internal void AddPuffer(Vector3 place, AircraftChannel channel, bool isInverted) =>
        m_scope.Child("Puffer", place, Rotation.FromEuler(-90, 0, 0), Model)
            .Add<ThrustNozzle>(nozzle => (nozzle.m_channel, nozzle.m_invertInput) = (channel, isInverted));

    internal ParticleThrustJetController AddExhaust(SceneObject parent, Vector3 place, Vector3 turn, float size)
    {
        SceneObject exhaust = m_scope.Child(s_exhaust, place, Rotation.FromEuler(turn), parent);
        exhaust.Transform.LocalScale = new Vector3(size);
        FlameCone.AddTo(exhaust.Get<ParticleSystem>()!, default, s_flame);
        return exhaust.Get<ParticleThrustJetController>()!;
    }

    internal Engine AddEngine(Vector3 place, float power, AudioClip sound, Action<Engine> configure, float pull = 150) =>
        m_scope.Child("Engine", place, parent: Model).Add<Engine>(engine =>
    {
        float knots = m_cruise * Conversions.MetersPerSecondToKnots;
        engine.PercentageForceAppliedVSAirspeedKTS = new Curve((0, pull), (knots, 100), (knots * 2, 35));
        engine.ForceAtMaxRPM = power * m_mass * k_gravity;
        (engine.EngineStartClip, engine.EngineRunClip) = (ToySounds.EngineStart, sound);
        configure(engine);
    });

    internal void AddSmoke(Vector3 place, string colour) =>
        m_scope.Child("Smoke", place, parent: Model).Add<SmokeEmitter>(smoke => smoke.m_smokeColor = ShapePalette.Colours[colour].Colour);

    /// <summary>Adds the lines that the tips of the wings draw in tight turns.</summary>
    internal void AddContrails(Vector3 tip)
    {
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            m_scope.Child("Contrail", tip with { X = side * tip.X }, parent: Model).Add<ContrailEmitter>(trail =>
                (trail.m_emitGforce, trail.m_timeToLive, trail.m_width, trail.m_startSpeedFromRigidBodyMult) = (0.13f, 0.5f, new Vector2(0.0008f, 0.003f), 0));
    }

    /// <summary>Adds dials, stick and what else moves before the pilot, whose eyes are there.</summary>
    internal void AddCockpit(Vector3 eyes)
    {
        SceneObject cockpit = m_scope.Child("Cockpit", eyes, parent: Model), inside = m_scope.Child("Inside", parent: cockpit);
        cockpit.Add<CockpitCam>(camera => camera.m_inside = inside);
        Cockpit.AddTo(this, inside, m_controller);
        inside.SetActive(false);
    }

    /// <summary>Lets the wings carry just this airplane. To be called once all of them are there.</summary>
    internal void Finish()
    {
        float lift = m_mass * k_gravity * (1 - Balance.k_carried) / (0.5f * k_density * m_cruise * m_cruise * m_carryingArea * k_cruiseLift);
        foreach (Wing wing in m_wings)
            wing.liftMult = wing.dragMult = lift;
        m_wings[0].SceneObject.Add<StallWarner>();
    }

    internal SceneObject MakePart(SceneObject parent, Vector3 place, string lines)
    {
        SceneObject part = m_scope.Child("Part", place, parent: parent);
        (Mesh mesh, Material[] materials) = part.World.Service<ToyModels>().Make(lines);
        part.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Materials) = (mesh, materials));
        return part;
    }

    internal static string Text(FormattableString lines) => lines.ToString(CultureInfo.InvariantCulture);

    private void AddCameras()
    {
        m_scope.Child("Behind", parent: Model).Add<OrbitCam>();
        m_scope.Child("Alongside", parent: Model).Add<VelocityCam>();
        m_scope.Child("From the ground", parent: Model).Add<TowerCam>();
    }

    private Wing AddWing(Vector3 root, Vector3 turn, float span, float chord, Aerofoil shape, float tips, float sweep, int sections)
    {
        SceneObject sceneObject = m_scope.Child("Wing", root, Rotation.FromEuler(turn), Model);
        Wing wing = sceneObject.Add<Wing>(wing =>
        {
            (wing.m_span, wing.m_chord, wing.Aerofoil, wing.SectionCount) = (span, chord, shape, sections);
            (wing.WingTipWidthZeroToOne, wing.WingTipSweep) = (tips, sweep);
        });
        m_wings.Add(wing);
        return wing;
    }

    /// <summary>Adds a flap behind a wing, whose trailing edge it takes up.</summary>
    private void AddFlap(Wing wing, AircraftChannel channel, float most, bool isInverted, float from, float to, float depth, float thickness, string colour)
    {
        float ChordAt(float share) => wing.m_chord * Scalar.Lerp(1, wing.WingTipWidthZeroToOne, share);
        float EdgeAt(float share) => wing.WingTipSweep * share - ChordAt(share) * 0.42f;
        float span = wing.m_span * (to - from), middle = (from + to) / 2, length = ChordAt(middle) * depth;
        SceneObject hinge = m_scope.Child("Flap", new Vector3(wing.m_span * middle, 0, EdgeAt(middle)), parent: wing.SceneObject);
        hinge.Transform.LocalRotation = Rotation.FromEuler(0, -MathF.Atan2(EdgeAt(to) - EdgeAt(from), span) * Scalar.k_radToDeg, 0);
        if (wing.m_span < 0)
            hinge.Transform.LocalRotation = Rotation.FromEuler(0, MathF.Atan2(EdgeAt(to) - EdgeAt(from), -span) * Scalar.k_radToDeg, 0);
        SceneObject flap = MakePart(hinge, default, Text($"box {colour} {MathF.Abs(span)} {thickness} {length} 0 0 {-length / 2}"));
        wing.SceneObject.Add<ControlSurface>(surface =>
        {
            (surface.m_channel, surface.MaxDeflectionDegrees, surface.Model) = (channel, most, flap);
            (surface.m_from, surface.m_to, surface.HingeDistanceFromTrailingEdge) = (from, to, depth);
            surface.Controller = new InputController { Invert = isInverted };
        });
    }

    private SceneObject AddWheel(Vector3 place, float radius)
    {
        const float travel = 0.006f, rest = 0.5f;
        // What is thrown or turned over lands on balls within the wheels.
        ToyTemplates.AddBall(m_wheels!, radius * 0.8f, place).Material = ToyTemplates.s_slippery;
        SceneObject wheel = m_scope.Child("Wheel", place + new Vector3(0, travel * (1 - rest), 0), parent: m_wheels);
        wheel.Layer = Layers.DynamicObj;
        wheel.Add<WheelCollider>(w =>
        {
            (w.Radius, w.Mass, w.SuspensionDistance, w.TargetPosition) = (radius, 0.005f, travel, rest);
            (w.Spring, w.Damper, w.ForceApplicationPointDistance) = (50, 1.2f, 0.03f);
        });
        wheel.Add<WheelBrake>();
        wheel.Add<WheelAudio>();
        return wheel;
    }
}
