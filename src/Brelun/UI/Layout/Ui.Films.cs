using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    private const float k_besideFilm = 0.004f, k_belowFilm = 0.014f;

    /// <summary>Height of a screen that a film fills from side to side.</summary>
    public static float HeightOfScreen(float width) => (width - 2 * k_besideFilm) * 9 / 16 + k_besideFilm + k_belowFilm;

    /// <summary>A screen for films. Whoever plays one gives its material the texture.</summary>
    /// <param name="still">In the place of the film until that begins.</param>
    /// <param name="words">Stand below the picture.</param>
    public MeshRenderer Screen(float height, out UIShippedPicture still, out UIText3D words)
    {
        SceneObject screen = Child("Screen"), picture = Child("Picture", screen);
        MeshRenderer renderer = picture.Add<MeshRenderer>(renderer => (renderer.Material, renderer.IsEnabled) = (new Material(Shading.Unlit, Colour.White), false));
        UIShippedPicture before = still = AddPicture(screen, UiStyle.k_cellRadius);
        UIText3D text = words = AddText(Child("Subtitle", screen), "", UiStyle.k_labelText);
        (text.m_textAnchor, text.m_mostLines) = (TextAnchor.MiddleCenter, 1);
        Add(new UiLeaf(UiKind.Slab, height, height, (middle, size) =>
        {
            screen.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(screen, "Ground", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
            Vector2 seen = size - new Vector2(2 * k_besideFilm, k_besideFilm + k_belowFilm);
            picture.Transform.LocalPosition = new Vector3(0, (size.Y - seen.Y) / 2 - k_besideFilm, -UiStyle.k_plateHeight);
            before.Transform.LocalPosition = picture.Transform.LocalPosition with { Z = -UiStyle.k_hair };
            before.m_size = seen;
            renderer.Mesh = m_assets.PictureOf(seen, UiStyle.k_cellRadius, seen.X / seen.Y);
            text.m_lineWidth = size.X - 2 * k_besideFilm;
            text.Transform.LocalPosition = new Vector3(0, (k_belowFilm - size.Y) / 2, -UiStyle.k_plateHeight);
        }) { Object = screen });
        return renderer;
    }

    /// <summary>Adds a toggle for what can play and pause. It says what a press does.</summary>
    public UIToggle3D PlayToggle(Action onPressed) => IconToggle(Icons.Pause, "Pause", onPressed);

    /// <summary>Where a film is, from 0 to 1.</summary>
    public UISlider3D ProgressSlider(Action onMoved)
    {
        UISlider3D slider = Slider("", 0, 1, 0, onMoved);
        (slider.m_displayAsPercentage, slider.m_emitFloatingText) = (true, false);
        return slider;
    }
}

internal static class PlayToggles
{
    internal static void ShowWhetherItPlays(this UIToggle3D toggle, bool isPlaying)
    {
        toggle.SetToggleVisual(isPlaying);
        toggle.SetLabel(isPlaying ? Icons.Pause : Icons.Play, isPlaying ? "Pause" : "Play");
    }
}
