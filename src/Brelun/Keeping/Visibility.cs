namespace Brelun.Keeping;

/// <summary>How people see a thing on the stage: where, and how large. What somebody else hides from them doesn't replace what they had.</summary>
/// <param name="Place">Its middle, in metres on the stage.</param>
/// <param name="Top">Metres above the floor.</param>
/// <param name="Size">Metres.</param>
/// <param name="IsLoose">It rolls or drives, by itself or with its group.</param>
internal readonly record struct Visibility(Vector3 Place, float Top, float Size, bool IsLoose)
{
    /// <summary>Metres that somebody still sees from one metre away, and how many times smaller or larger than before a thing looks that is lost.</summary>
    private const float k_smallest = 0.002f, k_mostShrinking = 10, k_mostGrowth = 100;

    /// <summary>Metres by which what lies on the floor may sink in.</summary>
    private const float k_deep = 0.01f;

    /// <summary>Metres that loose things may roll or be driven.</summary>
    private const float k_farthestDrive = 100;

    /// <summary>How a thing is seen now; null if nothing can be seen of it yet.</summary>
    internal static Visibility? Of(int view)
    {
        if (NetManager.Instance.FindNetviewById(view)?.Get<Interactible>() is not { } thing || thing.GetBeacon() is not { } beacon)
            return null;
        Bounds box = beacon.WorldBounds;
        Vector3 size = thing.GetBoundingBoxSize();
        // Of its largest face: a line without height is as hard to see as a dot.
        float area = MathF.Max(size.X * size.Y, MathF.Max(size.Y * size.Z, size.Z * size.X));
        if (area == 0)
            return null;
        Vector3 place = GameUtils.WorldToStagePoint(box.Center);
        return new Visibility(place, place.Y + box.Extents.Y, MathF.Sqrt(area), RollsOrDrives(thing.Get<NetworkObject>()));
    }

    private static bool RollsOrDrives(NetworkObject? thing) => thing is not (null or Stage)
        && (thing.Get<Interactible>() is { MovesFreely: true } || thing.Get<InputSocket>() is not null || RollsOrDrives(thing.GetParent()));

    /// <summary>Whether nobody who looks from where the thing was sees it any more.</summary>
    internal bool IsLost(Visibility before)
    {
        if (Top < -k_deep && before.Top >= -k_deep)
            return true;
        float way = Vector3.Distance(Place, before.Place);
        if (IsLoose && before.IsLoose && way < k_farthestDrive)
            way = 0;
        float looks = Size / MathF.Max(1, way);
        return looks < MathF.Min(k_smallest, before.Size / k_mostShrinking) || Size > before.Size * k_mostGrowth;
    }
}
