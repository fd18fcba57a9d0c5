namespace Brelun.UI;

public sealed partial class Ui
{
    private const float k_glowRim = 0.002f;

    /// <summary>How far the text reaches beyond its button, so that a slanting pointer still rests on it.</summary>
    private static readonly Vector2 s_beyondButton = new(0.014f, 0.008f);

    /// <summary>Whether a help button glows already: one is enough to look at in a window and its present page.</summary>
    private bool m_hasGlowingHelp;

    /// <summary>A small button that opens a help text over itself.</summary>
    /// <param name="hasClip">Shows the topic's clip above the text, and stays open until it ends.</param>
    /// <param name="more">A second topic, whose text stands below.</param>
    public TutorialTooltipWidget Help(TooltipID topic, bool hasClip = false, TooltipID? more = null)
    {
        UiColumn menu = null!;
        TutorialTooltipWidget help = null!;
        help = AddSlab<TutorialTooltipWidget>("Help", new SlabLook("Help", Icons.Help)
        {
            IsIconOnly = true,
            OnPlaced = size =>
            {
                Vector2 rim = size + new Vector2(2 * k_glowRim);
                Cover(help.m_notSeenVFX, new Slab(rim.X, rim.Y, UiStyle.k_widgetRadius + k_glowRim) { Thickness = UiStyle.k_hair }, m_assets.Flat(UiStyle.s_honey));
                // Half way up, it surrounds the button from wherever one looks, and a press stays above it.
                help.m_notSeenVFX.Transform.LocalPosition = new Vector3(0, 0, UiStyle.k_slabHeight / 2);
                float width = MathF.Max(UiStyle.k_helpWidth, menu.LeastWidth), height = menu.HeightFor(width);
                // What stays open by itself leaves its neighbour free: that may be the window's cross.
                menu.Place((size - new Vector2(width, height)) / 2 + (hasClip ? Vector2.Zero : s_beyondButton), new Vector2(width, height));
            },
        });
        (help.m_tooltipID, help.m_autoDismiss) = (topic, !hasClip);
        help.m_glows = !m_hasGlowingHelp;
        m_hasGlowingHelp = true;
        help.m_notSeenVFX = Child("Not seen", help.SceneObject);
        help.m_notSeenVFX.Add<Glow>();
        menu = AddMenu(help, () =>
        {
            if (hasClip)
                Column(VideoPlayerScreen.k_width, () => help.m_videoPlayerParent = Place(VideoPlayerScreen.s_height));
            help.m_textModeText = Text("", lines: hasClip ? 1 : 3);
            if (more is { } second)
                (help.m_moreTopic, help.m_moreText) = (second, Text("", lines: 1));
            help.m_dontShowAgainToggle = Toggle("Don't show again", () => { });
        }, UiStyle.k_platePadding);
        return help;
    }
}
