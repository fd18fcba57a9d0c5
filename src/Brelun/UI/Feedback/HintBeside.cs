namespace Brelun.UI;

/// <summary>Says beside a thing what to do with it, until that is done or nobody wants to know.</summary>
public sealed class HintBeside : Component
{
    private const float k_timeToLive = 20;

    private SceneObject m_thing = null!;
    private HowTo m_button = null!, m_words = null!;
    private Func<bool> m_isOver = null!;
    private UIBeforeCamera? m_card;

    /// <summary>What the user had in the hands when the card was made.</summary>
    private string m_shownButton = "";

    /// <param name="button">Names of key caps.</param>
    internal static HintBeside Show(SceneObject thing, HowTo button, HowTo words, Func<bool> isOver) =>
        thing.World.CreateObject("Hint", UIManager.Instance.SceneObject).Add<HintBeside>(hint =>
            (hint.m_thing, hint.m_button, hint.m_words, hint.m_isOver) = (thing, button, words, isOver));

    protected override void OnStart() => After(k_timeToLive, SceneObject.Destroy);
    protected override void OnDestroyed() => m_card.OrNull()?.SceneObject.Destroy();

    protected override void OnFrame()
    {
        if (!m_thing.IsAlive() || m_isOver())
        {
            SceneObject.Destroy();
            return;
        }
        string button = m_button.Choose(World);
        if (!m_card.IsAlive() || button != m_shownButton)
        {
            m_card.OrNull()?.SceneObject.Destroy();
            m_shownButton = button;
            m_card = UIBeforeCamera.Show(Ui.Window<UIWindow3D>("Hint", theme: 0, (_, ui) =>
            {
                ui.Frame();
                ui.KeyLine(m_words.In(World), 0, button);
            }));
        }
        m_card.StandBeside(GameUtils.GetBounds(m_thing.Transform, useOnlyRenderables: true));
    }
}
