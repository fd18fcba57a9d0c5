namespace Brelun.Placing;

/// <summary>Turns a new toy to where its way is free: whoever gets in and drives off shall not fall from the table at once.</summary>
internal static class FreeWay
{
    private const float k_longest = 2, k_step = 0.08f;

    /// <summary>Degrees by which it may be turned, up to both sides of the user.</summary>
    private static readonly int[] s_turns = [0, 15, -15, 30, -30, 45, -45, 60, -60, 75, -75, 90, -90];

    /// <summary>Metres by which ways may differ that count as equal: then the toy rather looks to the user.</summary>
    private const float k_worthTurning = 0.1f;

    /// <summary>Metres of a step in the ground that is no edge.</summary>
    private const float k_unevenness = 0.03f;

    /// <summary>Degrees up to which a toy counts as not turned: who has turned it before it was let go wants it so.</summary>
    private const float k_unturned = 2;

    /// <summary>Degrees away from the user that a toy may be turned. Farther, one would see its back if it stands at the side of the view.</summary>
    private const float k_sideways = 95;

    /// <summary>Turns it to the longest way before it on which it touches nobody, but never its back to the user.</summary>
    /// <param name="middle">In its own frame: it stays where it is.</param>
    internal static void Face(Interactible toy, Vector3 middle)
    {
        Vector3 toUser = -GameCamera.main.Transform.Forward with { Y = 0 }, ahead = toy.Transform.Forward with { Y = 0 };
        if (toUser == Vector3.Zero || ahead.AngleTo(toUser) > k_unturned || toy.SceneObject.ColliderWorldBounds(Collider.s_isSolid) is not { } box)
            return;
        Vector3 toEyes = (GameCamera.main.Transform.Position - box.Center) with { Y = 0 };
        var before = new Pose(toy.Transform.Position, toy.Transform.Rotation);
        foreach (int turn in s_turns.Where(turn => turn == 0 || WayAt(turn).AngleTo(toEyes) < k_sideways)
            .OrderByDescending(turn => (int)(Measure(toy, box, WayAt(turn)) / k_worthTurning)))
        {
            Quaternion turned = Rotation.FromEuler(0, turn, 0) * before.Rotation;
            toy.Transform.SetPose(before.ToWorld(middle) - turned.Rotate(middle), turned);
            if (turn == 0 || !SightLine.TouchesOthers(toy.SceneObject))
                return;
        }

        Vector3 WayAt(int turn) => Rotation.FromEuler(0, turn, 0).Rotate(Vector3.Normalize(toUser));
    }

    private static float Measure(Interactible toy, in Bounds box, Vector3 direction)
    {
        PhysicsSpace physics = toy.World.Physics;
        float width = MathF.Min(box.Extents.X, box.Extents.Z), height = box.Extents.Y + k_unevenness;
        var half = new Vector3(width, box.Extents.Y / 2, width);
        var ahead = new Ray(box.Center, direction);
        bool isBarred = physics.BoxCast(ahead, half, Rotation.LookRotation(direction), k_longest, out RayHit hit, Layers.k_solid, triggers: false, IsOther);
        float free = isBarred ? hit.Distance : k_longest;
        for (float way = 0; way < free; way += k_step)
            if (!physics.Raycast(new Ray(ahead.At(way), -Vector3.UnitY), height, out _, Layers.k_solid, triggers: false, IsOther))
                return way;
        return free;

        bool IsOther(Collider collider) => !collider.SceneObject.IsBelow(toy.SceneObject);
    }
}
