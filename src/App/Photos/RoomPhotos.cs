using System.Numerics;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.UI;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>The pictures of the first question, on the buttons of the first page and behind the web pages, taken in the program's own room.</summary>
internal sealed class RoomPhotos : IDisposable
{
    /// <summary>Twice as large as a screen of 1920 by 1080 shows them.</summary>
    private const int k_width = 860, k_height = 604;

    /// <summary>Height of pictures on buttons: the rest above and below is cut off.</summary>
    private const int k_buttonHeight = 268;

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = k_width, Height = k_height });
    private readonly World m_world = PictureWorld.StartEmpty();
    private readonly string m_folder;

    private RoomPhotos(string folder) => m_folder = folder;

    internal static void Take(string folder)
    {
        using var photos = new RoomPhotos(folder);
        photos.Photograph();
    }

    public void Dispose()
    {
        m_view.Dispose();
        m_world.Dispose();
    }

    private void Photograph()
    {
        using World.Visit visit = m_world.Enter();
        // The eyes point at nothing.
        m_world.Xr.Rig.Head = new Pose(2 * Vector3.UnitY, Rotation.FromEuler(-90, 0, 0));
        foreach (Photo photo in Photo.All)
        {
            GameManager.Instance.GetStage()!.ClearStage();
            SceneObject props = m_world.CreateObject(photo.Name);
            photo.Arrange(props);
            m_world.Xr.Rig.Right.IsRaised = photo.Hand is not null;
            m_world.Xr.Rig.Right.Pose = photo.Hand ?? Pose.Identity;
            // Its menu would hide what it points at.
            PlayerManager.Instance.GetLocalPlayer()?.GetBodyPart(BPNode.RightHand)?.GetHandUI()?.IsHidden = true;
            m_world.Rest(PictureWorld.k_framesToRest);
            Camera camera = GameCamera.main;
            camera.Transform.SetPose(photo.Camera.Position, photo.Camera.Rotation);
            camera.FieldOfView = photo.Lens;
            int height = photo.IsWhole ? k_height : k_buttonHeight;
            byte[] pixels = m_view.Read(m_world).AsSpan((k_height - height) / 2 * k_width * 4, height * k_width * 4).ToArray();
            props.Destroy();
            PictureFile.SavePng(Path.Combine(m_folder, photo.Name + ".png"), k_width, height, pixels);
        }
    }
}
