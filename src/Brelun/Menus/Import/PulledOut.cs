using Brelun.Content;

namespace Brelun.Menus;

/// <summary>
/// What was pulled out of a window and follows the hand: in its real size, and just where and how it will stand. The
/// windows cover the best places, so they step aside until it is let go.
/// </summary>
public sealed class PulledOut : Component
{
    /// <summary>Metres behind it at which a wall is the one that it shall hang on.</summary>
    private const float k_beforeWall = 0.25f;

    /// <summary>Metres of a wall above the floor on which nothing hangs, and before it from where that is measured.</summary>
    private const float k_foot = 0.15f, k_beforeFoot = 0.03f;

    /// <summary>Metres at which a tag has the size of those in windows; farther away it grows.</summary>
    private const float k_readable = 0.5f;

    /// <summary>Where the tag hangs, as a part of the way from the eyes to the picture.</summary>
    private const float k_tagPartOfWay = 0.8f;

    /// <summary>Room at the right of the picture for what the keys do. Where the view ends that stands at the left, below the tag.</summary>
    private const float k_keysWidth = 0.132f, k_aboveKeys = 0.05f;

    [Authored] public UIPictureFrame m_frame = null!;

    /// <summary>Whether it hangs flat on walls.</summary>
    [Authored(optional: true)] public bool m_canHang;

    /// <summary>Metres of its longer side in the room; 0 for that of pictures.</summary>
    [Authored(optional: true)] public float m_side;

    /// <summary>What will hang below it there, as the bar of a film.</summary>
    [Authored(optional: true)] public Template? m_below;

    private readonly WindowsAside m_windows = new();
    private SceneObject? m_home;
    private UITag? m_tag;
    private SceneObject? m_hanging;
    private Pose? m_onTable;

    internal static PulledOut AddTo(UIPictureFrame frame, bool canHang) =>
        frame.SceneObject.Add<PulledOut>(pulled => (pulled.m_frame, pulled.m_canHang) = (frame, canHang));

    /// <summary>Where the middle of it comes in the world. Let go where it was, in its window, it would hide the view: then it comes onto the table.</summary>
    internal Pose Pose => m_home.IsAlive()
        ? new(m_frame.m_body.Transform.Position, m_frame.m_body.Transform.Rotation)
        : m_onTable ??= FindOnTable() ?? new(m_frame.m_body.Transform.Position, m_frame.m_body.Transform.Rotation);

    internal Bounds Box => new(Pose.Position, new Vector3(m_frame.Size / 2 * m_frame.m_body.Transform.WorldScale.X, 0));

    internal bool IsHeld { get; private set; }

    private static Vector3 Eye => GameCamera.main.Transform.Position;

    internal void Begin()
    {
        IsHeld = true;
        m_windows.Begin(Transform);
        m_onTable = null;
        m_frame.SetIsHeld(true);
    }

    /// <summary>Ends the drag: everything is again as it was before. Harmless when nothing was held.</summary>
    internal void End()
    {
        IsHeld = false;
        m_frame.SetIsHeld(false);
        m_frame.m_body.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        m_frame.m_body.Transform.LocalScale = Vector3.One;
        m_tag.OrNull()?.SceneObject.Destroy();
        m_hanging.OrNull()?.Destroy();
        if (m_home.OrNull() is { } home)
            SceneObject.SetParent(home);
        m_home = null;
        m_windows.ComeBack();
    }

    protected override void OnLateFrame()
    {
        if (!IsHeld)
            return;
        if (!m_home.IsAlive() && m_windows.IsStirred(Transform))
            LeaveWindow();
        if (m_home.IsAlive())
            ShowAsPlaced(Transform.Position - Eye);
    }

    private void LeaveWindow()
    {
        m_home = SceneObject.Parent;
        SceneObject.SetParent(UIManager.Instance.GetUIParentTransform().SceneObject);
        m_windows.MoveAway(m_home!);
        m_frame.m_body.Transform.LocalScale = new Vector3(RealScale);
        if (m_below is not null)
            HangBelow(m_below);
        // Measured without the tag: on this it is put down.
        InteractibleDeployable held = Get<InteractibleDeployable>()!;
        (held.Hangs, held.MayBeSmaller, held.Part) = (m_canHang, m_side == 0, 1);
        held.MeshSizeChanged();
        held.GetMeshBounds(returnBeaconBoundsifEmpty: false);
        m_tag = World.Instantiate(Ui.WholeCaptionTemplate, m_frame.m_body).Get<UITag>()!;
        m_tag.SetText("Where would you like to place it?");
    }

