namespace Brelun.Xr;

/// <summary>What the user does with the thing: drags it, walks with it, turns it, lifts it by the wheel.</summary>
internal sealed partial class Dragging
{
    /// <summary>Let go at this speed it is thrown, else put down.</summary>
    private const float k_throwingSpeed = 0.6f;

    /// <summary>Farther than this above every surface, a thing that can't fall was put there on purpose.</summary>
    private const float k_floating = 0.05f;

    /// <summary>Part of the way to its feet in a second.</summary>
    private const float k_uprighting = 12;

    /// <summary>Height of its up direction.</summary>
    private const float k_upright = 0.9999f;

    /// <summary>It lay there, and the user doesn't turn it.</summary>
    private bool m_standsUp;

    /// <summary>As far from the eyes as the wheel lets it go.</summary>
    private float m_reach;

    /// <summary>Mouse or person have moved since it was taken.</summary>
    private bool m_isStirred;

    /// <summary>So far before the eyes it goes along with a person who walks or looks around; null while it is dragged.</summary>
    private float? m_companionDepth;

    private Vector2 m_restingMouse;
    private Pose m_lastHead;
    private Vector3 m_lastSight;
    private float m_speed;

    internal void Turn(Quaternion turn)
    {
        m_hand = new Pose(turn.Rotate(m_hand.Position), turn * m_hand.Rotation);
        m_standsUp = false;
    }

    private void Take(in HandInput input, in HeldThing held)
    {
        m_thing = held.SceneObject;
        m_standsUp = held.StandsUp;
        (m_isStirred, m_companionDepth) = (false, null);
        (m_lastHead, m_restingMouse, m_lastSight) = (input.Head, input.Aim.Mouse, input.Aim.Ray.Direction);
        m_lastPlace = m_waitingPlace = HandAt(input, m_depth).ToWorld(held.Grip).Position;
        (m_speed, m_velocity, m_lastRise, m_settlingTime) = (0, default, 0, 0);
        m_reach = !held.Falls && FindSurface(input, held, isPassing: false, out _) > m_depth + k_floating ? m_depth : HandControls.k_farthest;
    }

    private void NoteMoves(in HandInput input)
    {
        const float stir = 0.005f;
        Vector3 sight = input.Aim.Ray.Direction;
        // Some frames see no event of the mouse though it moves.
        m_speed = Scalar.Lerp(Vector3.Distance(sight, m_lastSight) * m_depth / input.Delta, m_speed, MathF.Exp(-input.Delta * 40));
        m_lastSight = sight;
        if (input.Head != m_lastHead)
        {
            m_companionDepth ??= m_depth;
            m_isStirred = true;
            (m_lastHead, m_restingMouse) = (input.Head, input.Aim.Mouse);
        }
        else if (Vector2.Distance(input.Aim.Mouse, m_restingMouse) > stir)
        {
            m_companionDepth = null;
            m_isStirred = true;
        }
    }

    private void Lift(float push, float? surface)
    {
        m_isStirred = true;
        m_companionDepth = null;
        m_reach = HandControls.Push(m_depth, push);
        if (m_reach >= surface)
            m_reach = HandControls.k_farthest;
    }

    private void StandUp(in HandInput input, in HeldThing held)
    {
        Vector3 up = held.SceneObject.Transform.Up;
        input.Tracker!.TurnInHand(Quaternion.Identity.SlerpTo(Rotation.FromTo(up, Vector3.UnitY), 1 - MathF.Exp(-k_uprighting * input.Delta)));
        m_standsUp = up.Y < k_upright;
    }
}
