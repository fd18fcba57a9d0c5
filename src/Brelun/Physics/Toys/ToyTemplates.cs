namespace Brelun.Physics;

/// <summary>The toys as things to take, throw and stack. They stand on their feet or wheels.</summary>
internal static class ToyTemplates
{
    private static readonly PhysicMaterial s_toy = new() { Bounciness = 0.25f, StaticFriction = 0.5f, DynamicFriction = 0.4f };
    private static readonly PhysicMaterial s_rubber = new() { Bounciness = 0.7f, StaticFriction = 0.7f, DynamicFriction = 0.6f, BounceCombine = CombineMode.Maximum };

    private static readonly PhysicMaterial s_slippery = new() { StaticFriction = 0, DynamicFriction = 0, FrictionCombine = CombineMode.Minimum };

    private static readonly Colour s_fire = Colour.Hex("#FFD98A");

    private static readonly Template s_flame = new("Flame", scope => scope.Add<ParticleSystem>(flame =>
    {
        (flame.Rate, flame.Lifetime, flame.StartSpeed) = (90, 0.16f, 0.35f);
        (flame.StartSize, flame.Spread) = (0.0035f, 10);
        flame.Material = new Material(Shading.Unlit, new Colour(0.55f, 0.85f, 1));
    }));

    [Template("Toys/Horse")]
    private static void Horse(BuildScope scope)
    {
        SceneObject model = Toy<HorseCharacterController>(scope, "horse", mass: 0.3f);
        AddBox(model, new(0.056f, 0.064f, 0.18f), new(0, 0.128f, -0.008f));
        AddBox(model, new(0.036f, 0.1f, 0.045f), new(0, 0.185f, 0.085f));
        AddBox(model, new(0.03f, 0.032f, 0.05f), new(0, 0.196f, 0.125f));
        foreach (float z in (ReadOnlySpan<float>)[0.054f, -0.066f])
            foreach (float x in (ReadOnlySpan<float>)[0.019f, -0.019f])
                AddBox(model, new(0.022f, 0.1f, 0.022f), new(x, 0.05f, z));
        scope.Add<AnimalController>(animal => animal.m_legs = [.. Enumerable.Range(0, 4).Select(i => AddLimb(model, $"horseleg{i}", i < 2 ? new(0, 0.118f, 0.052f) : new(0, 0.122f, -0.062f)))]);
        scope.Child("Kick", new(0, 0.08f, 0.11f), parent: model).Add<KickerAction>();
    }

    [Template("Toys/Biplane")]
    private static void Biplane(BuildScope scope)
    {
        SceneObject model = Toy<AirplaneController>(scope, "biplane", mass: 0.12f);
        AddBox(model, new(0.046f, 0.048f, 0.21f), new(0, 0, -0.03f));
        AddBox(model, new(0.3f, 0.012f, 0.05f), new(0, 0.06f, 0.008f));
        AddBox(model, new(0.276f, 0.014f, 0.046f), new(0, -0.008f, -0.008f));
        AddBox(model, new(0.1f, 0.008f, 0.032f), new(0, 0.016f, -0.143f));
        foreach (Vector3 wheel in (ReadOnlySpan<Vector3>)[new(0.039f, -0.047f, 0.034f), new(-0.039f, -0.047f, 0.034f)])
            AddBall(model, 0.015f, wheel).Material = s_slippery;
        AddBall(model, 0.006f, new(0, -0.004f, -0.146f)).Material = s_slippery;

        scope.Add<Aircraft>();
        scope.Root.Get<RigidBody>()!.CenterOfMass = new Vector3(0, 0.01f, 0.018f);
        AddWings(model, new(0, 0.056f, 0.008f), 6, 0.15f, 0.05f, lift: 96);
        AddWings(model, new(0, -0.008f, -0.008f), 8, 0.138f, 0.046f, lift: 96);
        AddTail(model, new(0, 0.016f, -0.143f), 0.104f, 0.032f, new(0, 0.034f, -0.14f), 0.044f, 0.04f, lift: 96);

        SceneObject propeller = scope.Child("Propeller", new(0, 0, 0.089f), parent: model);
        Show(propeller, "biplanepropeller");
        scope.Child("Engine", new(0, 0, 0.08f), parent: model).Add<Engine>(engine => engine.AnimatedPropellerPivot = propeller);
    }

