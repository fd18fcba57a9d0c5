namespace Brelun.Physics;

/// <summary>The toys as things to take, throw and stack. They stand on their feet or wheels.</summary>
internal static partial class ToyTemplates
{
    private static readonly PhysicMaterial s_toy = new() { Bounciness = 0.25f, StaticFriction = 0.5f, DynamicFriction = 0.4f };
    private static readonly PhysicMaterial s_rubber = new() { Bounciness = 0.7f, StaticFriction = 0.7f, DynamicFriction = 0.6f, BounceCombine = CombineMode.Maximum };

    internal static readonly PhysicMaterial s_slippery = new() { StaticFriction = 0, DynamicFriction = 0, FrictionCombine = CombineMode.Minimum };

    /// <summary>Radians a second at which a ball may spin: those of a small one that rolls as fast as it may.</summary>
    private const float k_ballSpin = 400;

    [Template("Toys/SoccerBall")]
    private static void SoccerBall(BuildScope scope)
    {
        SceneObject model = Toy<Ball_RealtimeNetwork>(scope, "ball", mass: 0.06f, isDriven: false);
        AddBall(model, 0.03f, default).Material = s_rubber;
        // At 1 m/s a thrown ball sinks to the floor like a feather: it has to cross the room.
        scope.Root.Get<Ball_RealtimeNetwork>()!.terminalSpeed = 3;
        // Else it would slide, and soon stop.
        scope.Root.Get<RigidBody>()!.MaxAngularVelocity = k_ballSpin;
    }

    /// <summary>Adds the parts that every toy has, and returns its "Model", which carries mesh and colliders and is all that is scaled.</summary>
    internal static SceneObject Toy<T>(BuildScope scope, string look, float mass, bool isDriven = true) where T : NetworkObject, new()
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
        scope.Add<ToyRescue>();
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

    internal static BoxCollider AddBox(SceneObject model, Vector3 size, Vector3 center) =>
        model.Add<BoxCollider>(box => (box.Size, box.Center, box.Material) = (size, center, s_toy));

    internal static SphereCollider AddBall(SceneObject model, float radius, Vector3 center) =>
        model.Add<SphereCollider>(ball => (ball.Radius, ball.Center, ball.Material) = (radius, center, s_toy));
}
