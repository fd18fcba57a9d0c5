namespace Brelun.House;

/// <summary>
/// Furniture on which something stands stays to be seen outdoors, too. Each user chooses for himself whether he is there, so the things
/// can't be moved for it: they would float over the meadow.
/// </summary>
public sealed partial class HomeRoom
{
    /// <summary>Metres above a board or seat within which something stands on it.</summary>
    private const float k_above = 0.02f;

    /// <summary>Metres below its top that a part of what stands there may reach: it may lie aslant.</summary>
    private const float k_sunken = 0.1f;

    /// <summary>Seconds; a scene may come later, and others may put something there.</summary>
    private const float k_betweenLooks = 1;

    /// <summary>All furniture that stands on the floor.</summary>
    private List<(SceneObject Look, SceneObject Solid)> m_standing = null!;

    private readonly Collider?[] m_found = new Collider?[32];

    /// <summary>Holds what stays outdoors.</summary>
    private SceneObject? m_outdoors;

    private void LeaveFurnitureOut()
    {
        After(k_betweenLooks, LeaveFurnitureOut);
        m_outdoors = m_outdoors.OrNull() ?? World.CreateObject("Furniture outdoors", SceneObject);
        foreach ((SceneObject look, SceneObject solid) in m_standing)
            if (look.Parent != m_outdoors && solid.GetAll<BoxCollider>().Exists(Carries))
                Move(look, solid, m_outdoors, m_outdoors);
    }

    private void TakeFurnitureIn()
    {
        Cancel(LeaveFurnitureOut);
        foreach ((SceneObject look, SceneObject solid) in m_standing)
            Move(look, solid, m_looks, m_solids);
    }

    /// <summary>In the room its shade is painted on the floor; in the grass it throws one.</summary>
    private void Move(SceneObject look, SceneObject solid, SceneObject toLooks, SceneObject toSolids)
    {
        look.SetParent(toLooks);
        solid.SetParent(toSolids);
        look.Get<MeshRenderer>()!.CastsShadows = toLooks != m_looks;
    }

    /// <summary>Whether something that was placed stands on a board or seat, and not in the grass where that would be. What only passes there is on its way.</summary>
    private bool Carries(BoxCollider board)
    {
        const float still = 0.1f;
        Transform place = board.Transform;
        Vector3 above = place.ToWorldPoint(board.Center + Vector3.UnitY * k_above);
        int count = World.Physics.OverlapBox(above, board.Size / 2, place.Rotation, m_found, Layers.k_things, triggers: false);
        float top = board.WorldBounds.Max.Y;
        return Array.Exists(m_found[..count], part => StandsThere(BoxOf(part!))
            && !(part!.SceneObject.GetAbove<RigidBody>() is { } body && (body.IsInHand || body.Velocity.Length() > still)));

        // An airplane in the grass has its wings above the lowest board, and a picture beside the shelf its edge.
        bool StandsThere(Bounds thing)
        {
            Vector3 aside = Vector3.Abs(place.ToLocalPoint(thing.Center) - board.Center);
            return thing.Min.Y > MathF.Max(top - k_sunken, top / 2) && aside.X < board.Size.X / 2 && aside.Z < board.Size.Z / 2;
        }

        static Bounds BoxOf(Collider part)
        {
            SceneObject thing = part.SceneObject.GetAbove<RigidBody>()?.SceneObject ?? part.SceneObject;
            return thing.ColliderWorldBounds(static solid => !solid.IsTrigger) ?? part.WorldBounds;
        }
    }
}
