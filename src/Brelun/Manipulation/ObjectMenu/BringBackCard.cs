namespace Brelun.Manipulation;

/// <summary>Stands for a while where something was that the user has removed. Who presses it has it back.</summary>
public sealed class BringBackCard : Component
{
    private const float k_timeToLive = 8;

    /// <summary>Metres that the card stays above the lower rim of the view.</summary>
    private const float k_aboveCorner = 0.05f;

    internal const string k_words = "Bring it back";

    private static readonly Template s_withKeys = Ui.LoneKeyButton(k_words, ["Ctrl", "Z"]);
    private static readonly Template s_withPad = Ui.LoneKeyButton(k_words, ["A"]);
    private static readonly Template s_plain = Ui.LoneKeyButton(k_words, []);

    private RemovedThings.Removed m_thing = null!;
    private UIButton3D m_button = null!;
    private float m_timeLeft = k_timeToLive;

    /// <summary>Offers to bring a removed thing back, in place of the one offered before.</summary>
    /// <param name="middle">Of the thing that went.</param>
    internal static void Show(RemovedThings.Removed thing, Vector3 middle)
    {
        World world = World.Current;
        world.Service<RemovedThings>().Add(thing);
        Template look = world.Desk.HasGamepad ? s_withPad : DeskControls.Instance.IsAlive() ? s_withKeys : s_plain;
        SceneObject card = world.Instantiate(look, UIManager.Instance.GetUIParentTransform().SceneObject);
        card.Add<BringBackCard>(shown => shown.m_thing = thing);
        Transform eye = GameCamera.main.Transform;
        card.Transform.SetPose(eye.ToWorldPoint(FindPlace(eye.ToLocalPoint(middle))), eye.Rotation);
    }

    /// <summary>
    /// Where the card stands: on the line of sight to the thing, as near as windows are, so that neither things nor the
    /// cards at the lower rim hide it.
    /// </summary>
    private static Vector3 FindPlace(Vector3 middle)
    {
        float distance = UIBeforeCamera.Distance;
        Vector3 seen = middle * (distance / MathF.Max(middle.Z, distance));
        return new Vector3(seen.X, MathF.Max(seen.Y, k_aboveCorner - UIBeforeCamera.HalfView.Y), distance);
    }

    protected override void OnCreated()
    {
        World.Service<RemovedThings>().CardInRoom = this;
        m_button = Get<UIButton3D>()!;
        m_button.AddOnClickListener(World.Service<RemovedThings>().BringBackLatest);
    }

    protected override void OnFrame()
    {
        if (!m_button.IsBeingFocused())
            m_timeLeft -= World.Clock.FrameDelta;
        if (m_timeLeft <= 0 || World.Service<RemovedThings>().Latest != m_thing)
            SceneObject.Destroy();
    }
}
