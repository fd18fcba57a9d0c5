namespace Brelun.House;

/// <summary>
/// A soft dark spot under everything that stands on the room, and below what flies over it: there it will land. What flies
/// has only one shadow in the picture: where the sun's is seen, it has no spot.
/// </summary>
public sealed class ContactSpots : Component
{
    /// <summary>How dark spots are: in the room, on grass, and on grass below wings, which are thin.</summary>
    private const float k_darkness = 0.26f, k_onGrass = 0.45f, k_wingsOnGrass = 0.7f;

    private const int k_order = 2510;

    /// <summary>Metres above the room up to which a thing has a spot.</summary>
    private const float k_highestThing = 5;

    /// <summary>
    /// Metres above the room from which on a thing flies, and the darkness of its spot high up: it fades slowly, as one sees
    /// by it how high the thing is.
    /// </summary>
    private const float k_flying = 0.08f, k_strengthHigh = 0.13f;

    /// <summary>
    /// Metres that the sun's rays go on behind a thing up to which its shadow is clear, and from which on it is too soft to be
    /// seen; and the part of the picture's size by which it has left that when the spot is whole.
    /// </summary>
    private const float k_clear = 2, k_faint = 4, k_besidePicture = 0.05f;

    /// <summary>
    /// Seconds of its way for each metre of height by which the spot of what the user flies over open country lies ahead, and the
    /// most metres: straight below, it would lie under the picture.
    /// </summary>
    private const float k_ahead = 1.2f, k_farthestAhead = 1.4f;

    /// <summary>How much larger a spot grows with each metre of height.</summary>
    private const float k_growth = 0.22f;

    /// <summary>Steps of darkness, so that spots share few materials.</summary>
    private const int k_steps = 16;

    private const float k_largestSpot = 0.6f;
    private const float k_aboveSurface = 0.0008f;

    /// <summary>Frames after which what lies still is looked at again: its looks or the room below it may have changed.</summary>
    private const int k_framesAtRest = 16;

    /// <summary>Things at rest that are looked at in a frame, where there are thousands.</summary>
    private const int k_looksInFrame = 40;

    /// <summary>Frames after which it is looked anew what there is: things that have no body may join a group, too.</summary>
    private const int k_framesToGather = 16;

    /// <summary>The spot for a thing of one metre in radius: fades out a little beyond it.</summary>
    private static readonly Mesh s_spot = SoftDisc.Make("Spot", 20, (0.45f, 1f), (0.75f, 0.55f), (0.95f, 0.18f), (1.15f, 0f));

    /// <summary>The same for what flies, which has a picture of its shadow.</summary>
    private static readonly Lazy<Mesh> s_plate = MeshBuilder.DrawLater("Shadow", static builder =>
    {
        const float half = SpotPicture.k_around;
        // The first row of a picture is its upper one, and here the tail's.
        foreach ((float x, float z) in (ReadOnlySpan<(float, float)>)[(0, 0), (0, 1), (1, 1), (1, 0)])
            builder.AddVertex(new Vector3(2 * x - 1, 0, 2 * z - 1) * half, Vector3.UnitY, new Vector2(x, 1 - z));
        builder.AddQuad(0, 1, 2, 3);
    });

    private static readonly Colour s_dark = Colour.Hex("#2A1C14");

    private static readonly Material[] s_materials = MakeMaterials(s_dark, k_darkness);

    /// <summary>On grass, where all other shadows are green.</summary>
    private static readonly Material[] s_onGrass = MakeMaterials(GrassShades.s_colour, k_onGrass);

    private readonly List<RigidBody> m_bodies = [];
    private readonly Dictionary<SceneObject, Spot> m_known = [];
    private readonly List<Spot> m_spots = [];
    private readonly Stack<MeshRenderer> m_unused = new();
    private readonly List<MeshRenderer> m_looks = [];
    private int m_bodyStamp = -1;

    /// <summary>The frame in which a shadow was drawn last: one at a time, however many things fly up.</summary>
    private int m_drawnIn;

    /// <summary>What is known of one thing, and its spot if it has one.</summary>
    private sealed class Spot(SceneObject thing)
    {
        internal readonly Transform Thing = thing.Transform;
        internal uint Stamp;
        internal int SeenIn;
        internal bool IsNew = true;

        /// <summary>The box around all that is seen of it, in its own frame; nothing for what throws no shadow.</summary>
        internal Bounds? Box;
        internal MeshRenderer? Shown;

        /// <summary>How it is drawn once the thing has flown.</summary>
        internal Material? Picture;
        internal bool IsDrawn;
    }

