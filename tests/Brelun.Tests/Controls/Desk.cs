/*
 * Turns a mouse position in pixels and key presses into the DeskEvents of a window and sends them
 * to the world's desk, where the DeskControls added by the constructor act on them as frames pass.
 * ToWindow goes the other way, from the world to a pixel for Move.
 */
using Brelun.Controls;
using Platform.Input;
using Platform.Maths;

namespace Brelun.Tests.Controls;

/// <summary>Mouse and keyboard before a picture of 1280 by 720, with the controls that read them.</summary>
internal sealed class Desk
{
    private const int k_width = 1280;
    private const int k_height = 720;

    private readonly World m_world;

    internal Desk(World world)
    {
        m_world = world;
        world.CreateObject("Desk controls").Add<DeskControls>();
    }

    internal Vector2 Mouse { get; private set; } = new(k_width / 2, k_height / 2);

    /// <summary>Where a point of the world is seen, in pixels from the upper left.</summary>
    internal Vector2 ToWindow(Vector3 point)
    {
        Pose head = m_world.Xr.Rig.Head;
        Vector3 local = head.Rotation.Inverse().Rotate(point - head.Position);
        // Half of a 50 degree view at that depth. A point straight ahead gives 640, 360. It must
        // lie before the eyes, as a depth of 0 divides by zero.
        float half = MathF.Tan(25 * Scalar.k_degToRad) * local.Z;
        return new Vector2((local.X / half / (16f / 9) + 1) / 2 * k_width, (1 - local.Y / half) / 2 * k_height);
    }

    internal void Move(Vector2 to)
    {
        Vector2 way = to - Mouse;
        Mouse = to;
        // Both axes are measured in picture heights, with Y upwards: 72 pixels down are (0, -0.1).
        Send(new DeskEvent(DeskEventKind.Move) { Position = Place, Way = new Vector2(way.X, -way.Y) / k_height });
    }

    internal void Press(Key key, Key letter = Key.None) =>
        Send(key > Key.Mouse
            ? new DeskEvent(DeskEventKind.ButtonDown) { Key = key, Position = Place }
            : new DeskEvent(DeskEventKind.KeyDown) { Key = key, Letter = letter });

    internal void Release(Key key) =>
        Send(key > Key.Mouse ? new DeskEvent(DeskEventKind.ButtonUp) { Key = key, Position = Place } : new DeskEvent(DeskEventKind.KeyUp) { Key = key });

    /// <param name="notches">Away from the user.</param>
    internal void Wheel(float notches) => Send(new DeskEvent(DeskEventKind.Wheel) { Way = new Vector2(0, notches) });

    internal void Type(string text) => Send(new DeskEvent(DeskEventKind.Text) { Text = text });

    internal void LoseFocus() => Send(new DeskEvent(DeskEventKind.FocusLost));

    /// <summary>
    /// Runs from the lower left: pixel 320, 180 becomes (0.25, 0.75).
    /// </summary>
    private Vector2 Place => new(Mouse.X / k_width, 1 - Mouse.Y / k_height);

    private void Send(DeskEvent e) => m_world.Desk.Send(e);
}