    /// <summary>How many times as large as usual it comes. On a far wall pictures grow.</summary>
    internal float Growth { get; private set; } = 1;

    /// <summary>Part of its size that it has among others.</summary>
    internal float Part { get; private set; } = 1;

    private float RealScale => (m_side > 0 ? m_side : PicturePlace.FirstSideOf(m_frame.Size)) / MathF.Max(m_frame.Size.X, m_frame.Size.Y);

    /// <summary>A place on the table; null while there is none in sight.</summary>
    private Pose? FindOnTable()
    {
        const float aboveTable = 0.01f;
        if (HomeRoom.FindTableInSight(World) is not { } top)
            return null;
        Pose place = PicturePlace.Find(World, top, Vector3.UnitY, m_frame.Size * RealScale);
        // Models rise to their own height once they are there.
        return m_canHang ? place : place with { Position = place.Position with { Y = top.Y + aboveTable } };
    }

    /// <summary>Shows what will hang below it. That is only to be seen.</summary>
    private void HangBelow(Template template)
    {
        Transform body = m_frame.m_body.Transform;
        m_hanging = World.CreateObject("Below", body.SceneObject);
        m_hanging.Transform.LocalScale = Vector3.One / body.LocalScale;
        World.Instantiate(template, m_hanging);
        foreach (Collider collider in m_hanging.GetAllBelow<Collider>())
            collider.IsEnabled = false;
    }

    private void ShowAsPlaced(Vector3 sight)
    {
        Transform body = m_frame.m_body.Transform;
        RayHit? hit = FindWall(sight);
        float growth = hit is { } far && m_side == 0 ? PicturePlace.GrowthAt(far.Point) : 1;
        InteractibleDeployable held = Get<InteractibleDeployable>()!;
        Part = hit is null ? held.Part : 1;
        // The card has a rim, the picture has none to stand on.
        float rim = m_below is null ? (held.FindBox().Extents.Y - m_frame.Size.Y / 2 * RealScale) * Part : 0;
        Pose place = hit is { } wall
            ? PicturePlace.Find(World, wall.Point, wall.Normal, m_frame.Size * RealScale, ref growth)
            : new Pose(Transform.Position - Vector3.UnitY * rim, Rotation.LookRotation(GameCamera.main.Transform.Forward with { Y = 0 }));
        Growth = growth;
        body.LocalScale = new Vector3(RealScale * growth * Part);
        body.SetPose(place.Position, place.Rotation);
        PlaceTag();
    }

    /// <summary>
    /// Puts the tag above the picture, which may stand on something, and to its left: at its right stands what the keys
    /// do. It faces the eyes and hangs before the picture, which may be beside a wall.
    /// </summary>
    private void PlaceTag()
    {
        Transform body = m_frame.m_body.Transform, tag = m_tag!.Transform, eye = GameCamera.main.Transform;
        Vector3 corner = Vector3.Lerp(eye.Position, body.ToWorldPoint(new Vector3(m_frame.Size / 2, 0)), k_tagPartOfWay);
        float scale = (corner - eye.Position).Length() / k_readable;
        Vector3 seen = eye.ToLocalPoint(corner);
        bool areKeysLeft = seen.X / seen.Z * UIBeforeCamera.Distance + k_keysWidth > UIBeforeCamera.HalfView.X;
        Vector2 way = new Vector2(-m_tag.Width / 2, areKeysLeft ? k_aboveKeys : UiStyle.k_tagHeight) * scale;
        tag.SetPose(corner + eye.Right * way.X + eye.Up * way.Y, eye.Rotation);
        tag.LocalScale = new Vector3(scale / body.LocalScale.X);
    }

    /// <summary>
    /// The wall on which it would hang, if only behind another picture. Toys are none, and neither is a picture that stands, or the foot of a wall: there
    /// it stands on the floor.
    /// </summary>
    private RayHit? FindWall(Vector3 sight)
    {
        var ray = new Ray(Eye, Vector3.Normalize(sight));
        return m_canHang
            && World.Physics.Raycast(ray, sight.Length() + k_beforeWall, out RayHit hit, Layers.k_solid, triggers: false, Aim.s_canPointAt)
            && PicturePlace.IsWall(hit.Normal) && (!Aim.CanTake(hit.SceneObject) || PicturePlace.IsHangingPicture(World.Physics, hit))
            && !(Dragging.MeetsRoom(World.Physics, hit.Point + hit.Normal * k_beforeFoot, -Vector3.UnitY, k_foot, out RayHit below)
                && below.SceneObject.Layer == Layers.Floor)
            ? hit
            : null;
    }
}