    protected override void OnLateFrame()
    {
        int frame = World.Clock.Frame;
        if (frame % k_framesToGather == 0 || m_bodyStamp != World.Physics.BodyStamp)
            Gather(frame);
        int framesAtRest = Math.Max(k_framesAtRest, m_spots.Count / k_looksInFrame);
        for (int i = 0; i < m_spots.Count; i++)
        {
            Spot spot = m_spots[i];
            if (!spot.Thing.SceneObject.IsAlive())
                continue;
            uint stamp = spot.Thing.Stamp;
            bool isDue = spot.IsNew || (i + frame) % framesAtRest == 0;
            if (stamp == spot.Stamp && !isDue)
                continue;
            (spot.Stamp, spot.IsNew) = (stamp, false);
            if (isDue)
                spot.Box = Measure(spot.Thing.SceneObject);
            if (!LiesUnder(spot.Thing, spot))
                Hide(spot);
        }
    }

    /// <summary>Finds out which things there are. That changes seldom.</summary>
    private void Gather(int frame)
    {
        m_bodyStamp = World.Physics.BodyStamp;
        m_bodies.Clear();
        m_spots.Clear();
        World.FindAll(m_bodies);
        foreach (RigidBody body in m_bodies)
            Add(body.SceneObject, frame);
        if (m_known.Count > m_spots.Count)
            ForgetOthers(frame);
    }

    /// <summary>
    /// Notes a thing, and the members of a group: it is one body, but each of them has a spot. Those with a body of
    /// their own are found by it.
    /// </summary>
    private void Add(SceneObject thing, int frame)
    {
        if (thing.Get<NetworkObject>() is not { HasChildren: true })
        {
            if (!m_known.TryGetValue(thing, out Spot? spot))
                m_known.Add(thing, spot = new Spot(thing));
            spot.SeenIn = frame;
            m_spots.Add(spot);
            return;
        }
        IReadOnlyList<SceneObject> parts = thing.Children;
        for (int i = 0; i < parts.Count; i++)
            if (parts[i].Get<NetworkObject>() is not null && parts[i].Get<RigidBody>() is null)
                Add(parts[i], frame);
    }

    private void ForgetOthers(int frame)
    {
        foreach ((SceneObject thing, Spot spot) in m_known)
            if (spot.SeenIn != frame)
            {
                Hide(spot);
                m_known.Remove(thing);
            }
    }

    private void Hide(Spot spot)
    {
        if (spot.Shown.OrNull() is not { } shown)
            return;
        shown.IsEnabled = false;
        m_unused.Push(shown);
        spot.Shown = null;
    }

    private Bounds? Measure(SceneObject thing)
    {
        m_looks.Clear();
        thing.GetAllBelow(m_looks);
        m_looks.RemoveAll(static look => look is not { CastsShadows: true, IsEnabled: true, IsBacking: false, Mesh.Vertices.Length: > 0 });
        Matrix4x4 toThing = thing.Transform.ToLocal();
        Bounds? box = null;
        foreach (MeshRenderer look in m_looks)
            if (look.Mesh!.Bounds.Transformed(look.Transform.ToWorld * toThing) is var part)
                box = box?.With(part) ?? part;
        return box;
    }

    /// <summary>Draws the shadow of a thing that flies for the first time.</summary>
    private void Draw(Transform thing, Spot spot)
    {
        if (m_drawnIn == World.Clock.Frame || Measure(thing.SceneObject) is not { } box)
            return;
        (m_drawnIn, spot.IsDrawn) = (World.Clock.Frame, true);
        if (SpotPicture.Make(m_looks, thing.ToLocal(), box) is { } picture)
            spot.Picture = new Material(Shading.Unlit, Colour.Clear) { Texture = picture, IsTransparent = true, DrawOrder = k_order };
    }

