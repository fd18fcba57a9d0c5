/*
 * Draws a status line and a panel of keys as objects that hang from the camera. Update drives it
 * all: it builds the root when there is none alive, fits it to the picture, rewrites the line when
 * the mode changes and shows or hides the panel. The panel is made on first request and then only
 * switched on and off. After Remove, the next Update builds everything again.
 */
using System.Diagnostics.CodeAnalysis;
using Platform.Text;

namespace Brelun.Xr;

/// <summary>
/// A line at the window's edge that says which hand the mouse drives and how, and the list of all keys. Both hang
/// close before the camera, so that nothing comes between.
/// </summary>
internal sealed class ControlsOverlay(World world)
{
    /// <summary>
    /// Also a factor of the root's scale, so another depth leaves the sizes in the picture as they
    /// are.
    /// </summary>
    private const float k_depth = 0.1f;

    /// <summary>Cap heights in parts of the picture's height.</summary>
    private const float k_lineSize = 0.014f;

    private const float k_helpSize = 0.0155f;
    private const float k_titleSize = 0.022f;
    /// <summary>
    /// In the same unit as the sizes: 27 pixels in a picture 1080 high.
    /// </summary>
    private const float k_margin = 0.025f;

    private static readonly Colour s_ink = Colour.Hex("#2A2044");
    private static readonly Colour s_cream = Colour.Hex("#FFE6C6");
    private static readonly Colour s_soft = Colour.Hex("#CBBDC9");
    private static readonly Material s_board = new(Shading.Unlit, Colour.Hex("#251D3D").WithAlpha(0.93f)) { IsTransparent = true };

    private SceneObject? m_root;
    private SceneObject? m_line;
    private SceneObject? m_help;
    private ControlsMode m_shownMode;

    internal void Update(ControlsMode mode, bool isHelpShown)
    {
        // Without a camera the mode isn't noted either, so a later call still writes it.
        if (world.Find<Camera>() is not { } camera)
            return;
        if (!m_root.IsAlive())
            Build(camera);
        // One unit is the height of the picture.
        m_root.Transform.LocalScale = new Vector3(2 * k_depth * camera.HalfHeight);
        // Set on each call, as the aspect changes with the window. At 16:9 the line starts at
        // about (-0.864, -0.475), measured from the middle.
        m_line!.Transform.LocalPosition = new Vector3(-camera.Aspect / 2 + k_margin, -0.5f + k_margin, 0);
        // Records compare by value, so the text is made anew only when a hand, a way or kept
        // buttons differ.
        if (mode != m_shownMode)
            world.Service<TextMeshGenerator>().UpdateText(m_line, (m_shownMode = mode).Describe(), LineStyle);
        if (isHelpShown && !m_help.IsAlive())
            m_help = BuildHelp();
        m_help.OrNull()?.SetActive(isHelpShown);
    }

    internal void Remove() => m_root.OrNull()?.Destroy();

    private static TextStyle LineStyle => new()
    {
        Size = k_lineSize,
        // Enough to part the letters from the plate behind them.
        Depth = 0.002f,
        Anchor = TextAnchor.LowerLeft,
        Justify = TextJustify.Left,
        FrontColour = s_cream,
        PlateColour = s_ink,
    };

    [MemberNotNull(nameof(m_root))]
    private void Build(Camera camera)
    {
        m_root = world.CreateObject("Controls", camera.SceneObject);
        m_root.Transform.LocalPosition = new Vector3(0, 0, k_depth);
        m_line = world.Service<TextMeshGenerator>().MakeText("", LineStyle, parent: m_root);
        // Matches the empty text just made, so that Update sees a difference and fills the line.
        m_shownMode = default;
        // The old panel belonged to the old root; a new one has to be built under this root.
        m_help = null;
    }

    private SceneObject BuildHelp()
    {
        SceneObject help = world.CreateObject("Keys", m_root);
        SceneObject board = world.CreateObject("Board", help);
        // Slightly farther from the eyes than the texts, which therefore stand in front of it.
        board.Transform.LocalPosition = new Vector3(0, 0, 0.001f);
        board.Transform.LocalScale = new Vector3(1.36f, 0.66f, 1);
        board.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Quad;
            renderer.Material = s_board;
            renderer.CastsShadows = false;
        });
        IReadOnlyList<KeyGroup> groups = world.Service<DeskKeys>().Groups;
        // Needs at least four groups; later ones aren't shown.
        for (int i = 0; i < 4; i++)
        {
            // Both columns come from this one filtered array, so each effect stays level with its
            // keys.
            KeyUse[] shown = [.. groups[i].Uses.Where(use => use.Effect != "")];
            // Whole-number division fills the left column first: groups 0 and 1 stand at x -0.64,
            // 2 and 3 at 0.02, with y 0.3 for the upper and -0.02 for the lower.
            float x = i / 2 * 0.66f - 0.64f, y = 0.3f - i % 2 * 0.32f;
            Write(groups[i].Title, k_titleSize, new Vector2(x, y), s_cream, Fonts.Round);
            Write(string.Join("<br>", shown.Select(use => string.Join(" ", use.Keys))), k_helpSize, new Vector2(x, y - 0.06f), s_cream, Fonts.Bold);
            Write(string.Join("<br>", shown.Select(use => use.Effect)), k_helpSize, new Vector2(x + 0.2f, y - 0.06f), s_soft, Fonts.Plain);
        }
        return help;

        void Write(string text, float size, Vector2 place, Colour colour, int font)
        {
            // The board already lies behind the letters, so the plate is clear. Anchored at the
            // upper left, the rows grow downwards from their place.
            TextStyle style = LineStyle with { Size = size, Font = font, FrontColour = colour, PlateColour = Colour.Clear, Anchor = TextAnchor.UpperLeft, LineSpacing = 1.15f };
            world.Service<TextMeshGenerator>().MakeText(text, style, parent: help).Transform.LocalPosition = new Vector3(place.X, place.Y, 0);
        }
    }
}
