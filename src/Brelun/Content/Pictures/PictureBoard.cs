namespace Brelun.Content;

/// <summary>A wall as the user sees it, or a plane in the air, with room for pictures that hang in rows.</summary>
internal sealed class PictureBoard
{
    /// <summary>Metres between pictures.</summary>
    internal const float k_gap = 0.04f;

    /// <summary>So many times as many are in a row as there are rows, where there is room for that.</summary>
    private const float k_rowLength = 3;

    /// <summary>Metres that rows may be nearer to the wanted place to be half or twice as long.</summary>
    private const float k_worthStretching = 0.5f;

    private const int k_mostRows = 9;

    /// <summary>Metres by which the wall may be uneven, and by which what hides a picture is before it.</summary>
    private const float k_uneven = 0.01f;

    private readonly World m_world;
    private readonly Vector3 m_normal;
    private readonly bool m_isWall;

    /// <summary>Looks straight at the board from where the user is.</summary>
    private readonly Pose m_eyes;

    private readonly Vector3 m_wanted;

    /// <summary>How many times as large as usual the pictures are.</summary>
    private readonly float m_growth;

    /// <summary>What hides parts of the board, and pictures that got a place here.</summary>
    private readonly List<Rect> m_taken = [];

    private readonly Rect[] m_windows;

    internal PictureBoard(World world, Vector3 wanted, Vector3 normal, bool isWall, float growth = 1)
    {
        (m_world, m_normal, m_isWall, m_growth) = (world, normal, isWall, growth);
        m_eyes = new Pose(GameUtils.EyePose.Position, PicturePlace.FlatOn(normal));
        m_wanted = m_eyes.ToLocal(wanted);
        m_windows = [.. WindowsInView.FindBodies(world).Select(BoxOf).Where(IsAhead).Select(AreaOf)];
        m_taken.AddRange(WindowsInView.FindThings(world).Select(BoxOf).Where(IsAhead).Select(AreaOf));
        m_taken.AddRange(world.FindAll<BoxCollider>().Where(static part => (Layers.k_room >> part.SceneObject.Layer & 1) != 0).Select(BoxOf)
            .Where(box => IsAhead(box) && box.Min.Z < m_wanted.Z - k_uneven)
            .Select(box => AreaOf(Bounds.FromMinMax(box.Min, box.Max with { Z = MathF.Min(box.Max.Z, m_wanted.Z) }))));

        static bool IsAhead(Bounds box) => box.Max.Z > 0;
    }

    /// <summary>Where on a board there may be pictures: where the user sees them, also behind windows, which go, or where they are seen by who looks up.</summary>
    internal enum Reach
    {
        InSight,
        BehindWindows,
        LookingUp,
    }

    /// <summary>The view of the user when he looks straight ahead.</summary>
    internal static Quaternion LevelView => Rotation.LookRotation(GameUtils.EyePose.Rotation.Rotate(Vector3.UnitZ) with { Y = 0 });

    private float Side => m_growth * GameManager.Instance.GetDefaultImageSize();

    /// <summary>Whether a place on a wall belongs to this one.</summary>
    internal bool Has(Vector3 place, Vector3 normal) =>
        Vector3.Dot(normal, m_normal) > 0.99f && MathF.Abs(m_eyes.ToLocal(place).Z - m_wanted.Z) < k_uneven;

