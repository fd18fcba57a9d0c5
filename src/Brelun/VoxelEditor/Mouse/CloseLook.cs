namespace Brelun.VoxelEditor;

/// <summary>Takes the eyes of a person at the desk to a small model that is edited, and back afterwards.</summary>
[FrameOrder(FrameOrder.Players)]
internal sealed class CloseLook : Component
{
    private const float k_time = 0.6f;

    /// <summary>Part of the picture's height that the model's box fills there.</summary>
    private const float k_height = 0.5f;

    /// <summary>The same in an upright picture, where the panel stands above the model and the keys are below it.</summary>
    private const float k_heightBelowPanel = 0.24f;

    /// <summary>There, half pictures from the middle down.</summary>
    private const float k_below = 0.3f;

    private const float k_nearest = 0.4f;

    /// <summary>Of the way to the model. Less isn't worth a move.</summary>
    private const float k_leastWay = 0.25f;

    /// <summary>Half pictures from the middle to the side where the panel isn't. In wider ones than most the keys would cover it there.</summary>
    private const float k_aside = 0.46f, k_widest = 16f / 9;

    /// <summary>Free of things before and behind the panel: thin wings would reach through it.</summary>
    private const float k_aroundPanel = 0.01f;

    /// <summary>Of its longest side. What is thinner is a painting.</summary>
    private const float k_thinnest = 0.05f;

    /// <summary>What is tried until nothing stands before model and panel: distances, in parts of the nearest one, and degrees round it and down.</summary>
    private static readonly float[] s_distances = [1, 1.2f, 1.45f, 1.75f], s_turns = [0, 20, -20, 40, -40, 60, -60, 80, -80], s_tilts = [24, 38, 52];

    /// <summary>A painting is looked at from its front.</summary>
    private static readonly float[] s_tiltsToPainting = [0, 12, 24];

    /// <summary>Kept until the eyes are there again: the next model may be opened on the way.</summary>
    private Pose? m_home;
    private bool m_isGoingBack;
    private Pose m_from, m_to;
    private float m_way = 1;

    internal void GoTo(BoxCollider model)
    {
        if (PlayerManager.Instance.GetLocalPlayer()?.GetCurrentlyShowingUI() is not { } panel || FindPlace(model, panel) is not { } place)
            return;
        m_home ??= World.Xr.Rig.Head;
        m_isGoingBack = false;
        Begin(place);
    }

    private Pose? FindPlace(BoxCollider model, SceneObject panel)
    {
        Camera camera = GameCamera.main;
        Pose head = World.Xr.Rig.Head;
        Vector3 middle = model.Transform.ToWorldPoint(model.Center), size = model.Size * model.Transform.WorldScale, way = middle - head.Position;
        float largest = MathF.Max(size.Y, MathF.Max(size.X, size.Z));
        Vector3 front = model.Transform.Forward;
        bool isPainting = size.Z < largest * k_thinnest && model.Transform.Up.Y > 0.9f;
        if (isPainting)
            way = front * MathF.Sign(Vector3.Dot(front, way));
        float heading = MathF.Atan2(way.X, way.Z) * Scalar.k_radToDeg;
        bool isUpright = camera.Aspect < 1;
        float nearest = MathF.Max(largest / (2 * camera.HalfHeight * (isUpright ? k_heightBelowPanel : k_height)) + size.Z / 2, k_nearest);
        Vector3 drawn = FindDrawn(model)?.Center ?? middle;
        // One that reaches out of the picture or stands behind something is worth any move.
        bool isInSight = IsWhole(model, camera) && SightLine.IsClear(World, head.Position, drawn, IsOther);
        float farthest = isInSight ? Vector3.Distance(middle, head.Position) * (1 - k_leastWay) : float.MaxValue;
        Vector3[] corners = CornersOf(panel, head);
        Rect room = UIWindowBody.RoomOf(panel);
        var body = new Vector3(room.Width / 2, room.Height / 2, k_aroundPanel);
        Quaternion turned = head.Rotation.Inverse() * panel.Transform.Rotation;
        float aside = isUpright ? 0 : (corners[4].X > 0 ? -k_aside : k_aside) * camera.HalfHeight * MathF.Min(camera.Aspect, k_widest);
        float below = isUpright ? k_below * camera.HalfHeight : 0;
        foreach (float distance in s_distances)
            foreach (float turn in s_turns)
                foreach (float tilt in isPainting ? s_tiltsToPainting : s_tilts)
                {
                    float depth = nearest * distance;
                    Quaternion rotation = Rotation.FromEuler(tilt, heading + turn, 0);
                    var place = new Pose(middle - rotation.Rotate(new Vector3(aside * depth, -below * depth, depth)), rotation);
                    if (depth < farthest && SightLine.IsClear(World, place.Position, middle) && SightLine.IsClear(World, place.Position, drawn, IsOther)
                        && corners.All(corner => SightLine.IsClear(World, place.Position, place.ToWorld(corner)))
                        && SightLine.IsFree(World, place.ToWorld((corners[0] + corners[^1]) / 2), body, place.Rotation * turned))
                        return place;
                }
        return null;

        bool IsOther(Collider collider) => !collider.SceneObject.IsBelow(model.SceneObject.Parent!);
    }

