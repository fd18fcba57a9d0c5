namespace Brelun.Content;

/// <summary>Where pictures go that come together: beside each other on the ground, else in rows on a wall, all in sight and in their order.</summary>
internal static class PictureRows
{
    /// <summary>Metres from foot to top of what counts as a wall where nobody pointed at it.</summary>
    private const float k_wallHeight = 1.5f;

    /// <summary>Metres from the eyes to pictures that hang in the air, where there are no walls: from farther away more of them are seen.</summary>
    private static readonly float[] s_inAir = [2, 3, 4.5f, 6];

    /// <param name="first">What was pointed at.</param>
    internal static DroppedFiles.Place[] Find(World world, DroppedFiles.Place first, int count)
    {
        if (!PicturePlace.IsWall(first.Normal) && FindOnGround(world, first.Point, count) is { } row)
            return row;
        List<PictureBoard> walls = FindWalls(world, first);
        var places = new List<DroppedFiles.Place>();
        while (places.Count < count)
        {
            // What no wall has room for hangs in parts.
            DroppedFiles.Place[]? found = null;
            for (int several = count - places.Count; several > 0 && found is null; several /= 2)
                found = walls.Select(wall => wall.Find(several)).FirstOrDefault(static row => row is not null);
            places.AddRange(found ?? FindInAir(world, count - places.Count) ?? [.. Enumerable.Repeat(first, count - places.Count)]);
        }
        return [.. places];
    }

    private static DroppedFiles.Place[]? FindOnGround(World world, Vector3 ground, int count)
    {
        float side = GameManager.Instance.GetDefaultImageSize(), step = side + PictureBoard.k_gap;
        Quaternion rotation = Rotation.LookRotation((ground - GameUtils.EyePose.Position) with { Y = 0 });
        var size = new Vector3(count * step - PictureBoard.k_gap, side, PictureBoard.k_gap);
        return new PlaceInSight(world, thing: null, size, rotation).FindOn(ground) is { } middle
            ? [.. Enumerable.Range(0, count).Select(i =>
                new DroppedFiles.Place(middle + rotation.Rotate(new Vector3((i - (count - 1) / 2f) * step, -side / 2, 0)), Vector3.UnitY))]
            : null;
    }

    /// <summary>What they can hang on, the nearest first.</summary>
    private static List<PictureBoard> FindWalls(World world, DroppedFiles.Place first)
    {
        var walls = new List<PictureBoard>();
        if (PicturePlace.IsWall(first.Normal))
            walls.Add(new PictureBoard(world, first.Point, first.Normal, isWall: true));
        foreach (RayHit seen in PlaceInSight.LookAround(world).OrderBy(seen => Vector3.Distance(seen.Point, first.Point)))
            if (PicturePlace.IsWall(seen.Normal) && seen.Collider.WorldBounds.Size.Y > k_wallHeight && !walls.Exists(wall => wall.Has(seen.Point, seen.Normal)))
                walls.Add(new PictureBoard(world, seen.Point, seen.Normal, isWall: true));
        return walls;
    }

    private static DroppedFiles.Place[]? FindInAir(World world, int count)
    {
        Pose eyes = GameUtils.EyePose;
        Vector3 ahead = Vector3.Normalize(eyes.Rotation.Rotate(Vector3.UnitZ) with { Y = 0 });
        return s_inAir.Select(way => new PictureBoard(world, eyes.Position + ahead * way, -ahead, isWall: false).Find(count))
            .FirstOrDefault(static rows => rows is not null);
    }
}
