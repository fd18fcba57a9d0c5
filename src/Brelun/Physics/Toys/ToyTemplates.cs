namespace Brelun.Physics;

/// <summary>The toys as things to take, throw and stack. They stand on their feet or wheels.</summary>
internal static partial class ToyTemplates
{
    private static readonly PhysicMaterial s_toy = new() { Bounciness = 0.25f, StaticFriction = 0.5f, DynamicFriction = 0.4f };
    private static readonly PhysicMaterial s_rubber = new() { Bounciness = 0.7f, StaticFriction = 0.7f, DynamicFriction = 0.6f, BounceCombine = CombineMode.Maximum };

    private static readonly PhysicMaterial s_slippery = new() { StaticFriction = 0, DynamicFriction = 0, FrictionCombine = CombineMode.Minimum };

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

    private static BoxCollider AddBox(SceneObject model, Vector3 size, Vector3 center) =>
        model.Add<BoxCollider>(box => (box.Size, box.Center, box.Material) = (size, center, s_toy));

    private static SphereCollider AddBall(SceneObject model, float radius, Vector3 center) =>
        model.Add<SphereCollider>(ball => (ball.Radius, ball.Center, ball.Material) = (radius, center, s_toy));
}
