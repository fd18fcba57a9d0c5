using System.Runtime.InteropServices;

namespace Brelun.Physics;

/// <summary>
/// Keeps a freely moving copy with its original. Both fall and bounce by themselves; a message says where the original
/// was, which is compared to where the copy was at the same time. What is between them goes away little by little.
/// </summary>
internal sealed class CopiedMotion(RigidBody body)
{
    /// <summary>Part of the error that goes in a second, at first.</summary>
    private const float k_easing = 6;

    /// <summary>Metres from its original at which a copy jumps there.</summary>
    private const float k_farthestBehind = 1;

    /// <summary>Metres, degrees, and metres a second: below them the copy is left in peace.</summary>
    private const float k_smallOffset = 0.001f;
    private const float k_smallTurn = 0.5f;
    private const float k_smallChange = 0.2f;

    /// <summary>Metres a second squared: a speed that changes faster was changed by more than gravity.</summary>
    private const float k_fall = 15;
    private const int k_longestMemory = 32;

    /// <summary>Metres a second below which an original lies still.</summary>
    private const float k_stillness = 0.001f;

    /// <summary>Seconds that a copy may lie elsewhere than its resting original: word of a new push needs as long.</summary>
    private const float k_patience = 0.3f;

    /// <summary>Seconds after which it is put there, asleep: in a pile the other copies push it away again and again.</summary>
    private const float k_longestPatience = 1;

    /// <summary>Seconds in which the stage finds its place and a newcomer is told everything.</summary>
    internal const float k_timeToArrive = 2;

    /// <summary>Metres that a resting copy may be from where its original lies; two piles never settle quite alike.</summary>
    private const float k_restingOffset = 0.004f;
    private const float k_restingTurn = 2;

    /// <summary>How the copy moved before each of the last physics steps.</summary>
    private readonly List<Moment> m_past = [];
    private Moment? m_original;
    private Moment m_lastOriginal;

    /// <summary>The original lies or rolls on something. Whatever fell changes its speed between two messages.</summary>
    private bool m_isCarried;

    private Vector3 m_offset;
    private Quaternion m_turn = Quaternion.Identity;

    /// <summary>Where the original came to rest, in stage space. Nothing more is heard of it then, but other copies may be in the way.</summary>
    private Pose? m_rest;
    private float m_timeElsewhere;

    /// <summary>Seconds for which the copy has moved although it is in its place, or left that again and again: it leans on something and shakes.</summary>
    private float m_timeShaking;
    private double m_hurriesUntil;

    private Clock Clock => body.World.Clock;

    /// <param name="age">Seconds since the original was there.</param>
    internal void Compare(Vector3 position, Quaternion rotation, Vector3 velocity, float age)
    {
        var original = new Moment { Time = Clock.Time - age, Position = position, Rotation = rotation, Velocity = velocity };
        float fall = body.World.Physics.Gravity.Length() * (float)(original.Time - m_lastOriginal.Time);
        m_isCarried = fall > 0 && Up(velocity - m_lastOriginal.Velocity).Length() < fall / 2;
        m_lastOriginal = original;
        if (!TakeRest(position, rotation, velocity) || !body.IsSleeping || !IsAt(position, rotation, k_smallOffset, k_smallTurn))
            m_original = original;
    }

    /// <summary>Notes where the original lies, if it lies still.</summary>
    internal bool TakeRest(Vector3 position, Quaternion rotation, Vector3 velocity)
    {
        bool isStill = velocity.Length() < k_stillness;
        m_rest = isStill ? new Pose(GameUtils.WorldToStagePoint(position), GameUtils.WorldToStageRotation(rotation)) : null;
        (m_timeElsewhere, m_timeShaking) = (0, 0);
        return isStill;
    }

    /// <summary>Brings a newcomer's copy to rest at once. Whatever moves it meanwhile also wakes it, and what hangs in the air would fall.</summary>
    internal void HurryToRest() => m_hurriesUntil = Clock.Time + k_timeToArrive;

    /// <summary>Forgets the original, which is led by hand or has become this one.</summary>
    internal void Forget() => (m_original, m_rest, m_offset, m_turn) = (null, null, default, Quaternion.Identity);

    /// <summary>Brings the copy nearer to its original, before each physics step.</summary>
    internal void Step()
    {
        GoToRest();
        if (m_original is null && body.IsSleeping && m_offset.Length() <= k_smallOffset)
            return;
        var now = new Moment { Time = Clock.Time, Position = body.Position, Rotation = body.Rotation, Velocity = body.Velocity };
        if (m_past.Count == k_longestMemory)
            m_past.RemoveAt(0);
        m_past.Add(now);
        if (m_original is { } original && original.Time <= now.Time)
        {
            m_original = null;
            CompareTo(original);
        }
        Ease();
    }

