using Platform.Physics;

namespace Desktop.Input;

/// <summary>A thing in a hand.</summary>
/// <param name="Grip">Where the hand has it, in the frame of its pointer.</param>
/// <param name="Parts">Boxes around its solid parts, in its own frame.</param>
/// <param name="Falls">When it is let go.</param>
/// <param name="StandsUp">It is not on its feet, and whoever takes it wants it there.</param>
public readonly record struct HeldThing(SceneObject SceneObject, Pose Grip, IReadOnlyList<Bounds> Parts, bool Falls, bool StandsUp)
{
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
