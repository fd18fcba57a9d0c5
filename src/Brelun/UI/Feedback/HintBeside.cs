namespace Brelun.UI;

/// <summary>Says beside a thing what to do with it, until that is done or nobody wants to know.</summary>
public sealed class HintBeside : Component
{
    private const float k_longest = 20;

    private SceneObject m_thing = null!;
    private Func<bool> m_isOver = null!;
    private UIBeforeCamera m_card = null!;

    /// <param name="button">One of the mouse's parts.</param>
    public static HintBeside Show(SceneObject thing, string button, string words, Func<bool> isOver)
    {
        UIBeforeCamera card = UIBeforeCamera.Show(Ui.Window<UIWindow3D>("Hint", theme: 0, (_, ui) =>
        {
            ui.Frame();
            ui.KeyLine(words, 0, button);
        }));
        HintBeside hint = card.SceneObject.Add<HintBeside>(hint => (hint.m_thing, hint.m_isOver, hint.m_card) = (thing, isOver, card));
        hint.Follow();
        return hint;
    }

    protected override void OnStart() => After(k_longest, SceneObject.Destroy);
    protected override void OnFrame() => Follow();

    private void Follow()
    {
        if (!m_thing.IsAlive() || m_isOver())
            SceneObject.Destroy();
        else
            m_card.StandBeside(GameUtils.GetBounds(m_thing.Transform, useOnlyRenderables: true));
    }
}
