using Brelun.House;

namespace Brelun.Previews;

/// <summary>
/// Photographs the scene each time that somebody has worked on it, as the user sees it but without hands and windows. The newest
/// picture is saved with the scene. Where nobody draws the world there is none.
/// </summary>
public sealed class ScenePhotographer : Singleton<ScenePhotographer>
{
    private const int k_width = 960, k_height = 720;

    /// <summary>Seconds until what was put down lies still.</summary>
    private const float k_timeToSettle = 1;

    /// <summary>Width by height of the lowest place that shows the picture, which cuts off the rest above and below.</summary>
    private const float k_lowestFrame = 2.8f;

    /// <summary>Width of the picture by that of its things: round slots show what is around them, too.</summary>
    private const float k_around = 1.7f;

    /// <summary>Degrees. From higher up, things that stand far apart would look small; from lower, as while one draws, one would see table legs.</summary>
    private const float k_steepest = 20, k_flattest = 10;

    /// <summary>Of the picture around what stands in it, and degrees from its lower edge to the upper one.</summary>
    private const float k_margin = 1.04f, k_narrowest = 12, k_widest = 80;

    /// <summary>Metres below the table top within which the middle of something may be that lies on it.</summary>
    private const float k_aroundTop = 0.05f;

    /// <summary>Metres. What is nearer, or behind the eye, counts as there.</summary>
    private const float k_nearestThing = 0.1f;

    /// <summary>When what was worked on lies still and is photographed.</summary>
    private double m_settled = double.PositiveInfinity;

    private Camera? m_camera;

    /// <summary>What stands in the picture that is being taken, and in the newest one.</summary>
    private SceneObject[] m_aimedAt = [], m_shown = [];

    /// <summary>How much of the picture that is being taken its things fill.</summary>
    private Vector2 m_filled;

    private FramedPhoto? m_photo;

    /// <summary>There is a picture of the scene that stands here.</summary>
    internal bool HasPhoto => m_photo is not null && Array.Exists(m_shown, static thing => thing.IsAlive());

    /// <summary>Gives a record of the scene its newest picture, if there is one.</summary>
    internal void AddPhotoTo(VoxelPreview record)
    {
        if (!HasPhoto || m_photo is not var (photo, filled))
            return;
        record.m_photo = PictureFile.ToJpeg(photo.Width, photo.Height, photo.Pixels);
        (record.m_filledWidth, record.m_filledHeight) = (filled.X, filled.Y);
    }

    /// <summary>Takes a picture, which is there once the next frame is drawn.</summary>
    internal void Photograph()
    {
        m_settled = double.PositiveInfinity;
        m_camera.OrNull()?.SceneObject.Destroy();
        m_camera = null;
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        Vector3[] corners = [.. FindAim(stage).SelectMany(static thing => thing.SceneObject.GetAllBelow<Renderer>()).SelectMany(FindCorners)];
        if (corners.Length == 0)
            return;
        m_aimedAt = [.. stage.GetChildren().Where(static thing => !thing.IsPartOfPerson).Select(static thing => thing.SceneObject)];
        m_camera = World.CreateObject("Camera", SceneObject).Add<Camera>();
        (m_camera.Target, m_camera.ShowsSky, m_camera.Background) = (new Texture(k_width, k_height, []), GameCamera.main.ShowsSky, GameCamera.main.Background);
        m_camera.Subjects = World.Find<HomeRoom>() is { } home ? [.. home.ForPhotographs, .. m_aimedAt] : m_aimedAt;
        m_filled = Aim(m_camera, GameCamera.Head.Position, corners);
        IsIdle = false;
    }

    protected override void OnCreated()
    {
        World.Service<Handiwork>().Done.Add(FollowWork);
        IsIdle = true;
    }

    protected override void OnDestroyed() => World.Service<Handiwork>().Done.Remove(FollowWork);

