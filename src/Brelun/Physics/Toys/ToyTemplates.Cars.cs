/*
 * Builds the cars and the drone: each method takes its "Model" from Toy, adds boxes for the body,
 * then the parts that move or glow. AddWheels puts a CarController on the model and fills it with
 * spring wheels, while the flight controllers sit on the root. AddThrusters and AddBoost make the
 * effects from one flame template, and the caller hands them to its controller. Positions are in
 * the model's space, with the front at positive z and the ground at y = 0.
 */
namespace Brelun.Physics;

/// <summary>What drives on wheels or hovers.</summary>
internal static partial class ToyTemplates
{
    private static readonly Material s_fire = FlameCone.MakeMaterial("#FFBE55");
    private static readonly Material s_specks = new(Shading.Unlit, new Colour(0.55f, 0.85f, 1));

    /// <summary>
    /// Serves twice: as the prefab that thrusters are given, and as the boost's specks, where
    /// AddBoost sets the rate to 0.
    /// </summary>
    private static readonly Template s_flame = new("Flame", scope => scope.Add<ParticleSystem>(flame =>
    {
        (flame.Rate, flame.Lifetime, flame.StartSpeed) = (90, 0.16f, 0.35f);
        (flame.StartSize, flame.Spread) = (0.0035f, 10);
        flame.Material = s_specks;
    }));

    /// <param name="HalfTrack">From the middle to a wheel, sideways.</param>
    /// <param name="HalfBase">Half the way between front and rear wheels.</param>
    /// <param name="Frequency">Of its springs, in radians a second: the slower, the farther they give.</param>
    private readonly record struct Wheels(string Look, float Radius, float HalfTrack, float HalfBase, float Frequency);

    [Template("Toys/FlyingCar")]
    private static void FlyingCar(BuildScope scope)
    {
        SceneObject model = Toy<FlyingCarController>(scope, "flyingcar", mass: 0.2f);
        AddBox(model, new(0.072f, 0.026f, 0.152f), new(0, 0.028f, 0));
        AddBox(model, new(0.058f, 0.028f, 0.05f), new(0, 0.052f, 0.012f));
        AddWheels(scope, model, new Wheels("flyingcarwheel", 0.0165f, 0.033f, 0.046f, Frequency: 44));
        var car = scope.Root.Get<FlyingCarController>()!;
        car.m_thrusters = AddThrusters(scope, model, new(0.043f, 0.036f, -0.052f), new(-0.043f, 0.036f, -0.052f), new(0.036f, 0.026f, 0.05f),
            new(-0.036f, 0.026f, 0.05f));
        // The flames are seen from the boost, which is turned half round, so x and z change sign:
        // the first lies at (-0.043, 0.04, -0.071) in the model.
        car.m_boostVFX = AddBoost(scope, model, new(0, 0.032f, -0.08f), new(0.043f, 0.008f, -0.009f), new(-0.043f, 0.008f, -0.009f));
    }

    /// <summary>A heavy car on soft springs and with large wheels: it climbs over what stops the others.</summary>
    [Template("Toys/PickupTruck")]
    private static void PickupTruck(BuildScope scope)
    {
        SceneObject model = Toy<FlyingCarController>(scope, "pickuptruck", mass: 0.35f);
        AddBox(model, new(0.066f, 0.024f, 0.164f), new(0, 0.046f, 0));
        AddBox(model, new(0.058f, 0.032f, 0.05f), new(0, 0.073f, 0.012f));
        // The slower springs give about 25 mm of travel, against 10 mm at a frequency of 44.
        AddWheels(scope, model, new Wheels("pickuptruckwheel", 0.0225f, 0.041f, 0.054f, Frequency: 28));
        var car = scope.Root.Get<FlyingCarController>()!;
        car.m_thrusters = AddThrusters(scope, model, new(0.03f, 0.034f, -0.03f), new(-0.03f, 0.034f, -0.03f), new(0.03f, 0.034f, 0.03f), new(-0.03f, 0.034f, 0.03f));
        car.m_boostVFX = AddBoost(scope, model, new(0, 0.042f, -0.085f), new(0.018f, 0, 0), new(-0.018f, 0, 0));
        (car.m_jumpSpeed, car.m_liftOffSpeed, car.m_lift) = (1.4f, 0.6f, 1);
        // Found on the model, not the root, and only after AddWheels has put it there.
        var engine = model.Get<CarController>()!;
        (engine.m_engineTorque, engine.m_brakeTorque, engine.m_topSpeed, engine.m_pickUp) = (0.05f, 0.06f, 0.6f, 0.7f);
    }

    [Template("Toys/SoccerCar")]
    private static void SoccerCar(BuildScope scope)
    {
        SceneObject model = Toy<SoccerCarController>(scope, "soccercar", mass: 0.18f);
        AddBox(model, new(0.06f, 0.022f, 0.115f), new(0, 0.025f, 0));
        AddBox(model, new(0.04f, 0.018f, 0.05f), new(0, 0.043f, -0.01f));
        AddWheels(scope, model, new Wheels("soccercarwheel", 0.0155f, 0.032f, 0.034f, Frequency: 44));
        scope.Child("Kick", new(0, 0.025f, 0.06f), parent: model).Add<KickerAction>(kick => (kick.m_kickSphereRadius, kick.m_kickForce) = (0.05f, new(0.012f, 0.005f)));
        // Here the thrusters belong to the DroneController, while the boost goes to the
        // SoccerCarController.
        ThrusterVFX[] thrusters = AddThrusters(scope, model, new(0.03f, 0.02f, 0.045f), new(-0.03f, 0.02f, 0.045f), new(0.03f, 0.02f, -0.045f),
            new(-0.03f, 0.02f, -0.045f));
        scope.Add<DroneController>(drone => drone.m_thrusters = thrusters);
        // One flame at the boost itself. The type must be written out: a bare default would be
        // taken as an empty span, and no flame would be made.
        scope.Root.Get<SoccerCarController>()!.m_boostVFX = AddBoost(scope, model, new(0, 0.027f, -0.068f), default(Vector3));
    }

