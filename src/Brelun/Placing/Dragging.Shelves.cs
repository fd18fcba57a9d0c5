namespace Brelun.Placing;

/// <summary>Seats of a sofa and boards of a shelf are narrow: who points at their edge, back or books means them.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres from a board to the next one above it at most.</summary>
    private const float k_highestRoof = 0.5f;

    /// <summary>Metres from the top of a sofa's back to where its seat is before all of that.</summary>
    private const float k_thickestBack = 0.35f;

    /// <summary>Metres above a board from where it is measured, and from there to below it.</summary>
    private const float k_aboveBoard = 0.01f, k_thickness = 0.04f;

    /// <summary>Part of another thing that a picture hides on a shelf while another board is free.</summary>
    private const float k_mayHide = 0.25f;

    /// <summary>The mouse points into a shelf, before which no picture hangs.</summary>
    private bool m_isAtShelf;

    /// <summary>How high a picture may be on the wall or the board of a shelf at which the mouse points; null elsewhere.</summary>
    private float? m_roof;

    /// <summary>The seat or board at whose edge, back or books the mouse points.</summary>
    private Vector3? FindGroundBefore(in HandInput input, HeldThing held, RayHit side)
    {
        const float edge = 0.04f, thin = 0.03f, lowest = 0.2f, front = 0.4f;
        PhysicsSpace space = input.World.Physics;
        Vector3 eye = input.Aim.Ray.Origin, half = held.FindBox().Extents;
        // A picture is made to fit.
        (float height, float depth) = held.IsFlat ? (lowest, thin) : (MathF.Max(2 * half.Y + k_aboveBoard, lowest), MathF.Max(MathF.Min(half.X, half.Z), edge));
        // The top of a back is narrow, and the seat is before all of it.
        Vector3 ahead = side.Normal.Y > k_level ? Vector3.Normalize((eye - side.Point) with { Y = 0 }) * k_thickestBack : side.Normal * (k_aboveBoard + depth);
        Vector3 beside = Vector3.Cross(side.Normal, Vector3.UnitY) * (2 * edge);
        Vector3 over = side.Point - side.Normal * k_aboveBoard;
        return FindBelow(over + Vector3.UnitY * edge, edge) ?? FindSeat()
            ?? FindBeforeBack(FindBelow(side.Point + ahead, k_highestRoof) ?? FindBelow(side.Point + ahead / 2, k_highestRoof)
                ?? FindInside(side.Point + beside) ?? FindInside(side.Point - beside));

        // A seat is above its whole front, and a flowerpot is none, nor is the board above a box.
        Vector3? FindSeat() => !Meets(side.Point + side.Normal * k_aboveBoard, Vector3.UnitY, front, out _)
            && FindBelow(side.Point + Vector3.UnitY * front - side.Normal * k_thickestBack, front) is not null
            ? FindBelow(over + Vector3.UnitY * front, front) : null;

        // Nothing stands on the back above a seat.
        Vector3? FindBeforeBack(Vector3? ground) => ground is { } top ? FindSeatBefore(space, top) ?? top : null;

        // Who points at the narrow front of a side of the shelf means the board beside it.
        Vector3? FindInside(Vector3 open) =>
            Meets(open + side.Normal * k_aboveBoard, -side.Normal, edge + k_aboveBoard, out _) ? null : FindBelow(open - side.Normal * edge, k_highestRoof);

        // On top of the books there is no room, and on a low board none for a tall thing: it comes to the next one.
        Vector3? FindBelow(Vector3 from, float depth)
        {
            while (Meets(from, -Vector3.UnitY, depth, out RayHit ground) && ground.Normal.Y > k_level && ground.SceneObject.Layer != Layers.Floor)
            {
                float? roof = FindRoof(space, ground.Point)?.Distance;
                if (roof is null && Steepness(ground.Point) > k_flattest)
                    return ground.Point;
                if (roof > height)
                    return FindFront(ground.Point);
                (from, depth) = (ground.Point - Vector3.UnitY * k_thickness, k_highestRoof);
            }
            return null;
        }

        // Farther back a high board would hide it, and books and vases stand there.
        Vector3 FindFront(Vector3 place)
        {
            Vector3 ahead = Vector3.Normalize((eye - place) with { Y = 0 }), above = place + Vector3.UnitY * k_aboveBoard;
            float end = Scalar.FindLast(0, k_highestRoof, halvings: 6, way => Meets(above + ahead * way, -Vector3.UnitY, 2 * k_aboveBoard, out _));
            return place + ahead * MathF.Max(end - depth - k_aboveBoard, 0);
        }

        float Steepness(Vector3 place) => Vector3.Normalize(eye - place).Y;
        bool Meets(Vector3 from, Vector3 direction, float length, out RayHit hit) => MeetsRoom(space, from, direction, length, out hit);
    }

    /// <summary>Whether a thing stands before a shelf rather than on a board.</summary>
    private static bool IsTooDeep(Vector3 size)
    {
        const float deepest = 0.33f;
        return MathF.Min(size.X, size.Z) > deepest;
    }

    /// <summary>The floor before a shelf at whose books the mouse points; null elsewhere.</summary>
    private static Vector3? FindFloorBeforeShelf(PhysicsSpace space, in RayHit books)
    {
        const float deep = 0.45f, high = 2;
        return MathF.Abs(books.Normal.Y) < k_steepest && MeetsRoom(space, books.Point + books.Normal * k_aboveBoard, -Vector3.UnitY, k_highestRoof, out RayHit board)
            && FindRoof(space, board.Point) is not null && MeetsRoom(space, books.Point + books.Normal * deep, -Vector3.UnitY, high, out RayHit floor)
            && floor.SceneObject.Layer == Layers.Floor ? floor.Point : null;
    }

    /// <summary>Whether a toy would stand on the narrow top of a sofa's back.</summary>
    private static bool IsOnBack(in HeldThing held, Vector3 place) =>
        held is { Falls: true, IsNew: false } && FindSeatBefore(held.SceneObject.World.Physics, place + held.ToFoot) is not null;

    /// <summary>Whether ground is as narrow as the arm of a sofa, with nothing beside it at the same height.</summary>
    private static bool IsOnArm(PhysicsSpace space, Vector3 foot)
    {
        const float wide = 0.2f, lower = 0.04f;
        return MeetsRoom(space, foot + Vector3.UnitY * k_aboveBoard, -Vector3.UnitY, 2 * k_aboveBoard, out RayHit top) && top.SceneObject.Layer != Layers.Floor
            && !GoesOn(wide) && !GoesOn(-wide);

        bool GoesOn(float side) => MeetsRoom(space, foot + new Vector3(side, lower, 0), -Vector3.UnitY, 2 * lower, out _);
    }

    /// <summary>The seat before the narrow top of a sofa's back; null for all other ground.</summary>
    private static Vector3? FindSeatBefore(PhysicsSpace space, Vector3 top)
    {
        const float lowest = 0.2f;
        Vector3 ahead = Vector3.Normalize((GameCamera.main.Transform.Position - top) with { Y = 0 }) * k_thickestBack;
        return MeetsRoom(space, top + Vector3.UnitY * k_aboveBoard, -Vector3.UnitY, 2 * k_aboveBoard, out _)
            && MeetsRoom(space, top + ahead, -Vector3.UnitY, k_highestRoof, out RayHit seat) && seat.SceneObject.Layer != Layers.Floor
            && seat.Point.Y < top.Y - lowest ? seat.Point : null;
    }

    /// <summary>
    /// Where a picture stands on the board of a shelf at which the mouse points, or at its edge or books: before those, and as large as it has room there.
    /// Where others leave it none it comes to another board.
    /// </summary>
    private (HeldThing There, Landing? Landing)? FindLandingOnBoard(HandInput input, HeldThing held, bool isPassing)
    {
        const float deepest = 0.55f, mostOutside = 0.05f;
        (m_roof, m_isAtShelf) = (null, false);
        PhysicsSpace space = input.World.Physics;
        // What stands on the board is no hindrance, but what is seen before the shelf.
        if (isPassing || m_sizedFor == 0 || m_isLifted || m_companionDepth is not null
            || !space.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit pointed, Layers.k_room, triggers: false)
            || Sight.Meets(input.World, input.Aim.Ray, pointed.Distance - deepest, out _, Aim.AtOthersThan(held.SceneObject), Layers.k_things)
            || FindGroundBefore(input, held, pointed) is not { } first)
            return null;
        (HeldThing, Landing?)? found = null;
        foreach ((Vector3 place, float height) in FindBoards(space, first))
        {
            m_isAtShelf = true;
            float least = k_cutOff;
            foreach (float part in Crowding.s_sizes)
            {
                if (FindLandingBelow(input, held, place, part * height) is not { } landing)
                    continue;
                float outside = landing.There.FindWhatItHides()(landing.Place) > k_mayHide ? 1 : landing.There.FindPartOutside(landing.Place);
                // Only where there are others on all boards it stands before one of them.
                if (found is null || outside < least)
                    (found, m_roof, least) = ((landing.There, landing.Landing), part * height, MathF.Min(outside, least));
                if (outside < mostOutside)
                    return found;
            }
            if (least < k_cutOff)
                return found;
        }
        return found;
    }

    /// <summary>A board and how high a picture may be on it; then those below, and those above.</summary>
    private static IEnumerable<(Vector3 Place, float Height)> FindBoards(PhysicsSpace space, Vector3 first)
    {
        for (Vector3? board = first; board is { } place && FindRoof(space, place) is { } roof; board = FindTop(place - Vector3.UnitY * k_thickness, k_highestRoof))
            yield return (place, roof.Distance - k_aboveBoard);
        for (Vector3? board = FindNext(first); board is { } place && FindRoof(space, place) is { } roof; board = FindNext(place))
            yield return (place, roof.Distance - k_aboveBoard);

        Vector3? FindNext(Vector3 board) => FindRoof(space, board) is { } next ? FindTop(next.Point + Vector3.UnitY * k_thickness, k_thickness) : null;
        Vector3? FindTop(Vector3 above, float depth) =>
            MeetsRoom(space, above, -Vector3.UnitY, depth, out RayHit top) && top.SceneObject.Layer != Layers.Floor ? top.Point : null;
    }

    /// <summary>The next board above one, if there is any.</summary>
    internal static RayHit? FindRoof(PhysicsSpace space, Vector3 board) =>
        MeetsRoom(space, board + Vector3.UnitY * k_aboveBoard, Vector3.UnitY, k_highestRoof, out RayHit roof) ? roof : null;

    /// <summary>Where and how large a picture stands on a board; null where it has no room.</summary>
    /// <param name="height">That it may have there.</param>
    private (HeldThing There, Vector3 Place, Landing Landing)? FindLandingBelow(in HandInput input, HeldThing held, Vector3 board, float height)
    {
        Vector3 ahead = Vector3.Normalize(input.Aim.Ray.Direction with { Y = 0 }), above = board + Vector3.UnitY * k_aboveBoard;
        Vector3 back = MeetsRoom(input.World.Physics, above, ahead, k_highestRoof, out RayHit behind) ? behind.Normal : -ahead;
        // However large it is on its way, it will be as large as it can there.
        float growth = FindSizeOnGround(held, Vector3.Dot(board + Vector3.UnitY * (height / 2) - input.Head.Position, input.Head.Forward)) / m_shrunk;
        HeldThing fitting = (m_isTurned ? held : TurnedFlat(held, back)).Scaled(MathF.Min(height / held.Parts[0].Size.Y, growth));
        Vector3 aside = FindWayFromCorners(input, fitting, board + Vector3.UnitY * (height / 2), back) with { Y = 0 };
        if (FindPlaceBeyond(input, fitting, board + aside, near: null) is not { } place || MathF.Abs(place.Y + fitting.ToFoot.Y - board.Y) > k_aboveBoard)
            return null;
        (float depth, Vector3 shift) = LocateFrom(input, fitting, place);
        return (fitting, place, new Landing(depth, IsGround: true, shift, back));
    }

    internal static bool MeetsRoom(PhysicsSpace space, Vector3 from, Vector3 direction, float length, out RayHit hit) =>
        space.Raycast(new Ray(from, direction), length, out hit, Layers.k_room, triggers: false);
}
