using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>A fan that makes the wind of the whole room. Who operates it sees the gusts.</summary>
public sealed partial class WindController : NetworkObject, I_KeyDriven
{
    /// <summary>The weakest and the strongest wind in metres a second, and the widest and the finest gusts.</summary>
    private const float k_slowest = 0.03f, k_fastest = 100, k_leastNoise = 0.1f, k_mostNoise = 1000;

    /// <summary>Metres a second by which the wind changes in a second, with the stick all the way.</summary>
    private const float k_speedChange = 0.2f, k_noiseChange = 10;

    private const float k_deadZone = 0.1f;
    private const string k_speedKey = "WND_S", k_noiseKey = "WND_N";
    private const float k_kilometresAnHour = 0.001f * 3600;

    /// <summary>Turns of the fan a second, and how many more for each metre a second.</summary>
    private const float k_leastSpin = 0.4f, k_spin = 1.5f, k_mostSpin = 6;

    private readonly KeyGroup m_keys = new("Wind",
        ToyKeys.ForwardBack("Stronger, weaker", PadAxis.LeftAlong),
        ToyKeys.HigherLower("Finer, wider gusts", PadAxis.RightAlong)) { Icon = Icons.Wind };

    private InputSocket m_inputSocket = null!;
    private float m_windSpeed = 0.1f, m_noiseScale = 0.1f;

    KeyGroup I_KeyDriven.Keys => m_keys;

    internal float WindSpeed => m_windSpeed;

    /// <param name="windSpeed">Metres a second.</param>
    /// <param name="noiseScale">The larger, the smaller the gusts.</param>
    public void SetWindParams(float windSpeed, float noiseScale)
    {
        if (m_networkView.OrNull() is { } view)
            view.Call(nameof(OnSetP), To.All, windSpeed, noiseScale);
        else
            Take(windSpeed, noiseScale);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_vfxParent.SetActive(false);
    }

    protected override void OnStart()
    {
        base.OnStart();
        foreach (InputCodeAxis axis in (ReadOnlySpan<InputCodeAxis>)[InputCodeAxis.L_VERT, InputCodeAxis.R_VERT])
            m_inputSocket.RegisterAxisUse(axis, transmitToOthers: false, k_deadZone);
    }

    protected override void OnFrame()
    {
        if (IsNetworkViewMine)
            FollowSticks();
        float gust = WindManager.Instance.GetWindGustMultAt(Transform.Position);
        ShowGust(gust);
        m_textMesh.SetText(FormattableString.Invariant($"{m_windSpeed * k_kilometresAnHour:0.00} {gust - 1:0.00}<br>{m_noiseScale:0.00}"));
    }

    protected override void OnPhysicsStep() => WindManager.Instance.WindReport(Transform.Forward * m_windSpeed, m_noiseScale, 0);

    protected override void OnDisabled() => WindManager.Instance.OrNull()?.WindReport(Vector3.Zero, 0, 0);

    protected override void TellNewcomer(Player newcomer) => m_networkView!.RPC_Player(nameof(OnSetP), newcomer, m_windSpeed, m_noiseScale);

    public override void SaveDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.SaveDataEvent(myPersistence, binaryDataRepository);
        myPersistence.SaveData(k_speedKey, m_windSpeed);
        myPersistence.SaveData(k_noiseKey, m_noiseScale);
    }

    /// <summary>Loads wind and gusts. Scenes of earlier versions have neither.</summary>
    public override void LoadDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.LoadDataEvent(myPersistence, binaryDataRepository);
        if (myPersistence.LoadData(k_speedKey) is float speed && myPersistence.LoadData(k_noiseKey) is float noise)
            SetWindParams(speed, noise);
    }

    [Notice]
    private void InputConnectedEvent() => m_vfxParent.SetActive(true);

    [Notice]
    private void InputDisconnectedEvent() => m_vfxParent.SetActive(false);

    [RemoteCall(ForNewcomers = true)]
    private void OnSetP(float windSpeed, float noiseScale, Sender sender)
    {
        if (IsFromOwner(sender))
            Take(windSpeed, noiseScale);
    }

    private void Take(float windSpeed, float noiseScale) =>
        (m_windSpeed, m_noiseScale) = (Math.Clamp(windSpeed, k_slowest, k_fastest), Math.Clamp(noiseScale, k_leastNoise, k_mostNoise));

    /// <summary>Changes wind and gusts as the sticks say, which say less than nothing when they are pushed away from the user.</summary>
    private void FollowSticks()
    {
        float time = World.Clock.FrameDelta;
        float speed = Math.Clamp(m_windSpeed - k_speedChange * m_inputSocket.GetAxis(InputCodeAxis.L_VERT) * time, k_slowest, k_fastest);
        float noise = Math.Clamp(m_noiseScale - k_noiseChange * m_inputSocket.GetAxis(InputCodeAxis.R_VERT) * time, k_leastNoise, k_mostNoise);
        if (speed != m_windSpeed || noise != m_noiseScale)
            SetWindParams(speed, noise);
    }

    /// <summary>Leans the fan with the wind. It is longer in a gust.</summary>
    private void ShowGust(float gust)
    {
        Vector3 wind = WindManager.Instance.GetWindAt(Transform.Position);
        if (wind == Vector3.Zero)
            return;
        m_modelParent.Transform.Rotation = Rotation.LookRotation(wind, Transform.Up);
        m_modelParent.Transform.LocalScale = new Vector3(1, 1, gust);
        float spin = MathF.Min(k_leastSpin + k_spin * m_windSpeed, k_mostSpin);
        m_blades.Transform.LocalRotation *= Rotation.FromEuler(0, 0, 360 * spin * World.Clock.FrameDelta);
    }
}
