namespace Brelun.Manipulation;

/// <summary>A page of a generated round menu.</summary>
public class OptionsMenuPage : UIPage3D
{
    /// <summary>The discs behind one ring of buttons and behind two.</summary>
    [Authored(optional: true)] public SceneObject? m_ground, m_wideGround;

    private bool m_isLarge;

    public void SetDisplayMode(bool isLarge) => m_isLarge = isLarge;
    [Agreed]
    public bool GetDisplayMode() => m_isLarge;

    /// <summary>An empty page: its buttons come with what it shows.</summary>
    internal static Template MakeTemplate<T>(string name) where T : OptionsMenuPage, new() => Ui.Part<T>(name, (page, ui) =>
        (page.m_ground, page.m_wideGround) = (ui.WheelGround(rings: 1), ui.WheelGround(rings: 2)));

    internal void ShowGroundFor(int rings, float scale)
    {
        m_ground.OrNull()?.SetActive(rings == 1);
        m_wideGround.OrNull()?.SetActive(rings > 1);
        SceneObject? shown = rings > 1 ? m_wideGround : m_ground;
        if (shown.IsAlive())
            shown.Transform.LocalScale = new Vector3(scale, scale, 1);
    }
}