    /// <summary>Left and right, with ailerons on their outer halves.</summary>
    /// <param name="rise">Of the tips, in degrees: with it the airplane levels out by itself.</param>
    /// <param name="lift">How much better than real air this air carries: toys are heavy, and rooms small.</param>
    /// <param name="tips">Their chord as a share of the root's.</param>
    private static void AddWings(SceneObject model, Vector3 root, float rise, float span, float chord, float lift, float tips = 1)
    {
        float mean = chord * (1 + tips) / 2;
        for (int side = -1; side <= 1; side += 2)
        {
            ControlSurface aileron = side > 0
                ? new(Aircraft.AircraftChannel.AILERON_R, 14) { m_from = 0, Invert = true }
                : new(Aircraft.AircraftChannel.AILERON_L, 14) { m_to = 0 };
            Wing wing = AddWing(model, root + new Vector3(side * span / 2, 0, 0), new(0, 0, side * rise), span, mean, Aerofoil.s_cambered, aileron, lift);
            wing.SectionCount = 4;
        }
    }

    private static void AddTail(SceneObject model, Vector3 plane, float span, float chord, Vector3 fin, float height, float finChord, float lift)
    {
        // It presses down a little, which keeps the nose up.
        AddWing(model, plane, new(4, 0, 0), span, chord, Aerofoil.s_straight, new(Aircraft.AircraftChannel.ELEVATOR, 20) { Invert = true, HingeDistanceFromTrailingEdge = 0.4f }, lift);
        AddWing(model, fin, new(0, 0, 90), height, finChord, Aerofoil.s_straight, new(Aircraft.AircraftChannel.RUDDER, 20) { HingeDistanceFromTrailingEdge = 0.4f }, lift);
    }

    private static Wing AddWing(SceneObject model, Vector3 place, Vector3 turn, float span, float chord, Aerofoil shape, ControlSurface surface, float lift)
    {
        SceneObject sceneObject = model.World.CreateObject("Wing", model);
        sceneObject.Transform.SetLocalPose(place, Rotation.FromEuler(turn));
        return sceneObject.Add<Wing>(wing =>
        {
            (wing.m_span, wing.m_chord, wing.Aerofoil, wing.m_surfaces) = (span, chord, shape, [surface]);
            wing.liftMult = wing.dragMult = lift;
        });
    }

    [Template("Toys/Glider")]
    private static void Glider(BuildScope scope)
    {
        SceneObject model = Toy<AirplaneController>(scope, "glider", mass: 0.08f);
        AddBox(model, new(0.026f, 0.0385f, 0.2f), new(0, -0.00225f, -0.02f));
        AddBox(model, new(0.39f, 0.014f, 0.032f), new(0, 0.024f, 0.004f));
        AddBox(model, new(0.084f, 0.03f, 0.02f), new(0, 0.04f, -0.118f));
        scope.Add<Aircraft>();
        scope.Root.Get<RigidBody>()!.CenterOfMass = new Vector3(0, 0, 0.017f);
        AddWings(model, new(0, 0.016f, 0.004f), 6, 0.2f, 0.034f, lift: 170, tips: 0.55f);
        AddTail(model, new(0, 0.052f, -0.12f), 0.084f, 0.02f, new(0, 0.03f, -0.112f), 0.046f, 0.028f, lift: 170);
    }

    [Template("Toys/Harrier")]
    private static void JumpJet(BuildScope scope)
    {
        SceneObject model = Toy<AirplaneController>(scope, "jumpjet", mass: 0.15f);
        AddBox(model, new(0.066f, 0.04f, 0.22f), new(0, 0.002f, -0.01f));
        AddBox(model, new(0.18f, 0.008f, 0.05f), new(0, 0.006f, -0.03f));
        AddBox(model, new(0.074f, 0.02f, 0.06f), new(0, -0.0125f, -0.015f)).Material = s_slippery;
        scope.Add<Aircraft>();
        scope.Root.Get<RigidBody>()!.CenterOfMass = new Vector3(0, 0, -0.01f);
        AddWings(model, new(0, 0.01f, -0.025f), 5, 0.09f, 0.05f, lift: 240, tips: 0.4f);
        AddTail(model, new(0, 0.008f, -0.106f), 0.1f, 0.026f, new(0, 0.04f, -0.105f), 0.05f, 0.035f, lift: 240);
        SceneObject nozzle = scope.Child("Nozzle", new(0, 0.006f, -0.118f), parent: model);
        nozzle.Add<Engine>(engine => (engine.AnimatedPropellerPivot, engine.ForceAtMaxRPM) = (nozzle, 0.6f));
    }