    protected override void OnFrame()
    {
        if (m_camera.OrNull() is { Target: { Version: > 0 } photo } camera)
        {
            (m_photo, m_shown) = (new FramedPhoto(photo, m_filled), m_aimedAt);
            camera.SceneObject.Destroy();
            m_camera = null;
        }
        if (World.Clock.Time >= m_settled)
            Photograph();
        IsIdle = !m_camera.IsAlive() && double.IsPositiveInfinity(m_settled);
    }

    [Notice]
    private void OnSceneHasCome() => FollowWork(Handiwork.DEED.MADE);

    /// <summary>Called in each frame in which somebody moves something.</summary>
    private void FollowWork(Handiwork.DEED deed)
    {
        m_settled = World.Clock.Time + k_timeToSettle;
        IsIdle = false;
    }

    /// <summary>What lies on the table, if that is at least half of the scene: beside something large on the floor, toys would be dots.</summary>
    private NetworkObject[] FindAim(Stage stage)
    {
        NetworkObject[] shown = StageFigure.FindShown(stage);
        if (World.Find<HomeRoom>() is not { } home)
            return shown;
        NetworkObject[] onTable = [.. shown.Where(thing => home.FindHeightAboveTable(thing.Transform.Position) > -k_aroundTop)];
        return 2 * onTable.Length >= shown.Length ? onTable : shown;
    }

    /// <summary>Points a camera at what shall be seen, from the user's side, and lets it see that and what is around.</summary>
    /// <returns>How much of the picture it takes.</returns>
    private static Vector2 Aim(Camera camera, Vector3 user, Vector3[] corners)
    {
        Vector3 middle = Bounds.FromPoints(corners).Center, way = middle - user;
        float pitch = MathF.Atan2(-way.Y, way.FromAbove().Length()) * Scalar.k_radToDeg, yaw = MathF.Atan2(way.X, way.Z) * Scalar.k_radToDeg;
        Quaternion rotation = Rotation.FromEuler(Math.Clamp(pitch, k_flattest, k_steepest), yaw, 0);
        Vector3 eye = middle - rotation.Rotate(Vector3.UnitZ) * way.Length();
        Bounds seen = FindSeen(rotation);
        rotation = Rotation.LookRotation(rotation.Rotate(seen.Center with { Z = 1 }));
        camera.Transform.SetPose(eye, rotation);
        // Turned, it sees them a little differently.
        seen = FindSeen(rotation);
        var taken = new Vector2((MathF.Abs(seen.Center.X) + seen.Extents.X) * k_height / k_width, MathF.Abs(seen.Center.Y) + seen.Extents.Y) * k_margin;
        float half = MathF.Max(taken.X * k_around, taken.Y * k_lowestFrame * k_height / k_width);
        camera.FieldOfView = Math.Clamp(2 * MathF.Atan(half) * Scalar.k_radToDeg, k_narrowest, k_widest);
        return Vector2.Min(taken / MathF.Tan(camera.FieldOfView * Scalar.k_degToRad / 2), Vector2.One);

        // What they take of a picture that is a metre away.
        Bounds FindSeen(Quaternion view) => Bounds.FromPoints(Array.ConvertAll(corners, corner =>
        {
            Vector3 place = view.Inverse().Rotate(corner - eye);
            return place / MathF.Max(place.Z, k_nearestThing);
        }));
    }

    /// <summary>The corners of a box around what is drawn there, turned as it is if it has a mesh that keeps its shape.</summary>
    private static IEnumerable<Vector3> FindCorners(Renderer part)
    {
        if (part.IsBacking || part.WorldBounds.Extents == Vector3.Zero)
            return [];
        (Bounds box, Matrix4x4 toWorld) = part is MeshRenderer { Mesh: { } mesh } ? (mesh.Bounds, part.Transform.ToWorld) : (part.WorldBounds, Matrix4x4.Identity);
        return Enumerable.Range(0, 8).Select(i => Vector3.Transform(box.Corner(i), toWorld));
    }
}
