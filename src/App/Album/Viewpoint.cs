using System.Numerics;
using Brelun.Xr;
using Desktop.Graphics;
using Platform.Driver;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>Where pictures are taken from: the eyes of a user, or elsewhere in the room, without the cards before these eyes.</summary>
internal sealed class Viewpoint
{
    private readonly World m_world;
    private readonly (Pose Place, float Lens)? m_elsewhere;

    internal Viewpoint(DriverCall call)
    {
        m_world = call.World;
        if (!call.HasMore)
            return;
        Vector3 place = call.Point();
        float yaw = call.Number("yaw"), pitch = call.Number("pitch");
        m_elsewhere = (new Pose(place, Rotation.FromEuler(pitch, yaw, 0)), call.Number("lens"));
    }

    /// <summary>Draws the world as it is now. Four bytes a point.</summary>
    internal byte[] Take(GameView view, int width, int height)
    {
        using World.Visit visit = m_world.Enter();
        Camera camera = GameCamera.main;
        (Vector3 position, Quaternion rotation, float lens) = (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);
        if (m_elsewhere is { } elsewhere)
        {
            camera.Transform.SetPose(elsewhere.Place.Position, elsewhere.Place.Rotation);
            camera.FieldOfView = elsewhere.Lens;
            LessonsCommand.HideCards(m_world);
        }
        byte[] points = view.Read(m_world);
        camera.Transform.SetPose(position, rotation);
        camera.FieldOfView = lens;
        (int drawnWidth, int drawnHeight) = view.Window.Size;
        return TextureResampler.Resample(new Texture(drawnWidth, drawnHeight, points), width, height).Pixels;
    }
}
