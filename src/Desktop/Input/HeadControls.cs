/*
 * Moves the rig's head by mouse and keys. The angles kept here are what counts for its rotation:
 * Update builds that anew from them each time, but takes the position from the rig and adds to it,
 * so a head moved elsewhere walks on from there.
 */
using Platform.Xr;
using SDL;
using static SDL.SDL_Scancode;

namespace Desktop.Input;

/// <summary>Walking and looking around.</summary>
internal sealed class HeadControls
{
    private const float k_walkingSpeed = 1.4f;
    private const float k_runningSpeed = 3.6f;
    private const float k_liftSpeed = 0.7f;

    /// <summary>Degrees for a way of the mouse as long as the window is high.</summary>
    private const float k_lookingTurn = 110;

    private const float k_lowestHead = 0.3f;
    private const float k_highestHead = 2.6f;

    private static readonly Vector3 s_start = new(0, 1.6f, 0);

    /// <summary>
    /// Degrees: X is the heading, Y the pitch.
    /// </summary>
    private Vector2 m_angles = new(0, 20);

    internal Pose Start => new(s_start, Rotation.FromEuler(m_angles.Y, m_angles.X, 0));

    internal void Recentre(SimulatedRig rig)
    {
        // Before Start is read, which is built from these angles.
        m_angles = new Vector2(0, 20);
        rig.Head = Start;
    }

    internal void Update(SimulatedRig rig, MouseAndKeys input, bool walks, float delta)
    {
        if (input.IsHeld(MouseButton.Right))
        {
            // A tenth of the window's height turns the head by 11 degrees.
            m_angles += new Vector2(input.Way.X, -input.Way.Y) * k_lookingTurn;
            m_angles.Y = Math.Clamp(m_angles.Y, -85, 85);
        }
        Vector3 position = rig.Head.Position;
        if (walks)
        {
            var way = new Vector3(input.Axis(SDL_SCANCODE_A, SDL_SCANCODE_D), 0, input.Axis(SDL_SCANCODE_S, SDL_SCANCODE_W));
            float speed = input.IsHeld(SDL_SCANCODE_LSHIFT) ? k_runningSpeed : k_walkingSpeed;
            // Only the heading turns the way, so looking up or down neither slows the walk nor
            // lifts it. Normalising keeps two keys at once from being faster than one.
            position += Rotation.FromEuler(0, m_angles.X, 0).Rotate(way.NormalisedOrZero()) * (speed * delta);
            position.Y += input.Axis(SDL_SCANCODE_C, SDL_SCANCODE_SPACE) * k_liftSpeed * delta;
            position.Y = Math.Clamp(position.Y, k_lowestHead, k_highestHead);
        }
        rig.Head = new Pose(position, Rotation.FromEuler(m_angles.Y, m_angles.X, 0));
    }
}