    private void GoToRest()
    {
        if (m_rest is not { } rest)
            return;
        (Vector3 position, Quaternion rotation) = (GameUtils.StageToWorldPoint(rest.Position), GameUtils.StageToWorldRotation(rest.Rotation));
        bool hurries = Clock.Time < m_hurriesUntil;
        if (IsAt(position, rotation, k_restingOffset, k_restingTurn))
        {
            m_timeShaking = body.IsSleeping ? 0 : m_timeShaking + Clock.StepTime;
            // What leans would fall over again: the new pose has woken it.
            if ((hurries && !body.IsSleeping) || MathF.Max(m_timeElsewhere, m_timeShaking) > k_longestPatience)
                body.Sleep();
            m_timeElsewhere = 0;
            return;
        }
        m_timeElsewhere += Clock.StepTime;
        if (hurries || m_timeElsewhere > k_longestPatience)
            LieDown(position, rotation);
        else if (m_timeElsewhere > k_patience)
            (m_offset, m_turn) = (position - body.Position, rotation * body.Rotation.Inverse());
    }

    private void LieDown(Vector3 position, Quaternion rotation)
    {
        (m_offset, m_turn) = (default, Quaternion.Identity);
        body.LieDown(position, rotation);
    }

    private bool IsAt(Vector3 position, Quaternion rotation, float offset, float turn) =>
        Vector3.Distance(position, body.Position) <= offset && rotation.AngleTo(body.Rotation) <= turn;

    private void CompareTo(in Moment original)
    {
        Moment then = At(original.Time), now = m_past[^1];
        // Messages give the speed of the latest step, which is half a step ahead of what is shown, on the average.
        Vector3 change = original.Velocity - At(original.Time + Clock.StepTime / 2).Velocity;
        // Either may have bounced meanwhile: the next message tells more.
        bool hasBounced = Vector3.Distance(now.Velocity, then.Velocity) > k_smallChange + k_fall * (float)(now.Time - then.Time);
        if (change.Length() > k_smallChange && !hasBounced)
            ChangeVelocity(change);
        m_offset = original.Position - At(original.Time).Position;
        m_turn = original.Rotation * then.Rotation.Inverse();
        if (m_isCarried)
            StopHopping(original, (float)(now.Time - original.Time));
    }

    /// <summary>
    /// Keeps a copy that hops from hopping higher. Where it was is no help: to undo an earlier hop in the next one
    /// makes that higher. What is carried stays as high as it was.
    /// </summary>
    private void StopHopping(in Moment original, float age)
    {
        body.Velocity += Up(original.Velocity - body.Velocity);
        m_offset += Up(original.Position + original.Velocity * age - body.Position - m_offset);
    }

    /// <summary>The part of a way that goes up or down.</summary>
    private Vector3 Up(Vector3 way) => way.ProjectOn(body.World.Physics.Gravity);

    private void Ease()
    {
        float part = m_offset.Length() > k_farthestBehind ? 1 : MathF.Min(Clock.StepTime * k_easing, 1);
        Vector3 way = m_offset.Length() > k_smallOffset ? m_offset * part : default;
        Quaternion turn = m_turn.AngleTo(Quaternion.Identity) > k_smallTurn ? Quaternion.Identity.SlerpTo(m_turn, part) : Quaternion.Identity;
        if (way == default && turn == Quaternion.Identity)
            return;
        m_offset -= way;
        m_turn = turn.Inverse() * m_turn;
        body.MovePosition(body.Position + way);
        body.MoveRotation(turn * body.Rotation);
        foreach (ref Moment moment in CollectionsMarshal.AsSpan(m_past))
            (moment.Position, moment.Rotation) = (moment.Position + way, turn * moment.Rotation);
    }

    /// <summary>Changes the speed as if it had been so all the time: the past bends back from the present.</summary>
    private void ChangeVelocity(Vector3 change)
    {
        body.Velocity += change;
        double now = Clock.Time;
        foreach (ref Moment moment in CollectionsMarshal.AsSpan(m_past))
        {
            moment.Velocity += change;
            moment.Position -= change * (float)(now - moment.Time);
        }
    }

    private Moment At(double time)
    {
        int next = 0;
        while (next < m_past.Count && m_past[next].Time < time)
            next++;
        if (next == 0 || next == m_past.Count)
            return m_past[Math.Max(next - 1, 0)];
        Moment a = m_past[next - 1], b = m_past[next];
        float part = (float)((time - a.Time) / (b.Time - a.Time));
        return new Moment
        {
            Time = time,
            Position = Vector3.Lerp(a.Position, b.Position, part),
            Rotation = a.Rotation.LerpTo(b.Rotation, part),
            Velocity = Vector3.Lerp(a.Velocity, b.Velocity, part),
        };
    }

    private struct Moment
    {
        internal double Time;
        internal Vector3 Position;
        internal Quaternion Rotation;
        internal Vector3 Velocity;
    }
}
