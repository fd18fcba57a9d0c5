using System.Numerics;
using Brelun.Core;
using Brelun.Physics;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>Takes pictures of single things before a plain ground.</summary>
internal sealed class Studio : IDisposable
{
    internal const int k_width = 400;
    internal const int k_height = 300;

    private const float k_fill = 1.02f;

    /// <summary>Part of half a picture's height that a thing may take when it is seen from near.</summary>
    private const float k_nearFill = 0.92f;

    /// <summary>Far above the room, so that nothing else is in the picture.</summary>
    private static readonly Vector3 s_place = new(0, 500, 1);

    private readonly GameView m_view;
    private readonly float m_lens;

    /// <param name="width">Of its pictures, in points.</param>
    internal Studio(int width = k_width, int height = k_height)
    {
        m_view = new GameView(new WindowOptions { IsHeadless = true, Width = width, Height = height });
        World = PictureWorld.StartEmpty();
        using World.Visit visit = World.Enter();
        World.Service<Lighting>().Opening = null;
        World.Xr.Rig.Head = new Pose(s_place - Vector3.UnitZ, Quaternion.Identity);
        World.Rest(8);
        m_lens = GameCamera.main.FieldOfView;
    }

    internal World World { get; }

    /// <summary>Size of the thing before the camera.</summary>
    internal float Size { get; private set; }

    /// <summary>Puts a thing before the camera, as large as the picture wants it.</summary>
    internal void Place(SceneObject thing)
    {
        thing.Get<PhysicsComponent>()?.SetIsFrozen(true);
        World.Rest(8);
        thing.Transform.Rotation = Quaternion.Identity;
        Bounds box = GameUtils.GetBounds(thing.Transform, useOnlyRenderables: true);
        Size = box.Size.Length();
        float away = MathF.Max(Size / (2 * GameCamera.main.HalfHeight * k_fill), 0.1f);
        World.Xr.Rig.Head = new Pose(s_place - new Vector3(0, -0.35f * away, away), Rotation.FromEuler(19, 0, 0));
        thing.Transform.Position += s_place - box.Center;
        World.Rest(2);
    }

    /// <summary>The thing as it stands now fills the middle of the picture, of which cards show no more.</summary>
    internal void ComeNear()
    {
        (Vector2 low, Vector2 high) = FindOutline();
        Transform eye = GameCamera.main.Transform;
        float away = Vector3.Distance(eye.Position, s_place);
        Vector2 middle = (low + high) / 2 * GameCamera.main.HalfHeight * away;
        Pose head = World.Xr.Rig.Head;
        World.Xr.Rig.Head = head with { Position = head.Position + eye.Right * middle.X + eye.Up * middle.Y };
        World.Rest(1);
        Vector2 size = (high - low) / 2;
        GameCamera.main.FieldOfView = 2 / Scalar.k_degToRad * MathF.Atan(GameCamera.main.HalfHeight * MathF.Max(size.X, size.Y) / k_nearFill);
    }

    internal void GoBack() => GameCamera.main.FieldOfView = m_lens;

    /// <summary>The lowest and highest point of the thing in the picture, counted from the middle on, in halves of the picture's height.</summary>
    private (Vector2 Low, Vector2 High) FindOutline()
    {
        Texture picture = ShootCutOut();
        (int left, int top, int right, int bottom) = FindThing(picture);
        (int middle, int height) = (picture.Width / 2, picture.Height);
        Vector2 low = new(left - middle, height / 2 - bottom + 1), high = new(right - 1 - middle, height / 2 - top);
        return (low * 2 / height, high * 2 / height);
    }

    internal byte[] Shoot(Colour ground)
    {
        GameCamera.main.Background = ground;
        return m_view.Read(World);
    }

    /// <summary>The thing alone: what is the same before black and white belongs to it.</summary>
    internal Texture ShootCutOut()
    {
        byte[] onBlack = Shoot(Colour.Black), onWhite = Shoot(Colour.White);
        for (int i = 0; i < onBlack.Length; i += 4)
        {
            int alpha = 255 - Math.Clamp(onWhite[i + 1] - onBlack[i + 1], 0, 255);
            for (int channel = i; channel < i + 3; channel++)
                onBlack[channel] = (byte)(alpha == 0 ? 0 : Math.Min(onBlack[channel] * 255 / alpha, 255));
            onBlack[i + 3] = (byte)alpha;
        }
        return new Texture(m_view.Window.Size.Width, m_view.Window.Size.Height, onBlack);
    }

    /// <summary>The part of a cut-out with the thing in it.</summary>
    internal static (int Left, int Top, int Right, int Bottom) FindThing(Texture picture)
    {
        (int left, int top, int right, int bottom) = (picture.Width, picture.Height, 0, 0);
        for (int y = 0; y < picture.Height; y++)
            for (int x = 0; x < picture.Width; x++)
                if (picture.Pixels[(y * picture.Width + x) * 4 + 3] > 0)
                    (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x + 1), y + 1);
        return (left, top, right, bottom);
    }

    internal void Remove(SceneObject thing)
    {
        thing.Destroy();
        World.Rest(2);
    }

    public void Dispose()
    {
        m_view.Dispose();
        World.Dispose();
    }
}
