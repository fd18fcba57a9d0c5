using Brelun.Physics;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;

namespace Brelun.Tests.Physics;

/// <summary>
/// Sees everything late, looks only now and then, and presses keys fully, never for quite as long as they should be. It
/// climbs, flies once round the lamp, and lands along the table.
/// </summary>
internal sealed class ClumsyPilot(Desk desk, AirplaneController plane, Vector3 lamp, Random random)
{
    private const float k_late = 0.3f, k_looking = 0.1f;

    /// <summary>What a key does in a second, as the pilot has it in mind: degrees, and metres.</summary>
    private const float k_turn = 100, k_climb = 0.45f;

    /// <summary>Metres: around the lamp, above the floor, and where it begins to land, from the middle of the table.</summary>
    private const float k_round = 1.5f, k_cruise = 1.55f, k_approach = 1.9f, k_above = 0.25f;

    private readonly Queue<Sight> m_sights = new();
    private readonly Dictionary<Key, float> m_held = [];
    private float m_looked, m_turned, m_climbed, m_angle, m_lastAngle = float.NaN;
    private Phase m_phase;

    /// <summary>Of the table, from which it lands: 1 is the right one.</summary>
    private int m_end = 1;

    private readonly record struct Sight(float Time, Vector3 Place, Vector3 Way);

    private enum Phase { Climbing, Rounding, Approaching, Landing }

    internal bool IsLanding => m_phase == Phase.Landing;

    internal void LetGo()
    {
        foreach (Key key in m_held.Keys)
            desk.Release(key);
        m_held.Clear();
    }

    internal void Fly(float time)
    {
        m_sights.Enqueue(new Sight(time, plane.Transform.Position, plane.Transform.Forward));
        foreach (Key key in m_held.Keys.Where(key => m_held[key] <= time).ToArray())
        {
            desk.Release(key);
            m_held.Remove(key);
        }
        while (m_sights.Peek().Time < time - k_late)
            m_sights.Dequeue();
        if (time < m_looked + k_looking)
            return;
        m_looked = time;
        Decide(m_sights.Peek(), time);
    }

    private void Decide(in Sight sight, float time)
    {
        Vector3 place = sight.Place, fromLamp = (place - lamp) with { Y = 0 };
        Count(fromLamp);
        switch (m_phase)
        {
            case Phase.Climbing:
                Press(Key.W, 1, time);
                if (place.Y > 0.25f)
                    GoRound(sight, fromLamp, time);
                if (place.Y > k_cruise - 0.2f)
                    m_phase = Phase.Rounding;
                break;
            case Phase.Rounding:
                GoRound(sight, fromLamp, time);
                Climb(k_cruise - place.Y, time);
                if (MathF.Abs(m_angle) > 400)
                    m_phase = Phase.Approaching;
                break;
            case Phase.Approaching:
                Vector3 gate = HomeRoom.TableTop + new Vector3(m_end * k_approach, k_above, 0);
                Turn(sight.Way, gate - place, time);
                // There may be something on the table.
                Climb(gate.Y + 0.2f - place.Y, time);
                if (((gate - place) with { Y = 0 }).Length() < 0.5f)
                    m_phase = Phase.Landing;
                break;
            case Phase.Landing:
                Vector3 way = HomeRoom.TableTop - place;
                bool isOver = MathF.Abs(way.X) < 0.9f && MathF.Abs(way.Z) < 0.4f;
                if (isOver ? way.X * m_end > 0.5f && way.Y < -0.2f : way.X * m_end > 0)
                {
                    // Missed it: once more, from this end.
                    (m_phase, m_end) = (Phase.Approaching, -m_end);
                    break;
                }
                if (isOver)
                    Press(Key.S, 0.3f, time);
                else
                    Climb(way.Y + k_above, time);
                if (!isOver || way.Y < -0.15f)
                    Turn(sight.Way, way - new Vector3(m_end * 0.5f, 0, 0), time);
                break;
        }
    }

    private void Count(Vector3 fromLamp)
    {
        float angle = Heading(fromLamp);
        if (m_phase == Phase.Rounding && !float.IsNaN(m_lastAngle))
            m_angle += Scalar.TurnBetween(m_lastAngle, angle);
        m_lastAngle = angle;
    }

    /// <summary>With the lamp to its right.</summary>
    private void GoRound(in Sight sight, Vector3 fromLamp, float time)
    {
        Vector3 outwards = Vector3.Normalize(fromLamp), along = Vector3.Cross(Vector3.UnitY, outwards);
        Turn(sight.Way, along + outwards * Math.Clamp(k_round - fromLamp.Length(), -1, 1), time);
    }

    private void Turn(Vector3 way, Vector3 wanted, float time)
    {
        float error = Scalar.TurnBetween(Heading(way), Heading(wanted));
        if (MathF.Abs(error) > 8 && time >= m_turned)
            m_turned = Press(error > 0 ? Key.D : Key.A, MathF.Abs(error) / k_turn, time) + k_late;
    }

    private static float Heading(Vector3 way) => MathF.Atan2(way.X, way.Z) * Scalar.k_radToDeg;

    private void Climb(float error, float time)
    {
        if (MathF.Abs(error) > 0.1f && time >= m_climbed)
            m_climbed = Press(error > 0 ? Key.Up : Key.Down, MathF.Abs(error) / k_climb, time) + k_late;
    }

    /// <returns>When it lets go.</returns>
    private float Press(Key key, float seconds, float time)
    {
        if (!m_held.ContainsKey(key))
            desk.Press(key);
        return m_held[key] = time + MathF.Min(seconds, 1) * (0.75f + random.NextSingle() * 0.5f);
    }
}
