namespace Brelun.UI;

/// <summary>Above a round menu: whose it is or what is pointed at, and a few words about that.</summary>
public sealed class UIHeadline : Component
{
    private const float k_height = 0.034f, k_radius = 0.011f, k_aboveRing = 0.006f;

    /// <summary>Of its lines, from its middle.</summary>
    private const float k_nameHeight = 0.0065f, k_wordsHeight = -0.007f;

    /// <summary>It changes as little as possible while one goes from entry to entry.</summary>
    private const float k_leastWidth = 0.09f, k_widthStep = 0.01f;

    [Authored] public MeshRenderer m_ground = null!;
    [Authored] public UIText3D m_name = null!, m_words = null!;

    private (string Name, string Words) m_rest;
    private UIElement3D? m_pointed;

    /// <summary>What a menu of one ring takes with it, around its middle.</summary>
    internal static Rect MenuRoom
    {
        get
        {
            float radius = UiStyle.s_innerRing.Outer + UiStyle.k_wheelRim;
            return new Rect(-radius, -radius, 2 * radius, 2 * radius + k_aboveRing + k_height);
        }
    }

    protected override void OnStart() => Fit();

    /// <summary>While nothing is pointed at.</summary>
    public void SetRest(string name)
    {
        m_rest = (name, m_words.m_text);
        Show(name, m_words.m_text);
    }

    /// <summary>Elements without a name leave it as it is.</summary>
    public void ExplainWhilePointed(UIElement3D? element, string name, string words)
    {
        if (element is null || name.Length == 0)
            return;
        element.AddOnPointerEnterListener(() =>
        {
            m_pointed = element;
            Show(name, words);
        });
        element.AddOnPointerExitListener(() =>
        {
            if (m_pointed == element)
                Show(m_rest.Name, m_rest.Words);
        });
    }

    internal void Arrange(float ring)
    {
        Transform.LocalPosition = new Vector3(0, ring + k_aboveRing + k_height / 2, 0);
        m_name.Transform.LocalPosition = new Vector3(0, k_nameHeight, 0);
        m_words.Transform.LocalPosition = new Vector3(0, k_wordsHeight, 0);
    }

    private void Show(string name, string words)
    {
        m_name.SetText(name);
        m_words.SetText(words);
        Fit();
    }

    private void Fit()
    {
        float letters = MathF.Max(m_name.GetTextBoundsUnscaled().Size.X, m_words.GetTextBoundsUnscaled().Size.X);
        float width = MathF.Max(MathF.Ceiling((letters + 2 * UiStyle.k_platePadding) / k_widthStep) * k_widthStep, k_leastWidth);
        m_ground.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Body(new Vector2(width, k_height)) with { Radius = k_radius });
    }
}
