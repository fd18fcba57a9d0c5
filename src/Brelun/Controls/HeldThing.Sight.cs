namespace Brelun.Controls;

/// <summary>What one would see of the thing at a place, and of others there.</summary>
internal readonly partial record struct HeldThing
{
    /// <summary>Part of the way from its middle to each corner of the box: near those there is little of most things.</summary>
    internal const float k_body = 0.7f;

    /// <summary>The same for what it hides of others.</summary>
    private const float k_outline = 0.85f;

    /// <summary>Part of it outside the picture from which on one hardly knows it again.</summary>
    private const float k_lost = 0.3f;

    /// <summary>Half of its corners: so many may be out of sight where it stands.</summary>
    internal const int k_half = 4;

    /// <summary>How many times farther away another thing is that nobody misses behind it.</summary>
    private const float k_farBehind = 2;

    /// <summary>
    /// Whether too much of a large thing would be outside the picture at a place, or any of a group out of sight: that is held by one of its things, and
    /// the others may be far from there. Who brings a small thing to the rim of the picture wants it there.
    /// </summary>
    /// <param name="large">Part of the picture that it covers at least if it counts as that.</param>
    /// <param name="most">Part of it that may be outside.</param>
    internal bool IsCutOff(Vector3 place, float large = 0.2f, float most = 0.25f)
    {
        const float mostOfLarge = 0.07f, broad = 0.1f;
        if (IsGroup)
            return FindBodies(Quaternion.Identity).Any(IsOutside) || CountHidden(place) > 0;
        Rect area = AreaAt(place);
        float part = area.Surface / WindowsInView.Picture.Surface;
        return part > large && FindPartOutside(area) > (part > broad ? mostOfLarge : most);

        bool IsOutside(Bounds body) => Enumerable.Range(0, 8).Any(corner => !GameCamera.main.HasInPicture(place + body.Corner(corner)));
    }

    /// <summary>Part of it that would be outside the picture at a place.</summary>
    internal float FindPartOutside(Vector3 place) => FindPartOutside(AreaAt(place));

    /// <summary>Whether so much of it would be outside the picture that one hardly knows it again.</summary>
    internal bool IsLost(Vector3 place) => FindPartOutside(place) > k_lost;

    /// <summary>Whether one who points along a ray points at it there, or right beside it.</summary>
    internal bool IsSeenAt(Vector3 place, in Ray sight)
    {
        Vector3 seen = GameCamera.main.Transform.Rotation.Inverse().Rotate(sight.Direction);
        return AreaAt(place).Touches(Rect.Around(new Vector2(seen.X, seen.Y) / seen.Z, Vector2.Zero));
    }

    private static float FindPartOutside(Rect area) => 1 - area.SharedWith(WindowsInView.Picture) / area.Surface;

    /// <summary>Whether it would cover a point at a place.</summary>
    internal bool Covers(Vector3 place, Vector3 point) => AreaAt(place).Touches(WindowsInView.AreaSeenFrom(GameUtils.EyePose, new Bounds(point, Vector3.Zero)));

    private Rect AreaAt(Vector3 place)
    {
        Bounds box = FindBox();
        return WindowsInView.AreaSeenFrom(GameUtils.EyePose, box with { Center = place + box.Center });
    }

    /// <summary>Tells of places how much it would hide of another thing there: all of it is 1. What lies far behind, as on the floor, doesn't count.</summary>
    internal Func<Vector3, float> FindWhatItHides() =>
        CompareWithOthers(IsFlat ? 1 : k_outline, inParts: false,
            static (own, other, farther) => farther is > 1 and < k_farBehind ? own.SharedWith(other) / other.Surface : 0);

    /// <summary>Tells of places how much of it others would hide there, and the menu that comes back once it has left the hand.</summary>
    internal Func<Vector3, float> FindWhatHidesIt() =>
        CompareWithOthers(k_body, inParts: true, static (own, other, farther) => farther > 1 ? 0 : own.SharedWith(other) / own.Surface);

    /// <summary>Part of it that others and furniture hide at a place, as far as its boxes tell.</summary>
    internal float FindPartHidden(Vector3 place)
    {
        const int rays = 6;
        Pose eyes = GameUtils.EyePose, own = new(place, Rotation);
        Rect area = AreaAt(place);
        Predicate<Collider> isOther = Aim.AtOthersThan(SceneObject);
        (int all, int hidden) = (0, 0);
        for (int i = 0; i < rays * rays; i++)
        {
            Vector2 seen = new Vector2(area.X, area.Y) + area.Size * new Vector2(i % rays + 0.5f, i / rays + 0.5f) / rays;
            Vector3 way = Vector3.Normalize(eyes.Rotation.Rotate(new Vector3(seen, 1)));
            if (Bounds.FindNearest(Parts, new Ray(own.ToLocal(eyes.Position), Rotation.Inverse().Rotate(way))) is not { } distance)
                continue;
            all++;
            if (Sight.Meets(SceneObject.World, new Ray(eyes.Position, way), distance, out _, isOther, Layers.k_solid, triggers: true))
                hidden++;
        }
        return (float)hidden / Math.Max(all, 1);
    }

    /// <param name="part">Of the way from its middle to each corner.</param>
    /// <param name="inParts">Whether one sees between the parts of a model.</param>
    /// <param name="measure">Asked about what it and another thing cover of the picture, and how many times farther away that is.</param>
    private Func<Vector3, float> CompareWithOthers(float part, bool inParts, Func<Rect, Rect, float, float> measure)
    {
        Pose eyes = GameUtils.EyePose;
        Bounds[] bodies = FindBodies(Quaternion.Identity);
        SceneObject own = SceneObject;
        (Rect Area, float Depth)[][] menu = IsNew && WindowsInView.Menu is { } window
            ? [[(WindowsInView.AreaSeenFrom(WindowsAside.SeenFrom(eyes, window), window), 0)]] : [];
        (Rect Area, float Depth)[][] others = [.. menu, .. WindowsInView.FindThings(own.World)
            .Where(other => !other.SceneObject.IsBelow(own) && eyes.ToLocal(other.WorldBounds.Center).Z > 0)
            .Select(other => inParts && other.SceneObject.GetAbove<NetworkObject>()?.SceneObject.GetBelow<I_HasGaps>() is { Boxes: { Count: > 1 } boxes } model
                ? [.. boxes.Select(box => Measure(box, model.OwnFrame))]
                : new[] { Measure(Bounds.FromSize(other.Center, other.Size), other.Transform) })];
        return place => others.Length == 0 ? 0 : bodies.Max(body =>
        {
            Rect area = WindowsInView.AreaSeenFrom(eyes, new Bounds(place + body.Center, body.Extents * part));
            float depth = eyes.ToLocal(place + body.Center).Z;
            return others.Max(parts => MathF.Min(parts.Sum(other => measure(area, other.Area, other.Depth / depth)), 1));
        });

        (Rect Area, float Depth) Measure(Bounds box, Transform frame) =>
            (WindowsInView.AreaSeenFrom(eyes, box, frame), eyes.ToLocal(frame.ToWorldPoint(box.Center)).Z);
    }

    /// <summary>How many corners of the thing windows would hide at a place.</summary>
    /// <param name="part">Of the way from its middle to each corner.</param>
    internal int CountBehindWindows(Vector3 place, float part = 1) => CountHidden(place, Layers.k_interface, Aim.s_canPointAt, part);

    /// <summary>Whether windows would hide more than its upper tenth there.</summary>
    internal bool IsBehindWindow(Vector3 place)
    {
        const float belowTop = 0.8f;
        const int sides = 4;
        return CountBehindWindows(place, belowTop) >= sides;
    }

    /// <summary>How many of its corners other things and furniture would hide there.</summary>
    internal int CountHidden(Vector3 place) => CountHidden(place, Layers.k_solid, Aim.AtOthersThan(SceneObject), k_body);

    /// <summary>How many of its eight corners the eyes wouldn't see at a place; of a group those of the member that is hidden most.</summary>
    /// <param name="hides">What may be before them.</param>
    /// <param name="part">Of the way from its middle to each corner: near those there is little of most things.</param>
    internal int CountHidden(Vector3 place, int mask, Predicate<Collider> hides, float part = 1)
    {
        Vector3 eye = GameCamera.main.Transform.Position;
        int most = 0;
        foreach (Bounds body in FindBodies(Quaternion.Identity))
        {
            var box = new Bounds(place + body.Center, body.Extents * part);
            int hidden = 0;
            for (int i = 0; i < 8; i++)
            {
                Vector3 way = box.Corner(i) - eye;
                if (Sight.Meets(SceneObject.World, new Ray(eye, Vector3.Normalize(way)), way.Length(), out _, hides, mask, triggers: true))
                    hidden++;
            }
            most = Math.Max(most, hidden);
        }
        return most;
    }
}
