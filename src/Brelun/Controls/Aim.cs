namespace Brelun.Controls;

/// <summary>What the mouse points at, seen from the eyes.</summary>
/// <param name="Ray">From the eyes through the mouse.</param>
/// <param name="Mouse">-1 to 1 from the middle of the window.</param>
/// <param name="Hit">What is there, if anything.</param>
internal readonly record struct Aim(Ray Ray, Vector2 Mouse, Vector3 Target, SceneObject? Hit)
{
    /// <summary>Half the height of a view without a camera, a metre away.</summary>
    private const float k_halfHeight = 0.466f;

    /// <summary>Leaves out what the user's own hands carry about: a hand that pointed there would chase itself.</summary>
    internal static readonly Predicate<Collider> s_canPointAt = static collider =>
        PlayerManager.Instance.GetLocalPlayer() is not { } player || !collider.SceneObject.IsBelow(player.SceneObject)
        || DeskControls.Instance.OrNull()?.IsOnRestingHand(collider.SceneObject) == true;

    /// <summary>Tells of parts at which one can point whether they belong to anything else than a thing.</summary>
    internal static Predicate<Collider> AtOthersThan(SceneObject thing) => part => s_canPointAt(part) && !part.SceneObject.IsBelow(thing);

    /// <param name="mouse">-1 to 1 from the middle of the window.</param>
    internal static Ray FindRay(World world, Vector2 mouse)
    {
        Pose eyes = AutoFollowCamera.FindEyes(world);
        // The camera follows the head only after the controls: its lens counts here, not its place.
        Camera? camera = world.Find<Camera>();
        float half = camera?.HalfHeight ?? k_halfHeight;
        Vector3 direction = eyes.Rotation.Rotate(new Vector3(mouse.X * half * (camera?.Aspect ?? 16f / 9), mouse.Y * half, 1));
        return new Ray(eyes.Position, Vector3.Normalize(direction));
    }

    internal static Aim Find(World world, Vector2 viewport)
    {
        Vector2 mouse = viewport * 2 - Vector2.One;
        Ray ray = FindRay(world, mouse);
        bool isHit = Sight.Raycast(world, ray, BodyPartCursor.k_reach, out RayHit hit, Layers.k_pointable, s_canPointAt);
        if ((!isHit || !Sight.Counts(hit))
            && FindFarThing(world, ray, isHit ? hit.Distance : BodyPartCursor.k_reach) is { } far)
            (isHit, hit) = (true, far);
        if (DeskControls.Instance.OrNull()?.Tool is { } tool
            && tool.CustomRaycast(ray.Origin, ray.Direction, out CursorHit worked, isHit ? hit.Distance : BodyPartCursor.k_reach, out _))
            return new Aim(ray, mouse, worked.Point, worked.SceneObject);
        return isHit ? new Aim(ray, mouse, hit.Point, hit.SceneObject) : new Aim(ray, mouse, ray.At(BodyPartCursor.k_reach), null);
    }

    /// <summary>
    /// The part of a small thing far away that is next to the mouse, which points between its wings or legs, or right beside it: nobody hits it
    /// from there.
    /// </summary>
    private static RayHit? FindFarThing(World world, Ray ray, float length)
    {
        const float far = 2, beside = 0.04f, behind = 0.3f, farthestAside = 0.035f;
        const int outlines = 1 << Layers.Interactible;
        if (length < far)
            return null;
        // Right below its feet one points at the ground before it.
        length += behind;
        if (!world.Physics.SphereCast(ray with { Origin = ray.At(far) }, beside, length - far, out RayHit box, outlines, triggers: true, s_canPointAt)
            || box.SceneObject.GetAbove<Interactible>()?.SceneObject is not { } thing)
            return null;
        (RayHit? nearest, float least) = (null, farthestAside);
        foreach (Collider part in thing.GetAllBelow<Collider>())
        {
            Vector3 toPart = Vector3.Normalize(part.WorldBounds.Center - ray.Origin);
            if (!part.IsTrigger && CanTake(part.SceneObject) && Vector3.Distance(toPart, ray.Direction) is var aside && aside < least
                && world.Physics.Raycast(ray with { Direction = toPart }, length, out RayHit hit, Layers.k_pointable, filter: s_canPointAt)
                && hit.SceneObject.IsBelow(thing))
                (nearest, least) = (hit, aside);
        }
        return nearest;
    }

    /// <summary>The aim as if the mouse pointed at another place.</summary>
    internal Aim At(Vector3 target)
    {
        Vector3 seen = GameCamera.main.ToViewport(target);
        return this with { Ray = new Ray(Ray.Origin, (target - Ray.Origin).NormalisedOrZero()), Mouse = new Vector2(seen.X, seen.Y) * 2 - Vector2.One, Target = target };
    }

    /// <summary>Whether something stands between a place and the target, which the eyes see.</summary>
    internal bool IsHiddenFrom(Vector3 place, World world)
    {
        const float tolerance = 0.002f;
        Vector3 way = Target - place;
        float length = way.Length() - tolerance;
        return length > 0 && world.Physics.Raycast(new Ray(place, Vector3.Normalize(way)), length, out _, Layers.k_pointable, filter: s_canPointAt);
    }

    internal bool IsOnWidget => Hit.IsAlive() && (Layers.k_interface & 1 << Hit.Layer) != 0;

    /// <summary>The mouse is on something that a press there puts into the hand.</summary>
    internal bool IsOnThing => Hit.IsAlive() && CanTake(Hit);

    internal static bool CanTake(SceneObject part) =>
        part.Layer is Layers.StaticObj or Layers.DynamicObj or Layers.UI_GRAB_ONLY
        || part.Get<UI3DModel>()?.GetOwner() is UIButtonWithDeployablePreview { HasDeployable: true };

    /// <summary>The place under the mouse on the plane that faces the user at a depth.</summary>
    internal Vector3 AtDepth(Pose head, float depth) => Ray.At(depth / MathF.Max(Vector3.Dot(Ray.Direction, head.Forward), 0.1f));
}
