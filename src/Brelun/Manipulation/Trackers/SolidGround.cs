using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>
/// A held thing with physics doesn't go through floor and furniture: let go inside of them, it might fall out below.
/// </summary>
internal static class SolidGround
{
    /// <summary>Metres a second at which a thing rises onto what it is led into.</summary>
    private const float k_rising = 1.5f;

    /// <summary>Where a thing is one frame later that is led to a place: out of what is there it rises without a leap.</summary>
    internal static Vector3 Lead(Interactible interactible, Vector3 position)
    {
        float highest = interactible.Transform.Position.Y + k_rising * interactible.World.Clock.Delta;
        return position with { Y = MathF.Max(position.Y, MathF.Min(KeepAbove(interactible, position).Y, highest)) };
    }

    /// <summary>The place where the hand wants the thing, or the one above it that is free.</summary>
    internal static Vector3 KeepAbove(Interactible interactible, Vector3 position)
    {
        if (interactible.Get<PhysicsComponent>() is null || interactible.SceneObject.ColliderWorldBounds(Collider.s_isSolid) is not { } bounds)
            return position;
        Vector3 way = position - interactible.Transform.Position;
        float bottom = bounds.Min.Y + way.Y;
        // From the top of where it is now: the hand may be far below already.
        var top = new Vector3(bounds.Center.X + way.X, MathF.Max(bounds.Max.Y, bounds.Max.Y + way.Y), bounds.Center.Z + way.Z);
        return interactible.World.Physics.Raycast(new Ray(top, -Vector3.UnitY), top.Y - bottom, out RayHit ground, Layers.k_room, triggers: false)
            ? position with { Y = position.Y + ground.Point.Y - bottom }
            : position;
    }
}