    /// <summary>It may be small or flat in its box. Null while nothing is.</summary>
    private static Bounds? FindDrawn(BoxCollider model) =>
        GameUtils.GetBounds(model.SceneObject.Parent!.Transform, useOnlyRenderables: true) is var drawn && drawn.Extents != Vector3.Zero ? drawn : null;

    private static bool IsWhole(BoxCollider model, Camera camera)
    {
        Vector2 half = camera.HalfHeight * new Vector2(camera.Aspect, 1);
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(model.WorldBounds, 1);
        return Vector2.Max(least, -half) == least && Vector2.Min(most, half) == most;
    }

    /// <summary>And points between them, as the head sees them.</summary>
    private static Vector3[] CornersOf(SceneObject panel, Pose head)
    {
        Rect room = UIWindowBody.RoomOf(panel);
        return [.. Enumerable.Range(0, 9).Select(i => FindLocal(new Vector3(room.X + i % 3 * room.Width / 2, room.Y + i / 3 * room.Height / 2, 0)))];

        Vector3 FindLocal(Vector3 point) => head.Rotation.Inverse().Rotate(panel.Transform.ToWorldPoint(point) - head.Position);
    }

    internal void GoBack()
    {
        if (m_home is not { } home)
            return;
        m_isGoingBack = true;
        Begin(home);
    }

    protected override void OnFrame()
    {
        if (m_way >= 1)
            return;
        m_way = MathF.Min(m_way + World.Clock.FrameDelta / k_time, 1);
        float share = Scalar.Ease(m_way);
        (Vector3 first, Vector3 last) = (m_from.Rotation.ToEuler(), m_to.Rotation.ToEuler());
        // Straight from one to the other, the head would lean to the side.
        var turn = new Vector3(Scalar.TurnBetween(first.X, last.X), Scalar.TurnBetween(first.Y, last.Y), 0);
        MoveTo(World, new Pose(m_from.Position.LerpTo(m_to.Position, share), Rotation.FromEuler(first with { Z = 0 } + turn * share)));
        if (m_isGoingBack && m_way == 1)
            m_home = null;
    }

    private void Begin(Pose goal) => (m_from, m_to, m_way) = (World.Xr.Rig.Head, goal, 0);

    /// <summary>The panel that is shown goes along.</summary>
    internal static void MoveTo(World world, Pose head)
    {
        Pose before = world.Xr.Rig.Head;
        world.Xr.Rig.MoveTo(head);
        if (PlayerManager.Instance.GetLocalPlayer() is { } player && player.GetCurrentlyShowingUI()?.Transform is { } panel)
            player.MoveUI(head.ToWorld(before.ToLocal(new Pose(panel.Position, panel.Rotation))));
    }
}