    [Template("Toys/FlyingCar")]
    private static void FlyingCar(BuildScope scope)
    {
        SceneObject model = Toy<FlyingCarController>(scope, "flyingcar", mass: 0.2f);
        AddBox(model, new(0.072f, 0.026f, 0.152f), new(0, 0.028f, 0));
        AddBox(model, new(0.058f, 0.028f, 0.05f), new(0, 0.052f, 0.012f));
        AddWheels(model, "flyingcarwheel", 0.0165f, 0.033f, 0.046f);
        var car = scope.Root.Get<FlyingCarController>()!;
        car.m_thrusters = AddThrusters(scope, model, new(0.043f, 0.036f, -0.052f), new(-0.043f, 0.036f, -0.052f), new(0.036f, 0.026f, 0.05f), new(-0.036f, 0.026f, 0.05f));
        car.m_boostVFX = scope.Child(s_flame, new(0, 0.032f, -0.08f), Rotation.FromEuler(0, 180, 0), model).Get<ParticleSystem>();
        foreach (float x in (ReadOnlySpan<float>)[0.043f, -0.043f])
            FlameCone.AddTo(car.m_boostVFX!, new(x, 0.008f, -0.009f), s_fire);
    }

    [Template("Toys/SoccerCar")]
    private static void SoccerCar(BuildScope scope)
    {
        SceneObject model = Toy<SoccerCarController>(scope, "soccercar", mass: 0.18f);
        AddBox(model, new(0.06f, 0.022f, 0.115f), new(0, 0.025f, 0));
        AddBox(model, new(0.04f, 0.018f, 0.05f), new(0, 0.043f, -0.01f));
        AddWheels(model, "soccercarwheel", 0.0155f, 0.032f, 0.034f);
        scope.Child("Kick", new(0, 0.025f, 0.06f), parent: model).Add<KickerAction>(kick => (kick.m_kickSphereRadius, kick.m_kickForce) = (0.05f, new(0.012f, 0.005f)));
        var car = scope.Root.Get<SoccerCarController>()!;
        car.m_thrusters = AddThrusters(scope, model, new(0.03f, 0.02f, 0.045f), new(-0.03f, 0.02f, 0.045f), new(0.03f, 0.02f, -0.045f), new(-0.03f, 0.02f, -0.045f));
        car.m_boostVFX = scope.Child(s_flame, new(0, 0.027f, -0.068f), Rotation.FromEuler(0, 180, 0), model).Get<ParticleSystem>();
        FlameCone.AddTo(car.m_boostVFX!, default, s_fire);
    }

    [Template("Toys/BlueDragon")]
    private static void Dragon(BuildScope scope)
    {
        SceneObject model = Toy<DragonCharacterController>(scope, "dragon", mass: 0.3f);
        AddBox(model, new(0.076f, 0.07f, 0.11f), new(0, 0.06f, -0.01f));
        AddBox(model, new(0.036f, 0.09f, 0.05f), new(0, 0.12f, 0.055f));
        AddBox(model, new(0.06f, 0.055f, 0.07f), new(0, 0.178f, 0.085f));
        AddBox(model, new(0.09f, 0.02f, 0.1f), new(0, 0.01f, 0.002f));
        AddBox(model, new(0.03f, 0.03f, 0.1f), new(0.02f, 0.03f, -0.12f));
        scope.Add<AnimalController>(animal =>
        {
            animal.m_legs = [.. Enumerable.Range(0, 4).Select(i => AddLimb(model, $"dragonleg{i}", i < 2 ? new(0, 0.052f, 0.036f) : new(0, 0.052f, -0.04f)))];
            animal.m_wings = [AddLimb(model, "dragonwing0", new(-0.022f, 0.092f, 0)), AddLimb(model, "dragonwing1", new(0.022f, 0.092f, 0))];
            (animal.m_walkSpeed, animal.m_stride) = (0.16f, 0.06f);
        });
        scope.Child("Kick", new(0, 0.12f, 0.14f), parent: model).Add<KickerAction>();
    }

