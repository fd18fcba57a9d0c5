namespace Brelun.Placing;

/// <summary>What a thing stands on: its wheels, and the corners of its lowest parts.</summary>
internal static class Footing
{
    /// <summary>
    /// Whether a thing goes on standing with a load on it. As wheels give way, it leans: the higher the load is, the
    /// farther within its feet it has to be.
    /// </summary>
    /// <param name="load">Its middle.</param>
    internal static bool Carries(SceneObject thing, Vector3 load)
    {
        const float unevenness = 0.008f, lean = 0.06f;
        const int directions = 16;
        Quaternion heading = Rotation.LookRotation(thing.Transform.Forward with { Y = 0 });
        List<Bounds> parts = [.. thing.GetAllBelow<Collider>().Where(static part => part is { IsEnabled: true, IsTrigger: false })
            .Select(part => part is SphereCollider ? FootOf(part.WorldBounds) : part.BoundsTurned(load, heading.Inverse()))];
        parts.AddRange(thing.GetAllBelow<WheelCollider>().Where(static wheel => wheel.IsEnabled).Select(wheel => FootOf(wheel.WorldBounds)));
        float lowest = parts.Min(static part => part.Min.Y);
        List<Vector3> feet = [.. parts.Where(part => part.Min.Y < lowest + unevenness).SelectMany(static part => Enumerable.Range(0, 8).Select(part.Corner))];
        return Enumerable.Range(0, directions).Select(static i => Rotation.FromEuler(0, i * 360f / directions, 0).Rotate(Vector3.UnitZ))
            .All(side => feet.Max(foot => Vector3.Dot(foot - load, side)) > lean * (load.Y - lowest));

        // What is round stands on the ground below its middle.
        Bounds FootOf(Bounds part) => new(load + heading.Inverse().Rotate(part.Center - load), part.Extents * Vector3.UnitY);
    }
}
