/*
 * Builds a horse and two dragons as toys that can be ridden by a controller, taken and thrown.
 * Each template method calls Toy first, since its "Model" carries the box colliders and is the
 * parent of the limbs. AddLimb makes the moving parts, and their objects are handed to an
 * AnimalController. The dragons share one method and differ only in the prefix of their mesh
 * names.
 */
namespace Brelun.Physics;

/// <summary>What walks on legs.</summary>
internal static partial class ToyTemplates
{
    private static readonly Material s_sparks = new(Shading.Unlit, Colour.Hex("#FF9A3C"));

    /// <summary>
    /// With 260 specks a second that live 0.4 s, about 104 are in the air at once, and each flies
    /// some 0.3 m.
    /// </summary>
    private static readonly Template s_breath = new("Fire", scope => scope.Add<ParticleSystem>(specks =>
    {
        (specks.Rate, specks.Lifetime, specks.StartSpeed) = (260, 0.4f, 0.75f);
        (specks.StartSize, specks.Spread) = (0.012f, 11);
        specks.Material = s_sparks;
    }));

    [Template("Toys/Horse")]
    private static void Horse(BuildScope scope)
    {
        SceneObject model = Toy<HorseCharacterController>(scope, "horse", mass: 0.3f);
        AddBox(model, new(0.056f, 0.064f, 0.18f), new(0, 0.128f, -0.008f));
        AddBox(model, new(0.036f, 0.1f, 0.045f), new(0, 0.185f, 0.085f));
        AddBox(model, new(0.03f, 0.032f, 0.05f), new(0, 0.196f, 0.125f));
        // Leg boxes reach from 0 to 0.1 in height, so the horse stands at the model's origin and
        // they overlap the body box, which begins at 0.096.
        foreach (float z in (ReadOnlySpan<float>)[0.054f, -0.066f])
            foreach (float x in (ReadOnlySpan<float>)[0.019f, -0.019f])
                AddBox(model, new(0.022f, 0.1f, 0.022f), new(x, 0.05f, z));
        // Legs 0 and 1 are the front pair, 2 and 3 the rear. Both legs of a pair get the same
        // joint, at x = 0; only the mesh tells left from right.
        scope.Add<AnimalController>(animal => animal.m_legs =
            [.. Enumerable.Range(0, 4).Select(i => AddLimb(model, $"horseleg{i}", i < 2 ? new(0, 0.118f, 0.052f) : new(0, 0.122f, -0.062f)))]);
        scope.Child("Kick", new(0, 0.08f, 0.11f), parent: model).Add<KickerAction>();
    }

    [Template("Toys/BlueDragon")]
    private static void BlueDragon(BuildScope scope) => Dragon(scope, "dragon");

    [Template("Toys/PinkDragon")]
    private static void PinkDragon(BuildScope scope) => Dragon(scope, "pinkdragon");

    private static void Dragon(BuildScope scope, string look)
    {
        SceneObject model = Toy<DragonCharacterController>(scope, look, mass: 0.3f);
        AddBox(model, new(0.076f, 0.07f, 0.11f), new(0, 0.06f, -0.01f));
        AddBox(model, new(0.036f, 0.09f, 0.05f), new(0, 0.12f, 0.055f));
        AddBox(model, new(0.06f, 0.055f, 0.07f), new(0, 0.178f, 0.085f));
        AddBox(model, new(0.09f, 0.02f, 0.1f), new(0, 0.01f, 0.002f));
        AddBox(model, new(0.03f, 0.03f, 0.1f), new(0.02f, 0.03f, -0.12f));
        // Made before the controller, because the fire below hangs on it too and so turns with the
        // head.
        SceneObject head = AddLimb(model, $"{look}head", new(0, 0.158f, 0.066f));
        scope.Add<AnimalController>(animal =>
        {
            animal.m_legs = [.. Enumerable.Range(0, 4).Select(i => AddLimb(model, $"{look}leg{i}", i < 2 ? new(0, 0.052f, 0.036f) : new(0, 0.052f, -0.04f)))];
            animal.m_wings = [AddWing(model, $"{look}wing0", new(-0.022f, 0.092f, 0)), AddWing(model, $"{look}wing1", new(0.022f, 0.092f, 0))];
            (animal.m_head, animal.m_walkSpeed, animal.m_stride) = (head, 0.16f, 0.06f);
        });
        scope.Child("Kick", new(0, 0.12f, 0.14f), parent: model).Add<KickerAction>();
        // The place is seen from the head's joint: with the head unturned it is (0, 0.162, 0.128)
        // in the model.
        var fire = scope.Child(s_breath, new(0, 0.004f, 0.062f), Rotation.FromEuler(-20, 0, 0), head).Get<ParticleSystem>()!;
        FlameCone.AddTo(fire, default, s_fire, size: 2.5f);
        scope.Root.Get<DragonCharacterController>()!.m_fire = fire;
    }

    /// <summary>One takes a dragon by its wings, too, though they are so soft that they touch nothing.</summary>
    private static SceneObject AddWing(SceneObject model, string look, Vector3 joint)
    {
        SceneObject wing = AddLimb(model, look, joint);
        // The only child is the "Shape" that AddLimb has made and given its mesh, which the
        // collider borrows.
        SceneObject skin = wing.Children[0];
        skin.Layer = model.Layer;
        skin.Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex, collider.IsTrigger) = (skin.Get<MeshRenderer>()!.Mesh, true, true));
        return wing;
    }

    /// <param name="joint">What it turns about.</param>
    internal static SceneObject AddLimb(SceneObject model, string look, Vector3 joint)
    {
        SceneObject limb = model.World.CreateObject("Limb", model);
        limb.Transform.LocalPosition = joint;
        SceneObject shape = model.World.CreateObject("Shape", limb);
        // Undoes the joint's offset, so a mesh drawn in the model's space stays where it was
        // drawn, yet turns about the joint. For a joint at height 0.158 the shape lies at -0.158.
        shape.Transform.LocalPosition = -joint;
        Show(shape, look);
        return limb;
    }
}