    [Template("Toys/Drone")]
    private static void Drone(BuildScope scope)
    {
        SceneObject model = Toy<DroneToy>(scope, "drone", mass: 0.12f);
        AddBox(model, new(0.048f, 0.03f, 0.09f), new(0, 0.037f, 0));
        AddBox(model, new(0.05f, 0.018f, 0.05f), new(0, 0.01f, 0));
        // Both arrays must exist before the loop fills them; a rotor and its disc share an index.
        var toy = scope.Root.Get<DroneToy>()!;
        (toy.m_rotors, toy.m_discs) = (new SceneObject[4], new SceneObject[4]);
        for (int i = 0; i < 4; i++)
        {
            // Odd i lies at positive x, and i below 2 in front: 0 is (-0.058, 0.053, 0.052), 3 is
            // (0.058, 0.053, -0.052).
            var place = new Vector3((i % 2 * 2 - 1) * 0.058f, 0.053f, (i < 2 ? 1 : -1) * 0.052f);
            AddBox(model, new(0.066f, 0.008f, 0.066f), place);
            toy.m_rotors[i] = scope.Child("Rotor", place, Rotation.FromEuler(-90, 0, 0), model);
            Show(toy.m_rotors[i], "dronerotor");
            toy.m_discs[i] = PropellerDisc.AddTo(scope, toy.m_rotors[i], 0.031f, PropellerDisc.s_dark);
        }
        SceneObject lamps = scope.Child("Lamps", parent: model);
        Show(lamps, "dronelamps");
        // Show must have run on the lamps before this, for it adds the renderer that blinks.
        toy.m_lamps = lamps.Add<RendererBlinker>(blinker => blinker.m_renderers = [lamps.Get<MeshRenderer>()!]);
        scope.Add<DroneController>(drone => drone.m_maxAngle = 40);
    }

    /// <summary>
    /// The result keeps the order of the places.
    /// </summary>
    private static ThrusterVFX[] AddThrusters(BuildScope scope, SceneObject model, params Vector3[] places) =>
        Array.ConvertAll(places, place => scope.Child("Thruster", place, parent: model).Add<ThrusterVFX>(thruster => thruster.m_particlePrefab = s_flame));

    /// <param name="flames">Seen from there.</param>
    private static ParticleSystem AddBoost(BuildScope scope, SceneObject model, Vector3 place, params ReadOnlySpan<Vector3> flames)
    {
        ParticleSystem specks = scope.Child(s_flame, place, Rotation.FromEuler(0, 180, 0), model).Get<ParticleSystem>()!;
        // Silent until something raises the rate: the template alone would emit 90 a second from
        // the start.
        specks.Rate = 0;
        foreach (Vector3 flame in flames)
            FlameCone.AddTo(specks, flame, s_fire, size: 1.4f);
        return specks;
    }

    /// <summary>Adds four wheels that drive, and below them balls that only carry: for cars that are put down, thrown or turned over.</summary>
    private static void AddWheels(BuildScope scope, SceneObject model, Wheels wheels)
    {
        // Where in its travel a spring aims to rest: 0 is fully stretched, 1 fully pressed in.
        const float rest = 0.5f;
        // As far as the car's own weight presses its springs in.
        float travel = 9.81f / (rest * wheels.Frequency * wheels.Frequency);
        var car = model.Add<CarController>();
        (car.m_wheels, car.m_wheelModels) = (new WheelCollider[4], new SceneObject[4]);
        for (int i = 0; i < 4; i++)
        {
            // Same order as the drone's rotors: 0 and 1 in front, odd ones at positive x. The
            // height is the radius, so that a resting wheel just touches y = 0.
            var place = new Vector3((i % 2 * 2 - 1) * wheels.HalfTrack, wheels.Radius, (i < 2 ? 1 : -1) * wheels.HalfBase);
            // The smaller ball hangs 0.15 of the radius above the ground, about 2.5 mm for a wheel
            // of 0.0165, and touches only when the car sinks or tips. Without friction it does not
            // brake the car; the usual toy material would.
            AddBall(model, wheels.Radius * 0.85f, place).Material = s_slippery;
            // A spring hangs down from its mount, so the mount sits higher by the part that is
            // stretched at rest. At a frequency of 44 the travel is about 10.1 mm and the mount
            // 5.1 mm above the wheel's place.
            SceneObject wheel = scope.Child("Wheel", place + new Vector3(0, travel * (1 - rest), 0), parent: model);
            wheel.Layer = Layers.DynamicObj;
            car.m_wheels[i] = wheel.Add<WheelCollider>(w => (w.Radius, w.Mass, w.SuspensionDistance, w.TargetPosition) = (wheels.Radius, 0.01f, travel, rest));
            // The visible wheel is an object of its own beside the collider, and starts at the
            // resting place, without the mount's offset.
            car.m_wheelModels[i] = scope.Child("Wheel model", place, parent: model);
            Show(car.m_wheelModels[i], wheels.Look);
        }
        // Must be the frequency that the travel was worked out from, else the car would not rest
        // in the middle of its springs.
        model.Add<EasySuspension>(springs => (springs.naturalFrequency, springs.dampingRatio, springs.forceShift) = (wheels.Frequency, 0.5f, 0.003f));
        HoverWheels.AddTo(model, car.m_wheelModels, wheels.Radius);
    }
}
