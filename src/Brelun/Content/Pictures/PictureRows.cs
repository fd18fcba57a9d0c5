using Reach = Brelun.Content.PictureBoard.Reach;

namespace Brelun.Content;

/// <summary>Where pictures go that come together: beside each other on the ground, else in rows on a wall, all in sight and in their order.</summary>
internal static class PictureRows
{
    /// <summary>Metres that a wall is high and wide at least where nobody pointed at it.</summary>
    private const float k_smallestWall = 1.5f;

    /// <summary>Metres from the eyes to pictures that hang in the air, where there are no walls: from farther away more of them are seen.</summary>
    private static readonly float[] s_inAir = [2, 3, 4.5f, 6];

    /// <param name="first">What was pointed at.</param>
    internal static DroppedFiles.Place[] Find(World world, DroppedFiles.Place first, int count)
    {
        if (!PicturePlace.IsWall(first.Normal) && FindOnGround(world, first.Point, count, first.Growth) is { } row)
            return row;
        for (float growth = PicturePlace.k_mostEnlarged; growth > 1; growth /= PicturePlace.k_shrinking)
            if (FindOnWalls(FindWalls(world, first, growth), count, Reach.InSight, count) is { } large)
                return large;
        List<PictureBoard> walls = FindWalls(world, first, 1);
        var places = new List<DroppedFiles.Place>();
        while (places.Count < count)
        {
            int rest = count - places.Count;
            // A few here and there would be no rows: rather they hang behind a window.
            places.AddRange(FindOnWalls(walls, rest, Reach.InSight, (count + 3) / 4) ?? FindOnWalls(walls, rest, Reach.BehindWindows)
                ?? FindOnWalls(walls, rest, Reach.LookingUp) ?? FindInAir(world, rest) ?? [.. Enumerable.Repeat(first, rest)]);
        }
        if (!places.Exists(static place => GameCamera.main.HasInPicture(place.Point)))
            FloatingTextManager.Instance.Display("The pictures hang higher up:<br>look there");
        return [.. places];
    }

    /// <summary>Finds places for all of them, or for as large a part as one wall has room for.</summary>
    private static DroppedFiles.Place[]? FindOnWalls(List<PictureBoard> walls, int count, Reach reach, int least = 1)
    {
        DroppedFiles.Place[]? found = null;
        for (int several = count; several >= Math.Min(least, count) && several > 0 && found is null; several /= 2)
            found = walls.Select(wall => wall.Find(several, reach)).FirstOrDefault(static rows => rows is not null);
        return found;
    }

    /// <param name="growth">How many times as large as usual they are at the most.</param>
    private static DroppedFiles.Place[]? FindOnGround(World world, Vector3 ground, int count, float growth)
    {
        float side = growth * GameManager.Instance.GetDefaultImageSize(), gap = growth * PictureBoard.k_gap, step = side + gap;
        Quaternion rotation = Rotation.LookRotation((ground - GameUtils.EyePose.Position) with { Y = 0 });
        var size = new Vector3(count * step - gap, side, gap);
        return new PlaceInSight(world, thing: null, size, rotation).FindOn(ground) is { } middle
            ? [.. Enumerable.Range(0, count).Select(i =>
                new DroppedFiles.Place(middle + rotation.Rotate(new Vector3((i - (count - 1) / 2f) * step, -side / 2, 0)), Vector3.UnitY, growth))]
            : growth > 1 ? FindOnGround(world, ground, count, MathF.Max(growth / PicturePlace.k_shrinking, 1)) : null;
    }

    /// <summary>What they can hang on, the nearest first.</summary>
    /// <param name="growth">How many times as large as usual they are at the most.</param>
    private static List<PictureBoard> FindWalls(World world, DroppedFiles.Place first, float growth)
    {
        var walls = new List<PictureBoard>();
        if (PicturePlace.IsWall(first.Normal))
            walls.Add(new PictureBoard(world, first.Point, first.Normal, isWall: true, GrowthAt(first.Point)));
        foreach (RayHit seen in PlaceInSight.LookAround(world, GameUtils.EyePose.Rotation).Concat(PlaceInSight.LookAround(world, PictureBoard.LevelView))
            .OrderBy(seen => Vector3.Distance(seen.Point, first.Point)))
            if (PicturePlace.IsWall(seen.Normal) && IsLarge(seen.Collider.WorldBounds.Size) && !walls.Exists(wall => wall.Has(seen.Point, seen.Normal)))
                walls.Add(new PictureBoard(world, seen.Point, seen.Normal, isWall: true, GrowthAt(seen.Point)));
        return walls;

        float GrowthAt(Vector3 wall) => MathF.Min(PicturePlace.GrowthAt(wall), growth);

        static bool IsLarge(Vector3 size) => MathF.Min(size.Y, MathF.Max(size.X, size.Z)) > k_smallestWall;
    }

    private static DroppedFiles.Place[]? FindInAir(World world, int count)
    {
        Vector3 eyes = GameUtils.EyePose.Position, ahead = PictureBoard.LevelView.Rotate(Vector3.UnitZ);
        PictureBoard[] boards = [.. s_inAir.Select(way => new PictureBoard(world, eyes + ahead * way, -ahead, isWall: false))];
        return Enum.GetValues<Reach>().SelectMany(reach => boards.Select(board => board.Find(count, reach))).FirstOrDefault(static rows => rows is not null);
    }
}
