namespace Brelun.Content;

/// <summary>Where pictures go that come together: beside each other on the ground, else in rows on a wall, all in sight and in their order.</summary>
internal static class PictureRows
{
    /// <summary>Metres from foot to top of what counts as a wall where nobody pointed at it.</summary>
    private const float k_wallHeight = 1.5f;

    /// <summary>Metres from the eyes to pictures that hang in the air, where there are no walls.</summary>
    private const float k_inAir = 2;

    /// <param name="first">What was pointed at.</param>
    internal static DroppedFiles.Place[] Find(World world, DroppedFiles.Place first, int count)
    {
        if (!PicturePlace.IsWall(first.Normal) && FindOnGround(world, first.Point, count) is { } row)
            return row;
        List<PictureBoard> boards = FindBoards(world, first);
        var places = new List<DroppedFiles.Place>();
        Hang(count);
        return [.. places];

        // What no board has room for hangs in two parts.
        void Hang(int several)
        {
            foreach (PictureBoard board in boards)
                if (board.Find(several) is { } found)
                {
                    places.AddRange(found.Select(place => new DroppedFiles.Place(place, board.Normal)));
                    return;
                }
            if (several == 1)
            {
                places.Add(first);
                return;
            }
            Hang((several + 1) / 2);
            Hang(several / 2);
        }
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
    private static List<PictureBoard> FindBoards(World world, DroppedFiles.Place first)
    {
        var boards = new List<PictureBoard>();
        if (PicturePlace.IsWall(first.Normal))
            boards.Add(new PictureBoard(world, first.Point, first.Normal, isWall: true));
        foreach (RayHit seen in PlaceInSight.LookAround(world).OrderBy(seen => Vector3.Distance(seen.Point, first.Point)))
            if (PicturePlace.IsWall(seen.Normal) && seen.Collider.WorldBounds.Size.Y > k_wallHeight && !boards.Exists(board => board.Has(seen.Point, seen.Normal)))
                boards.Add(new PictureBoard(world, seen.Point, seen.Normal, isWall: true));
        Pose eyes = GameUtils.EyePose;
        Vector3 ahead = Vector3.Normalize(eyes.Rotation.Rotate(Vector3.UnitZ) with { Y = 0 });
        boards.Add(new PictureBoard(world, eyes.Position + ahead * k_inAir, -ahead, isWall: false));
        return boards;
    }
}
