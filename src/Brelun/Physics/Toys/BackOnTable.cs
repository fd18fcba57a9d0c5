namespace Brelun.Physics;

/// <summary>Finds a place on the table where a toy stands upright with its way free. What doesn't drive faces the user there.</summary>
internal static class BackOnTable
{
    /// <summary>Metres from the middle of the table, and from one place to the next.</summary>
    private static readonly Vector2 s_reach = new(0.75f, 0.28f);

    private const float k_step = 0.075f;

    /// <summary>Metres kept free around the toy, and between it and the ground.</summary>
    private const float k_margin = 0.01f, k_gap = 0.002f;

    /// <summary>Metres of free way that are enough: a longer one is no better.</summary>
    internal const float k_enoughWay = 0.5f;

    /// <summary>What a metre away from where it would be nearest to the user costs in metres of free way.</summary>
    private const float k_priceOfDistance = 0.3f;

    /// <summary>What it costs to stand where the user doesn't see it behind other things and windows, in metres of free way.</summary>
    private const float k_priceOfHiding = 0.3f;

    /// <summary>Puts a toy on the table, without its speed. False where there is no table, or no room on it.</summary>
    /// <param name="way">Metres that it wants to have before it. Without, it comes as near to the user as it can.</param>
    internal static bool Put(SceneObject toy, float way = k_enoughWay)
    {
        if (toy.World.Find<HomeRoom>()?.TablePlace is not { } table)
            return false;
        toy.Get<AirplaneController>()?.PutWheelsOut();
        if (toy.UnturnedColliderBounds(Collider.s_isSolid) is not { } solid)
            return false;
        Vector3 foot = solid.Center with { Y = solid.Min.Y } - toy.Transform.Position;
        Vector3 half = solid.Extents + new Vector3(k_margin, -k_gap, k_margin);
        bool drives = toy.Get<InputSocket>() is not null;
        Vector3 eye = GameCamera.Head.Position;
        Pose? best = null;
        float most = float.MinValue;
        for (float x = -s_reach.X; x <= s_reach.X; x += k_step)
            for (float z = -s_reach.Y; z <= s_reach.Y; z += k_step)
            {
                Vector3 ground = table.ToWorldPoint(HomeRoom.TableTop + new Vector3(x, k_gap, z)), middle = ground + Vector3.UnitY * solid.Extents.Y;
                // Along the table, towards its farther end.
                Quaternion rotation = drives ? table.Rotation * Rotation.FromEuler(0, x < 0 ? 90 : -90, 0) : Rotation.LookRotation((middle - eye) with { Y = 0 });
                float value = FindWay(toy, middle, half, rotation, way) - k_priceOfDistance * new Vector2(x, z + s_reach.Y).Length();
                if (value > most && !IsSeen(toy, eye, middle))
                    value -= k_priceOfHiding;
                if (value <= most)
                    continue;
                most = value;
                best = new Pose(ground - rotation.Rotate(foot), rotation);
            }
        if (best is not { } place)
            return false;
        if (toy.Get<PhysicsComponent>() is not { } physics)
        {
            toy.Get<Interactible>()?.LocalTranslateTo(GameUtils.WorldToStagePoint(place.Position));
            toy.Get<Interactible>()?.LocalRotateTo(GameUtils.WorldToStageRotation(place.Rotation));
            return true;
        }
        physics.PutDownLocal(place);
        return true;
    }

    private static bool IsSeen(SceneObject toy, Vector3 eye, Vector3 middle) =>
        SightLine.IsClear(toy.World, eye, middle, Aim.AtOthersThan(toy), Layers.k_pointable);

    /// <summary>How far it could go ahead; very little where it has no room at all.</summary>
    private static float FindWay(SceneObject toy, Vector3 middle, Vector3 half, Quaternion rotation, float enough)
    {
        var ahead = new Ray(middle, rotation.Rotate(Vector3.UnitZ));
        bool isStopped = toy.World.Physics.BoxCast(ahead, half, rotation, enough, out RayHit hit, Layers.k_things, triggers: false, collider =>
            !collider.SceneObject.IsBelow(toy));
        return !isStopped ? enough : hit.Distance > 0 ? hit.Distance : float.NegativeInfinity;
    }
}
