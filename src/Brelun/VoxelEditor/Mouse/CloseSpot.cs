namespace Brelun.VoxelEditor;

/// <summary>From where one sees a small model large and free, beside its panel and the keys.</summary>
/// <param name="home">From where its user came: he stays on that side of it.</param>
internal sealed class CloseSpot(BoxCollider model, SceneObject panel, Vector3 home)
{
    /// <summary>Part of the free room in the picture that the model's longest side fills.</summary>
    private const float k_filled = 0.7f;

    private const float k_nearestView = 0.4f;

    /// <summary>Metres before and behind the panel that must be free of things: thin wings would reach through it.</summary>
    private const float k_aroundPanel = 0.01f;

    /// <summary>Of its longest side. What is thinner is a painting.</summary>
    private const float k_thinnest = 0.05f;

    /// <summary>What is tried: distances, in parts of the nearest one, and degrees round the model and down to it.</summary>
    private static readonly float[] s_distances = [1, 1.2f, 1.45f, 1.75f, 2.1f, 2.5f], s_turns = [0, 20, -20, 40, -40, 60, -60, 80, -80], s_tilts = [24, 38, 52];

    /// <summary>A painting is looked at from its front.</summary>
    private static readonly float[] s_tiltsToPainting = [0, 12, 24];

    /// <summary>Part of the way to the model that a move must save to be worth it, unless so much less is hidden afterwards.</summary>
    private const float k_leastWay = 0.3f, k_forMove = 0.4f;

    /// <summary>Each is as bad as clutter of the model's own size: degrees round it or a painting, and a way so many times the nearest one.</summary>
    private const float k_mostDegrees = 40, k_mostToPainting = 20, k_farthestView = 2.2f;

    /// <summary>So much worse is what stands before the model than behind it.</summary>
    private const float k_before = 2;

    /// <summary>Part of the model that may be unseen.</summary>
    private const float k_unseen = 0.001f;

    private readonly World m_world = model.World;
    private readonly Pose m_head = model.World.Xr.Rig.Head;
    private readonly Vector3 m_middle = model.Transform.ToWorldPoint(model.Center), m_drawn = FindDrawn(model);
    private readonly Rect m_picture = WindowsInView.Picture;
    private readonly Rect[] m_taken = [WindowsInView.AreaOf(panel), .. UIBeforeCamera.FindAreas(model.World)];
    private readonly BoxCollider[] m_others = FindOthers(model);

    /// <summary>The boxes of other things, of a large scene those of the nearest.</summary>
    private static BoxCollider[] FindOthers(BoxCollider model)
    {
        const int most = 40;
        Vector3 middle = model.WorldBounds.Center;
        return [.. Beacon.FindColliders(model.World, except: model.SceneObject.GetAbove<Interactible>()?.GetBeacon())
            .OrderBy(other => Vector3.DistanceSquared(other.WorldBounds.Center, middle)).Take(most)];
    }

    /// <summary>The middle of what is drawn in the model: it may be small or flat in its box. With nothing drawn, the middle of the box.</summary>
    private static Vector3 FindDrawn(BoxCollider model)
    {
        Bounds drawn = GameUtils.GetBounds(model.SceneObject.Parent!.Transform, useOnlyRenderables: true);
        return drawn.Extents == Vector3.Zero ? model.Transform.ToWorldPoint(model.Center) : drawn.Center;
    }

    /// <summary>Null where no place is better than that of the eyes.</summary>
    internal Pose? Find()
    {
        Vector3 size = model.Size * model.Transform.WorldScale, front = model.Transform.Forward, way = m_middle - home;
        float largest = MathF.Max(size.Y, MathF.Max(size.X, size.Z));
        bool isPainting = size.Z < largest * k_thinnest && model.Transform.Up.Y > 0.9f;
        if (isPainting)
            way = front * MathF.Sign(Vector3.Dot(front, way));
        float heading = MathF.Atan2(way.X, way.Z) * Scalar.k_radToDeg;
        (float[] tilts, float mostDegrees) = isPainting ? (s_tiltsToPainting, k_mostToPainting) : (s_tilts, k_mostDegrees);
        Rect free = FindLargestRoom();
        var seenAt = new Vector3(free.X + free.Width / 2, free.Y + free.Height / 2, 1);
        float nearest = MathF.Max(largest / (k_filled * MathF.Min(free.Width, free.Height)) + size.Z / 2, k_nearestView);
        // One that reaches out of the picture or stands behind something is worth any move.
        bool mayStay = IsInSight && nearest > Vector3.Distance(m_middle, m_head.Position) * (1 - k_leastWay);
        float most = mayStay ? Judge(m_head, 0) - k_forMove : float.MaxValue;
        return (from distance in s_distances
                from turn in s_turns
                from tilt in tilts
                let place = FindEyes(nearest * distance, turn, tilt)
                let badness = Judge(place, MathF.Abs(turn) + tilt - tilts[0])
                where badness < most
                orderby badness
                where IsFree(place)
                select (Pose?)place).FirstOrDefault();

        float Judge(Pose eyes, float degrees) =>
            FindClutter(eyes) + Square(Square(degrees / mostDegrees)) + Square(Vector3.Distance(eyes.Position, m_middle) / (nearest * k_farthestView));

        static float Square(float x) => x * x;

        Pose FindEyes(float depth, float turn, float tilt)
        {
            // The edges of a painting stay upright.
            float lower = isPainting ? 0 : MathF.Atan(seenAt.Y) * Scalar.k_radToDeg;
            Quaternion rotation = Rotation.FromEuler(tilt + lower, heading + turn, 0);
            return new Pose(m_middle - rotation.Rotate(seenAt * depth), rotation);
        }
    }

