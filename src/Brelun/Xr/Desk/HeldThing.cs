using Brelun.Physics;

namespace Brelun.Xr;

/// <summary>A thing in a hand.</summary>
/// <param name="Grip">Where the hand has it, in the frame of its pointer.</param>
/// <param name="Parts">Boxes around its solid parts, in its own frame.</param>
/// <param name="Falls">When it is let go.</param>
/// <param name="StandsUp">It is not on its feet, and whoever takes it wants it there.</param>
internal readonly record struct HeldThing(SceneObject SceneObject, Pose Grip, IReadOnlyList<Bounds> Parts, bool Falls, bool StandsUp)
{
    /// <summary>Height of the up direction of what has fallen over.</summary>
    private const float k_lying = 0.85f;

    /// <summary>What has more, as large voxel models do, counts as one box.</summary>
    private const int k_mostParts = 16;

    private static readonly Predicate<Collider> s_isSolid = static collider => !collider.IsTrigger && collider.SceneObject.Layer is Layers.StaticObj or Layers.DynamicObj;

    /// <summary>What this hand can set down somewhere: no window, and nothing that both hands hold.</summary>
    /// <param name="parts">To be filled.</param>
    internal static HeldThing? Find(BeaconTrackerEdit? tracker, List<Bounds> parts)
    {
        if (tracker?.GetGrip() is not { } grip || tracker.GetInteractibleBeingEdited() is not { } thing)
            return null;
        parts.Clear();
        thing.SceneObject.AddUnturnedBounds(parts, s_isSolid);
        Vector3 place = thing.Transform.Position;
        for (int i = 0; i < parts.Count; i++)
            parts[i] = parts[i] with { Center = parts[i].Center - place };
        if (parts.Count > k_mostParts)
        {
            Bounds all = parts[0];
            foreach (Bounds part in parts)
                all = all.With(part);
            parts.Clear();
            parts.Add(all);
        }
        // The model of something new has no solid parts, but is put down all the same.
        bool isNew = thing is InteractibleDeployable, falls = isNew || thing.Get<PhysicsComponent>() is not null;
        if (isNew)
            parts.Add(thing.GetMeshBounds(returnBeaconBoundsifEmpty: true));
        bool standsUp = isNew || falls && GameSettings.Instance.GetPlayModeEnabled() && thing.Transform.Up.Y < k_lying;
        return parts.Count > 0 ? new HeldThing(thing.SceneObject, grip, parts, falls, standsUp) : null;
    }

    /// <summary>Around all of it, seen from its place.</summary>
    internal Bounds FindBox(Quaternion rotation)
    {
        Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(rotation);
        Bounds all = Parts[0].Transformed(turn);
        for (int i = 1; i < Parts.Count; i++)
            all = all.With(Parts[i].Transformed(turn));
        return all;
    }

    /// <summary>How far it goes until it touches something; null if it doesn't.</summary>
    /// <param name="margin">On its sides.</param>
    internal float? Cast(Pose from, Vector3 direction, float length, int mask, Predicate<Collider> filter, float margin = 0)
    {
        float? nearest = null;
        var sides = new Vector3(margin, 0, margin);
        for (int i = 0; i < Parts.Count; i++)
            if (SceneObject.World.Physics.BoxCast(new Ray(from.ToWorld(Parts[i].Center), direction), Parts[i].Extents + sides, from.Rotation, nearest ?? length, out RayHit hit, mask, triggers: false, filter))
                nearest = hit.Distance;
        return nearest;
    }
}