    /// <summary>Places the spot if the thing is near enough to what is below it.</summary>
    private bool LiesUnder(Transform thing, Spot spot)
    {
        if (spot.Box is not { } box)
            return false;
        Matrix4x4 toWorld = thing.ToWorld;
        Vector3 middle = Vector3.Transform(box.Center, toWorld);
        Vector3 x = Vector3.TransformNormal(new Vector3(box.Extents.X, 0, 0), toWorld);
        Vector3 y = Vector3.TransformNormal(new Vector3(0, box.Extents.Y, 0), toWorld);
        Vector3 z = Vector3.TransformNormal(new Vector3(0, 0, box.Extents.Z), toWorld);
        float halfHeight = MathF.Abs(x.Y) + MathF.Abs(y.Y) + MathF.Abs(z.Y);
        if (halfHeight > k_largestSpot
            || !World.Physics.Raycast(new Ray(middle, -Vector3.UnitY), halfHeight + k_highestThing, out RayHit hit, Layers.k_room, triggers: false))
            return false;

        float height = MathF.Max(hit.Distance - halfHeight, 0);
        if (height > k_flying && FindWayAhead(thing) is { } ahead
            && World.Physics.Raycast(new Ray(middle + ahead * (height - k_flying), -Vector3.UnitY), halfHeight + k_highestThing, out RayHit hitAhead,
                Layers.k_room, triggers: false))
            hit = hitAhead;

        if (height > k_flying && !spot.IsDrawn)
            Draw(thing, spot);
        // The side that lies flattest gives the direction, whatever the thing stands on. What has flown is known from above, and keeps its own.
        (Vector3 length, Vector3 width) = spot.Picture is not null ? (z, x) : MathF.Abs(y.Y) >= MathF.Max(MathF.Abs(x.Y), MathF.Abs(z.Y)) ? (z, x)
            : MathF.Abs(x.Y) > MathF.Abs(z.Y) ? (y, z) : (y, x);
        float strength = Scalar.Lerp(k_darkness, k_strengthHigh, height / k_highestThing) * (1 - Scalar.Clamp01(height / k_flying) * SeenOfSunsShadow(middle));
        if (strength < k_darkness / k_steps / 2)
            return false;
        MeshRenderer shown = spot.Shown = spot.Shown.OrNull() ?? (m_unused.TryPop(out MeshRenderer? unused) ? unused : AddSpot());
        shown.IsEnabled = true;
        bool isOnGrass = hit.Collider.SceneObject.Layer == Layers.Floor && !HomeRoom.HasWalls(World);
        float part = strength / k_darkness;
        (shown.Mesh, shown.Material) = spot.Picture is { } picture
            ? (s_plate.Value, picture)
            : (s_spot, (isOnGrass ? s_onGrass : s_materials)[(int)MathF.Round(part * k_steps)]);
        spot.Picture?.Colour = isOnGrass ? GrassShades.s_colour.WithAlpha(k_wingsOnGrass * part) : s_dark.WithAlpha(k_darkness * part);
        length.Y = width.Y = 0;
        // What flies on its side or upright throws a narrow shadow, but never none.
        float least = spot.Picture is null ? 0 : y.FromAbove().Length();
        if (least > 0 && length.Length() < least)
            length = Vector3.Cross(width, Vector3.UnitY).NormalisedOrZero() * least;
        if (length.LengthSquared() < 1e-8f)
            length = Vector3.UnitZ * 0.001f;
        shown.Transform.Position = hit.Point + Vector3.UnitY * (k_aboveSurface + HomeRug.HeightNear(hit.Point, MathF.Max(width.Length(), length.Length())));
        shown.Transform.Rotation = Rotation.LookRotation(Vector3.Normalize(length));
        shown.Transform.LocalScale = new Vector3(MathF.Max(width.Length(), least), 1, length.Length()) * (1 + k_growth * height);
        return true;
    }

    /// <summary>How much of the shadow that the sun throws of something in the air is in the picture, from 0 to 1.</summary>
    private float SeenOfSunsShadow(Vector3 thing)
    {
        var light = World.Service<Lighting>();
        if (!light.IsInSun(thing) || !World.Physics.Raycast(new Ray(thing, -light.ToSun), k_faint, out RayHit hit, Layers.k_room, triggers: false)
            || World.Find<HomeRoom>()?.TakesShadows(hit.Collider) != true)
            return 0;
        Vector3 seen = GameCamera.main.ToViewport(hit.Point);
        float beside = MathF.Max(MathF.Abs(seen.X - 0.5f), MathF.Abs(seen.Y - 0.5f)) - 0.5f;
        return seen.Z > 0 ? Scalar.Clamp01(1 - beside / k_besidePicture) * Scalar.Clamp01((k_faint - hit.Distance) / (k_faint - k_clear)) : 0;
    }

    /// <summary>Finds, for each metre of height, where the thing will land that the user flies outdoors; null for all others.</summary>
    private Vector3? FindWayAhead(Transform thing) =>
        AutoFollowCamera.Instance.OrNull()?.Toy == thing.SceneObject && !HomeRoom.HasWalls(World) && thing.SceneObject.Get<RigidBody>() is { } body
            ? Vector3.Zero.MoveTowards((body.Velocity with { Y = 0 }) * k_ahead, k_farthestAhead)
            : null;

    private static Material[] MakeMaterials(Colour colour, float strength) => [.. Enumerable.Range(0, k_steps + 1).Select(step =>
        new Material(Shading.Unlit, colour.WithAlpha(strength * step / k_steps)) { IsTransparent = true, DrawOrder = k_order })];

    private MeshRenderer AddSpot() => World.CreateObject("Spot", SceneObject).Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = s_spot;
        renderer.CastsShadows = false;
    });
}