    /// <summary>Where the largest square fits into the picture that nothing covers.</summary>
    private Rect FindLargestRoom()
    {
        // What only touches shares nothing, but for rounding.
        const float nothing = 1e-5f;
        float[] columns = [m_picture.X, m_picture.MaxX, .. m_taken.SelectMany(static area => new[] { area.X, area.MaxX })];
        float[] rows = [m_picture.Y, m_picture.MaxY, .. m_taken.SelectMany(static area => new[] { area.Y, area.MaxY })];
        return (from left in columns
                from right in columns
                where left < right && left >= m_picture.X && right <= m_picture.MaxX
                from low in rows
                from high in rows
                where low < high && low >= m_picture.Y && high <= m_picture.MaxY
                let room = Rect.Between(new Vector2(left, low), new Vector2(right, high))
                where m_taken.All(area => area.SharedWith(room) < nothing)
                orderby MathF.Min(room.Width, room.Height) descending, room.Surface descending
                select room).FirstOrDefault(m_picture);
    }

    private bool IsInSight => FindUnseen(m_head) < k_unseen && SightLine.IsClear(m_world, m_head.Position, m_drawn, IsOther);

    /// <summary>The part of the model that is cut off or behind windows.</summary>
    private float FindUnseen(in Pose eyes)
    {
        Rect own = WindowsInView.AreaSeenFrom(eyes, model);
        return 1 - (own.SharedWith(m_picture) - m_taken.Sum(own.SharedWith)) / own.Surface;
    }

    /// <summary>Nothing stands before model or panel, or reaches through that.</summary>
    private bool IsFree(Pose eyes)
    {
        Rect room = UIWindowBody.RoomOf(panel);
        Vector3 half = new(room.Width / 2, room.Height / 2, k_aroundPanel), middle = new(room.X + half.X, room.Y + half.Y, 0);
        Pose there = eyes.ToWorld(m_head.ToLocal(new Pose(panel.Transform.Position, panel.Transform.Rotation)));
        return SightLine.IsClear(m_world, eyes.Position, m_middle) && SightLine.IsClear(m_world, eyes.Position, m_drawn, IsOther)
            && Enumerable.Range(0, 9).All(i => SightLine.IsClear(m_world, eyes.Position, there.ToWorld(middle + half * new Vector3(i % 3 - 1, i / 3 - 1, 0))))
            && SightLine.IsFree(m_world, there.ToWorld(middle), half, there.Rotation);
    }

    private bool IsOther(Collider collider) => !collider.SceneObject.IsBelow(model.SceneObject.Parent!);

    /// <summary>What of the model and of other things is hidden or cut off, and what lies before or behind the model, in parts of its own area.</summary>
    private float FindClutter(Pose eyes)
    {
        Rect own = WindowsInView.AreaSeenFrom(eyes, model);
        float distance = eyes.ToLocal(m_middle).Z, size = own.Surface, clutter = WindowsInView.k_rather * size * FindUnseen(eyes);
        foreach (BoxCollider other in m_others)
        {
            float depth = eyes.ToLocal(other.WorldBounds.Center).Z;
            if (depth <= 0)
                continue;
            Rect area = WindowsInView.AreaSeenFrom(eyes, other);
            float inside = area.SharedWith(m_picture), cut = MathF.Min(inside, area.Surface - inside);
            // What is beside the eyes seems larger than all.
            clutter += MathF.Min(m_taken.Sum(area.SharedWith) + cut, size) + area.SharedWith(own) * (depth < distance ? k_before : 1);
        }
        return clutter / size;
    }
}