    [Template("Toys/SoccerBall")]
    private static void SoccerBall(BuildScope scope)
    {
        SceneObject model = Toy<Ball_RealtimeNetwork>(scope, "ball", mass: 0.06f, isDriven: false);
        AddBall(model, 0.03f, default).Material = s_rubber;
        // At 1 m/s a thrown ball sinks to the floor like a feather: it has to cross the room.
        scope.Root.Get<Ball_RealtimeNetwork>()!.terminalSpeed = 3;
        scope.Root.Get<PhysicsComponent>()!.m_unscaledAngularDrag.Set(0.6f);
    }

    /// <summary>The parts that every toy has, and its "Model", which carries mesh and colliders and is all that is scaled.</summary>
    private static SceneObject Toy<T>(BuildScope scope, string look, float mass, bool isDriven = true) where T : NetworkObject, new()
    {
        scope.Add<NetView>();
        scope.Add<Persistence>();
        scope.Add<PropertyClass>();
        scope.Add<RigidBody>();
        scope.Add<PhysicsComponent>(physics =>
        {
            physics.m_massFullScale.Set(mass);
            physics.m_unscaledAngularDrag.Set(0.2f);
        });
        scope.Add<Interactible>();
        if (isDriven)
            scope.Add<InputSocket>();
        scope.Add<T>();
        SceneObject model = scope.Child("Model");
        model.Layer = Layers.DynamicObj;
        Show(model, look);
        return model;
    }

    private static void Show(SceneObject part, string look)
    {
        (Mesh mesh, Material[] materials) = part.World.Service<ToyModels>().Get(look);
        part.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Materials) = (mesh, materials));
    }

    private static ThrusterVFX[] AddThrusters(BuildScope scope, SceneObject model, params Vector3[] places) =>
        Array.ConvertAll(places, place => scope.Child("Thruster", place, parent: model).Add<ThrusterVFX>(thruster => thruster.m_particlePrefab = s_flame));

    /// <param name="joint">What it turns about.</param>
    private static SceneObject AddLimb(SceneObject model, string look, Vector3 joint)
    {
        SceneObject limb = model.World.CreateObject("Limb", model);
        limb.Transform.LocalPosition = joint;
        SceneObject shape = model.World.CreateObject("Shape", limb);
        shape.Transform.LocalPosition = -joint;
        Show(shape, look);
        return limb;
    }

    /// <summary>Four that drive, and below them balls that only carry: for cars that are put down, thrown or turned over.</summary>
    private static void AddWheels(SceneObject model, string look, float radius, float halfTrack, float halfBase)
    {
        const float travel = 0.008f, rest = 0.5f;
        World world = model.World;
        var car = model.Add<CarController>();
        (car.m_wheels, car.m_wheelModels) = (new WheelCollider[4], new SceneObject[4]);
        for (int i = 0; i < 4; i++)
        {
            var place = new Vector3((i % 2 * 2 - 1) * halfTrack, radius, (i < 2 ? 1 : -1) * halfBase);
            AddBall(model, radius * 0.85f, place).Material = s_slippery;
            SceneObject wheel = world.CreateObject("Wheel", model);
            wheel.Layer = Layers.DynamicObj;
            wheel.Transform.LocalPosition = place + new Vector3(0, travel * (1 - rest), 0);
            car.m_wheels[i] = wheel.Add<WheelCollider>(w =>
            {
                (w.Radius, w.Mass, w.SuspensionDistance, w.TargetPosition) = (radius, 0.01f, travel, rest);
                (w.Spring, w.Damper, w.ForceApplicationPointDistance) = (60, 1.7f, 0.02f);
            });
            car.m_wheelModels[i] = world.CreateObject("Wheel model", model);
            car.m_wheelModels[i].Transform.LocalPosition = place;
            Show(car.m_wheelModels[i], look);
        }
        HoverWheels.AddTo(model, car.m_wheelModels, radius);
    }

    private static BoxCollider AddBox(SceneObject model, Vector3 size, Vector3 center) =>
        model.Add<BoxCollider>(box => (box.Size, box.Center, box.Material) = (size, center, s_toy));

    private static SphereCollider AddBall(SceneObject model, float radius, Vector3 center) =>
        model.Add<SphereCollider>(ball => (ball.Radius, ball.Center, ball.Material) = (radius, center, s_toy));
}
