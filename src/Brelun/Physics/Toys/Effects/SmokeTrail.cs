namespace Brelun.Physics;

/// <summary>A ribbon of smoke. Its points drift with the wind, rise and fade.</summary>
public sealed class SmokeTrail : Component
{
    /// <summary>Of gravity, upwards.</summary>
    private const float k_rising = 0.5f;

    /// <summary>How fast the wind takes it along, as a share in a second.</summary>
    private const float k_drifting = 5;

    private const float k_opacity = 0.95f;

    /// <summary>Frames may be short; more points than that don't look better.</summary>
    private const float k_pointsASecond = 40;

    /// <summary>Metres from the eye: whoever flies behind would see only smoke.</summary>
    private const float k_hidden = 0.15f, k_whole = 0.6f;

    private static readonly Material s_smoke = new(Shading.Unlit, Colour.White) { IsTransparent = true, Texture = MakeSoftEdges() };

    private TrailPoint[] m_points = [];
    private int m_first;
    private int m_count;
    private SmokeEmitter m_emitter = null!;
    private RigidBody m_body = null!;
    private PhysicsComponent m_physics = null!;
    private LineRenderer m_line = null!;
    private float m_timeToLive;
    private float m_toNext;
    private bool m_isEmitting = true;

    private struct TrailPoint
    {
        internal Vector3 Position, Velocity;
        internal float TimeLeft;
    }

    internal static SmokeTrail Begin(SmokeEmitter emitter, RigidBody body, PhysicsComponent physics)
    {
        SceneObject trail = emitter.World.CreateObject("Smoke");
        var line = trail.Add<LineRenderer>(line =>
        {
            (line.Material, line.CastsShadows, line.IsInWorldSpace) = (s_smoke, false, true);
            line.StartColour = line.EndColour = emitter.m_smokeColor.WithAlpha(k_opacity);
        });
        return trail.Add<SmokeTrail>(smoke =>
        {
            (smoke.m_emitter, smoke.m_body, smoke.m_physics, smoke.m_line) = (emitter, body, physics, line);
            smoke.m_timeToLive = emitter.m_timeToLive;
            smoke.m_points = new TrailPoint[(int)(emitter.m_timeToLive * k_pointsASecond) + 3];
            line.Points = new Vector3[smoke.m_points.Length + 1];
            line.Strengths = new float[smoke.m_points.Length + 1];
            line.Count = 0;
        });
    }

    public void StopEmittingAndDestroyWhenDone() => m_isEmitting = false;

    /// <summary>As if it began now.</summary>
    [Agreed]
    public void ResetIt() => m_line.Count = m_count = 0;

    protected override void OnLateFrame()
    {
        float delta = World.Clock.FrameDelta;
        if (m_isEmitting && m_emitter.IsAlive())
            Emit(delta);
        Move(delta);
        if (m_count == 0 && !m_isEmitting)
            SceneObject.Destroy();
        else
            Draw();
    }

    private void Emit(float delta)
    {
        m_toNext -= delta;
        if (m_toNext > 0 || m_count == m_points.Length)
            return;
        m_toNext = MathF.Max(m_toNext + 1 / k_pointsASecond, 0);
        Vector3 place = m_emitter.Transform.Position;
        m_points[(m_first + m_count++) % m_points.Length] = new TrailPoint
        {
            Position = place,
            Velocity = m_body.VelocityAt(place) * m_emitter.m_startSpeedFromRigidBodyMult + WindAt(place) * m_emitter.m_windMultiplier,
            TimeLeft = m_timeToLive,
        };
    }

    private void Move(float delta)
    {
        Vector3 rise = m_physics.IsAlive() ? -m_physics.GetGravity() * k_rising : Vector3.UnitY;
        for (int i = 0; i < m_count; i++)
        {
            ref TrailPoint point = ref m_points[(m_first + i) % m_points.Length];
            point.TimeLeft -= delta;
            point.Velocity = point.Velocity.LerpTo(WindAt(point.Position), delta * k_drifting);
            point.Position += point.Velocity * delta + rise * (delta * delta);
        }
        while (m_count > 0 && m_points[m_first].TimeLeft <= 0)
            (m_first, m_count) = ((m_first + 1) % m_points.Length, m_count - 1);
    }

    /// <summary>From the newest on.</summary>
    private void Draw()
    {
        int at = 0;
        Vector3 eye = GameCamera.main.Transform.Position;
        if (m_isEmitting && m_emitter.IsAlive())
        {
            float scale = m_emitter.Transform.WorldScale.X;
            (m_line.StartWidth, m_line.EndWidth) = (m_emitter.m_width.X * scale, m_emitter.m_width.Y * scale);
            Add(m_emitter.Transform.Position, m_timeToLive);
        }
        for (int i = m_count - 1; i >= 0; i--)
        {
            TrailPoint point = m_points[(m_first + i) % m_points.Length];
            Add(point.Position, point.TimeLeft);
        }
        m_line.Count = at;

        void Add(Vector3 place, float timeLeft)
        {
            m_line.Points[at] = place;
            m_line.Strengths![at++] = timeLeft / m_timeToLive * Scalar.InverseLerp(k_hidden, k_whole, Vector3.Distance(eye, place));
        }
    }

    private static Texture MakeSoftEdges()
    {
        const int points = 16;
        byte[] pixels = new byte[points * 4];
        pixels.AsSpan().Fill(255);
        for (int i = 0; i < points; i++)
            pixels[i * 4 + 3] = (byte)(255 * MathF.Sqrt(MathF.Sin(MathF.PI * (i + 0.5f) / points)));
        return new Texture(1, points, pixels);
    }

    private Vector3 WindAt(Vector3 place) => WindManager.Instance.OrNull()?.GetWindAt(place) ?? default;
}
