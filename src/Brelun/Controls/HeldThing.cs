using Brelun.Physics;

namespace Brelun.Controls;

/// <summary>A thing that the mouse leads.</summary>
/// <param name="Rotation">As it is wanted; a body comes there a little later.</param>
/// <param name="Offset">From the point by which it is held to its place.</param>
/// <param name="Parts">Boxes around its solid parts, in its own frame.</param>
internal readonly record struct HeldThing(Interactible Interactible, Quaternion Rotation, Vector3 Offset, IReadOnlyList<Bounds> Parts)
{
    /// <summary>Most boxes of a thing. What has more parts, as large voxel models do, counts as one box.</summary>
    private const int k_mostParts = 16;

    private const float k_thin = 0.06f;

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

    private static readonly Predicate<Collider> s_isSolid = static collider => !collider.IsTrigger && collider.SceneObject.Layer is Layers.StaticObj or Layers.DynamicObj;

    /// <summary>Just taken out of a menu: it can be put down wherever the mouse points.</summary>
    internal bool IsNew => Interactible is InteractibleDeployable;

    /// <summary>Boxes around the solid members of a group, in its own frame; none for anything else.</summary>
    private Bounds[] Members { get; init; } = [];

    internal bool IsGroup => Members is not [];

    internal bool BelongsOnWalls => Interactible.OrNull() is InteractibleDeployable { Hangs: true };

    /// <summary>Whether it falls when it is let go.</summary>
    internal bool Falls => IsNew || Interactible.Get<PhysicsComponent>() is not null;

    /// <summary>Whether it flies when it is let go in a swing. All else goes where the mouse was.</summary>
    internal bool CanFly => !IsNew && Falls && GameSettings.Instance.GetPlayModeEnabled();

    /// <summary>Whether it is thin from front to back, as a picture is.</summary>
    internal bool IsFlat => Parts.Count == 1 && IsThin(Parts[0]);

    /// <summary>Whether it goes wherever the mouse points, however far that is: something new, a picture or a model. Nobody could read a long word there.</summary>
    internal bool GoesFar => IsNew || this is { Falls: false, IsText: false };

    /// <summary>Whether it is a text, alone and in no group.</summary>
    internal bool IsText => Interactible.Get<GroupController>() is null && SceneObject.GetBelow<I_HasGaps>()?.Rim is not null;

    /// <summary>Whether it can be put down on something, as windows can't.</summary>
    internal bool IsSolid => Parts.Count > 0;

    internal SceneObject SceneObject => Interactible.SceneObject;

    /// <summary>What a hand holds; null for nothing.</summary>
    /// <param name="parts">To be filled.</param>
    internal static HeldThing? Find(BeaconTrackerEdit? tracker, List<Bounds> parts) =>
        tracker?.Held is { } hand && tracker.GetInteractibleBeingEdited() is { } thing
            ? Measure(thing, hand.Object.Rotation, hand.Object.Position - hand.ContactPoint, parts)
            : null;

    /// <summary>A thing as it stands, held by nobody.</summary>
    /// <param name="parts">To be filled.</param>
    internal static HeldThing Measure(Interactible thing, List<Bounds> parts) => Measure(thing, thing.Transform.Rotation, Vector3.Zero, parts);

    /// <summary>A thing with the boxes around its parts.</summary>
    /// <param name="parts">To be filled.</param>
    internal static HeldThing Measure(Interactible thing, Quaternion rotation, Vector3 offset, List<Bounds> parts)
    {
        parts.Clear();
        thing.SceneObject.AddUnturnedBounds(parts, s_isSolid);
        Vector3 place = thing.Transform.Position;
        for (int i = 0; i < parts.Count; i++)
            parts[i] = parts[i] with { Center = parts[i].Center - place };
        Bounds[] members = thing.Get<GroupController>() is not { } group ? []
            : [.. group.GetChildren().Select(member => member.SceneObject.UnturnedColliderBounds(s_isSolid, group.SceneObject)).OfType<Bounds>()
                .Select(box => box with { Center = box.Center - place })];
        if (parts.Count > k_mostParts)
        {
            Bounds all = parts.Aggregate(static (all, part) => all.With(part));
            parts.Clear();
            parts.AddRange(members is [] ? [all] : members);
        }
        // The model of something new has no solid parts, but is put down all the same.
        if (thing is InteractibleDeployable arriving)
            parts.Add(arriving.FindBox());
        else if (parts.Count == 0 && thing.CanStand)
            parts.Add(thing.GetBeaconBox());
        // Standing on its letters alone, a word would have its lower rim in the table.
        if (parts.Count == 1 && thing.SceneObject.GetBelow<I_HasGaps>()?.Rim is { } rim)
            parts[0] = parts[0] with { Extents = parts[0].Extents + rim };
        // Between its wings others have room.
        if (parts.Count == 1 && !IsThin(parts[0]) && thing.SceneObject.GetBelow<I_HasGaps>() is { Boxes: { Count: > 1 } boxes } model)
        {
            Matrix4x4 frame = model.OwnFrame.ToWorld * thing.Unturned;
            parts.Clear();
            parts.AddRange(boxes.Select(box => box.Transformed(frame)));
        }
        // However a ball has rolled, it is as high.
        if (parts.Count == 1 && thing.SceneObject.GetAllBelow<Collider>().FindAll(s_isSolid) is [SphereCollider])
            (parts[0], rotation) = (parts[0] with { Center = rotation.Rotate(parts[0].Center) }, Quaternion.Identity);
        return new HeldThing(thing, rotation, offset, parts) { Members = members };
    }

    private static bool IsThin(Bounds part) => part.Extents.Z < k_thin * MathF.Max(part.Extents.X, part.Extents.Y);

    /// <summary>The thing in another size, held by the same point.</summary>
    internal HeldThing Scaled(float by) => this with { Offset = Offset * by, Parts = [.. Parts.Select(part => new Bounds(part.Center * by, part.Extents * by))] };

    /// <summary>Which way it looks, upright.</summary>
    internal Quaternion Heading => Platform.Maths.Rotation.LookRotation(Rotation.Rotate(Vector3.UnitZ) with { Y = 0 });

    /// <summary>Frames in which room is looked for: by its own sides it fits between others, by those of the room onto a table. They may be the same.</summary>
    internal Quaternion[] Headings
    {
        get
        {
            const float straight = 0.01f;
            Vector3 ahead = Heading.Rotate(Vector3.UnitZ);
            return MathF.Abs(ahead.X * ahead.Z) < straight ? [Heading] : [Heading, Quaternion.Identity];
        }
    }

    /// <summary>From its place to the middle of its lower side.</summary>
    internal Vector3 ToFoot
    {
        get
        {
            Bounds box = FindBox();
            return box.Center with { Y = box.Min.Y };
        }
    }

    /// <summary>From its place to where its lower side needs ground, so that it doesn't tip over.</summary>
    internal Vector3 ToStand => Interactible.Get<RigidBody>() is { } body ? Rotation.Rotate(body.CenterOfMass) with { Y = ToFoot.Y } : ToFoot;

    /// <summary>The box around all of it, seen from its place.</summary>
    internal Bounds FindBox() => FindBox(Quaternion.Identity);

    /// <summary>The box around all of it, seen from its place in another frame.</summary>
    /// <param name="frame">In which the box stands.</param>
    internal Bounds FindBox(Quaternion frame)
    {
        Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(frame.Inverse() * Rotation);
        Bounds all = Parts[0].Transformed(turn);
        for (int i = 1; i < Parts.Count; i++)
            all = all.With(Parts[i].Transformed(turn));
        return all;
    }

    /// <summary>What needs room of its own: the members of a group, between which others may stand; else all of it.</summary>
    /// <param name="frame">In which the boxes stand.</param>
    internal Bounds[] FindBodies(Quaternion frame)
    {
        Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(frame.Inverse() * Rotation);
        return Members is [] ? [FindBox(frame)] : Array.ConvertAll(Members, member => member.Transformed(turn));
    }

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

    /// <summary>Whether the thing is above or below a point, or right beside that.</summary>
    /// <param name="place">Of the thing.</param>
    internal bool IsAt(Vector3 place, Vector3 point)
    {
        const float beside = 0.04f;
        Bounds box = FindBox();
        return (Vector3.Max(Vector3.Abs(place + box.Center - point) - box.Extents, Vector3.Zero) with { Y = 0 }).Length() < beside;
    }

    /// <summary>How far the thing goes until it touches something; null if it doesn't.</summary>
    /// <param name="margin">On its sides.</param>
    /// <param name="triggers">Whether it touches what is soft, too.</param>
    internal float? Cast(Vector3 from, Vector3 direction, float length, int mask, Predicate<Collider> filter, float margin = 0, bool triggers = false)
    {
        float? nearest = null;
        var sides = new Vector3(margin, 0, margin);
        var pose = new Pose(from, Rotation);
        PhysicsSpace space = SceneObject.World.Physics;
        // What doesn't even meet the box around all of them is soon told.
        if (Parts.Count > 1 && !Meets(Parts.Aggregate(static (all, part) => all.With(part)), out _))
            return null;
        foreach (Bounds part in Parts)
            if (Meets(part, out RayHit hit))
                nearest = hit.Distance;
        return nearest;

        bool Meets(Bounds part, out RayHit hit) => space.BoxCast(new Ray(pose.ToWorld(part.Center), direction),
            Vector3.Max(part.Extents + sides, Vector3.Zero), pose.Rotation, nearest ?? length, out hit, mask, triggers, filter);
    }

    /// <summary>Whether it would be within something soft, which swallows it.</summary>
    internal bool IsInCushion(Vector3 place)
    {
        const float gap = 0.01f;
        return Cast(place + Vector3.UnitY * gap, Vector3.UnitY, gap, Layers.k_room, Aim.s_canPointAt, triggers: true) is not null;
    }

    /// <summary>Whether it would be between the parts of a model, whose own collider is a box around all of them.</summary>
    internal bool IsInGapOf(Collider other, Vector3 place, float margin)
    {
        if (other.SceneObject.GetAbove<I_HasGaps>() is not { Boxes: { Count: > 1 } boxes } model)
            return false;
        Matrix4x4 toWorld = Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(place), frame = model.OwnFrame.ToWorld;
        Matrix4x4.Invert(toWorld, out Matrix4x4 toOwn);
        Matrix4x4.Invert(frame, out Matrix4x4 toOther);
        Matrix4x4 there = frame * toOwn, here = toWorld * toOther;
        Bounds[] others = [.. boxes.Select(box => box.Transformed(there))];
        foreach (Bounds part in Parts)
        {
            Bounds own = part.Transformed(here), grown = part.Grown(margin);
            for (int i = 0; i < others.Length; i++)
                if (others[i].Intersects(grown) && own.Intersects(boxes[i]))
                    return false;
        }
        return true;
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