    /// <summary>Finds a place for each, row by row, with nothing before them and as near to the wanted place as others leave room; null if they leave none.</summary>
    internal DroppedFiles.Place[]? Find(int count, Reach reach)
    {
        var plan = new Plan(FindArea(reach == Reach.LookingUp ? LevelView : GameUtils.EyePose.Rotation), k_gap);
        foreach (Rect taken in reach == Reach.InSight ? m_taken.Concat(m_windows) : m_taken)
            plan.Take(taken);
        float step = Side + k_gap, least = float.MaxValue;
        var wanted = new Vector2(m_wanted.X, m_wanted.Y);
        (Vector2 Corner, int Columns)? best = null;
        for (int rows = 1; rows <= Math.Min(count, k_mostRows); rows++)
        {
            int columns = (count + rows - 1) / rows;
            float stretched = k_worthStretching * MathF.Abs(MathF.Log2(columns / (k_rowLength * rows)));
            Vector2 size = new Vector2(columns, rows) * step - new Vector2(k_gap), toCorner = new Vector2(Side - size.X, size.Y - Side) / 2;
            if (stretched < least && plan.FindNearest(size, wanted, default, MeasureTo, IsSeen) is { } middle && MeasureTo(middle) is var way && way < least)
                (best, least) = ((middle + toCorner, columns), way);

            float MeasureTo(Vector2 place) => Vector2.Distance(place, wanted) + stretched;
            bool IsSeen(Vector2 place) => PlacesFrom(place + toCorner, columns).All(IsFree);
        }
        if (best is not { } found)
            return null;
        Vector3[] places = [.. PlacesFrom(found.Corner, found.Columns)];
        foreach (Vector3 place in places)
            if (m_eyes.ToLocal(place) is var seen)
                m_taken.Add(Rect.Around(new Vector2(seen.X, seen.Y), new Vector2(Side)));
        // What hangs in the air stays there, as if it stood on something.
        return Array.ConvertAll(places, place => new DroppedFiles.Place(place, m_isWall ? m_normal : Vector3.UnitY, m_growth));

        IEnumerable<Vector3> PlacesFrom(Vector2 corner, int columns) => Enumerable.Range(0, count)
            .Select(i => m_eyes.ToWorld(new Vector3(corner + new Vector2(i % columns, -(i / columns)) * step, m_wanted.Z)));
    }

    /// <summary>Whether nothing is before a picture there, and the wall behind all of it.</summary>
    private bool IsFree(Vector3 place)
    {
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = place + m_eyes.Rotation.Rotate(new Vector3((i % 2 - 0.5f) * Side, (i / 2 - 0.5f) * Side, 0));
            if (!SightLine.IsClear(m_world, m_eyes.Position, corner + m_normal * k_uneven)
                || m_isWall && !m_world.Physics.Raycast(new Ray(corner + m_normal * k_uneven, -m_normal), 2 * k_uneven, out _, Layers.k_room, triggers: false))
                return false;
        }
        return true;
    }

    private Rect AreaOf(Bounds box)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaSeenFrom(Pose.Identity, box, m_wanted.Z);
        return Rect.Between(least, most);
    }

    private Bounds BoxOf(BoxCollider part)
    {
        Bounds box = part.BoundsTurned(m_eyes.Position, m_eyes.Rotation.Inverse());
        return box with { Center = box.Center - m_eyes.Position };
    }

    /// <summary>What is seen of the board by who looks there, without corners that only one side of the picture has.</summary>
    private Rect FindArea(Quaternion view)
    {
        const float nearest = 0.1f;
        Vector2 half = WindowsInView.HalfPicture;
        Quaternion turn = m_eyes.Rotation.Inverse() * view;
        Vector2 lowLeft = Corner(-1, -1), highLeft = Corner(-1, 1), lowRight = Corner(1, -1), highRight = Corner(1, 1);
        return Rect.Between(new Vector2(MathF.Max(lowLeft.X, highLeft.X), MathF.Max(lowLeft.Y, lowRight.Y)),
            new Vector2(MathF.Min(lowRight.X, highRight.X), MathF.Min(highLeft.Y, highRight.Y)));

        Vector2 Corner(float x, float y)
        {
            Vector3 way = turn.Rotate(new Vector3(half * new Vector2(x, y), 1));
            return new Vector2(way.X, way.Y) * (m_wanted.Z / MathF.Max(way.Z, nearest));
        }
    }
}
