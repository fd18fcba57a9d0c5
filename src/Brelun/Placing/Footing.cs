namespace Brelun.Placing;

/// <summary>What a thing stands on: its wheels, and the corners of its lowest parts. And where on it another one may stand.</summary>
internal static class Footing
{
    /// <summary>Metres that a thing has to have on top on each side of another one, for that to stand beside a third.</summary>
    private const float k_leastBeside = 0.04f;

    /// <summary>Places on top of a thing where another one may stand, the best first. Their heights are to be found.</summary>
    /// <param name="box">Around the solid parts.</param>
    /// <param name="room">How far from its middle the other one doesn't hang over.</param>
    /// <param name="wanted">Where it shall be.</param>
    internal static IEnumerable<Vector3> FindPlaces(SceneObject thing, Bounds box, Vector3 room, Vector3 wanted, Predicate<Collider> isSolid)
    {
        yield return Vector3.Clamp(wanted, box.Center - room, box.Center + room);
        yield return box.Center;
        // Between two ears only that may be free.
        List<Bounds> parts = [];
        thing.AddUnturnedBounds(parts, isSolid);
        Transform place = thing.Transform;
        yield return place.Position + place.Rotation.Rotate(parts.MaxBy(static part => part.Max.Y).Center - place.Position);
        if (MathF.Max(room.X, room.Z) < k_leastBeside)
            yield break;
        foreach (Vector3 side in Enumerable.Range(0, 9).Select(i => box.Center + room * new Vector3(i % 3 - 1, 0, i / 3 - 1))
            .OrderBy(side => ((side - wanted) with { Y = 0 }).Length()))
            yield return side;
    }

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
