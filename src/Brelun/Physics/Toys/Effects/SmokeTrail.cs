namespace Brelun.Physics;

/// <summary>Smoke behind a toy, or a line in the air. Its points drift with the wind, rise and fade.</summary>
public sealed class SmokeTrail : Component
{
    /// <summary>How fast smoke rises, as a part of gravity.</summary>
    private const float k_rising = 0.5f;

    /// <summary>How fast the wind takes it along, as a share in a second.</summary>
    private const float k_drifting = 5;

    private const float k_opacity = 0.95f;

    /// <summary>Most points of the trail in a second. Frames may be short; more points than that don't look better.</summary>
    private const float k_pointsASecond = 40;

    /// <summary>Least way from one point to the next, in widths of the smoke.</summary>
    private const float k_closest = 1.2f;

    /// <summary>How much the line is seen within its puffs.</summary>
    private const float k_core = 0.3f;
    private static readonly Vector2 s_puffs = new(2, 2.4f);

    /// <summary>Metres from the eye at which smoke is hidden, and at which all of it is seen: whoever flies behind would see only smoke.</summary>
    private const float k_hidden = 0.15f, k_whole = 0.6f;

    private static readonly Material s_line = new(Shading.Unlit, Colour.White) { IsTransparent = true, Texture = MakeSoftEdges() };

    private TrailPoint[] m_points = [];
    private int m_first;
    private int m_count;
    private SmokeEmitter m_emitter = null!;
    private RigidBody m_body = null!;
    private PhysicsComponent m_physics = null!;
    private Vector2 m_width;

    private LineRenderer m_line = null!;

    /// <summary>The smoke around the line; none for mere lines in the air.</summary>
    private SmokePuffs? m_puffs;
    private float m_timeToLive;
    private float m_toNext;
    private int m_number;
    private bool m_isEmitting = true;

    private struct TrailPoint
    {
        internal Vector3 Position, Velocity;
        internal float TimeLeft;
        internal int Number;
    }

    internal static SmokeTrail Begin(SmokeEmitter emitter, RigidBody body, PhysicsComponent physics) => emitter.World.CreateObject("Smoke").Add<SmokeTrail>(smoke =>
    {
        (smoke.m_emitter, smoke.m_body, smoke.m_physics) = (emitter, body, physics);
        smoke.m_timeToLive = emitter.m_timeToLive;
        smoke.m_points = new TrailPoint[(int)(emitter.m_timeToLive * k_pointsASecond) + 3];
        smoke.m_line = smoke.AddLine(emitter.m_smokeColor);
        if (emitter is not ContrailEmitter)
            smoke.m_puffs = new SmokePuffs(smoke.SceneObject, emitter.m_smokeColor);
    });

    private LineRenderer AddLine(Colour colour) => SceneObject.Add<LineRenderer>(line =>
    {
        (line.Material, line.CastsShadows, line.IsInWorldSpace) = (s_line, false, true);
        line.StartColour = line.EndColour = colour.WithAlpha(k_opacity);
        line.Points = new Vector3[m_points.Length + 1];
        line.Strengths = new float[m_points.Length + 1];
        line.Count = 0;
    });

    public void StopEmittingAndDestroyWhenDone() => m_isEmitting = false;

    /// <summary>Begins the trail anew.</summary>
    [Agreed]
    public void ResetIt() => m_count = 0;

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
        Vector3 place = m_emitter.Transform.Position;
        // Behind a standing toy they would all lie in one.
        bool isNear = m_count > 0 && Vector3.Distance(PointAt(m_count - 1).Position, place) < k_closest * m_emitter.m_width.X * m_emitter.Transform.WorldScale.X;
        if (m_toNext > 0 || m_count == m_points.Length || isNear)
            return;
        m_toNext = MathF.Max(m_toNext + 1 / k_pointsASecond, 0);
        m_points[(m_first + m_count++) % m_points.Length] = new TrailPoint
        {
            Position = place,
            Velocity = m_body.VelocityAt(place) * m_emitter.m_startSpeedFromRigidBodyMult + WindAt(place) * m_emitter.m_windMultiplier,
            TimeLeft = m_timeToLive,
            Number = m_number++,
        };
    }

    private void Move(float delta)
    {
        Vector3 rise = m_physics.IsAlive() ? -m_physics.GetGravity() * k_rising : Vector3.UnitY;
        for (int i = 0; i < m_count; i++)
        {
            ref TrailPoint point = ref PointAt(i);
            point.TimeLeft -= delta;
            point.Velocity = point.Velocity.LerpTo(WindAt(point.Position), delta * k_drifting);
            point.Position += point.Velocity * delta + rise * (delta * delta);
        }
        while (m_count > 0 && m_points[m_first].TimeLeft <= 0)
            (m_first, m_count) = ((m_first + 1) % m_points.Length, m_count - 1);
    }

    /// <summary>Draws the trail, from the newest point on.</summary>
    private void Draw()
    {
        Vector3 eye = GameCamera.main.Transform.Position;
        if (m_isEmitting && m_emitter.IsAlive())
            m_width = m_emitter.m_width * m_emitter.Transform.WorldScale.X;
        DrawLine(eye, m_puffs is null ? 1 : k_core);
        if (m_puffs is not null)
            DrawPuffs(m_puffs, eye);
    }

    private void DrawLine(Vector3 eye, float strength)
    {
        (LineRenderer line, int at) = (m_line, 0);
        (line.StartWidth, line.EndWidth) = (m_width.X, m_width.Y);
        if (m_isEmitting && m_emitter.IsAlive())
            Add(m_emitter.Transform.Position, m_timeToLive);
        for (int i = m_count - 1; i >= 0; i--)
            Add(PointAt(i).Position, PointAt(i).TimeLeft);
        line.Count = at;

        void Add(Vector3 place, float timeLeft)
        {
            line.Points[at] = place;
            line.Strengths![at++] = strength * timeLeft / m_timeToLive * SeenFrom(eye, place);
        }
    }

    private void DrawPuffs(SmokePuffs puffs, Vector3 eye)
    {
        puffs.Clear();
        Vector3? newer = m_isEmitting && m_emitter.IsAlive() ? m_emitter.Transform.Position : null;
        for (int i = m_count - 1; i >= 0; i--)
        {
            TrailPoint point = PointAt(i);
            float age = 1 - Scalar.Clamp01(point.TimeLeft / m_timeToLive);
            puffs.Add(point.Position, newer ?? point.Position, point.Number, Scalar.Lerp(m_width.X * s_puffs.X, m_width.Y * s_puffs.Y, MathF.Sqrt(age)), age,
                SeenFrom(eye, point.Position));
            newer = point.Position;
        }
    }

    private ref TrailPoint PointAt(int i) => ref m_points[(m_first + i) % m_points.Length];

    private static float SeenFrom(Vector3 eye, Vector3 place) => Scalar.InverseLerp(k_hidden, k_whole, Vector3.Distance(eye, place));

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
