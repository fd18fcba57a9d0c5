using Brelun.Physics;

namespace Brelun.Controls;

/// <summary>A thing that the mouse leads.</summary>
/// <param name="Rotation">As it is wanted; a body comes there a little later.</param>
/// <param name="Offset">From the point by which it is held to its place.</param>
/// <param name="Parts">Boxes around its solid parts, in its own frame.</param>
internal readonly partial record struct HeldThing(Interactible Interactible, Quaternion Rotation, Vector3 Offset, IReadOnlyList<Bounds> Parts)
{
    /// <summary>Most boxes of a thing. What has more parts, as large voxel models do, counts as one box.</summary>
    private const int k_mostParts = 16;

    private const float k_thin = 0.06f;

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
}
