using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// Composes windows and their parts. A recipe says what there is and in which order; places, sizes, shapes, colliders
/// and layers follow from <see cref="UiStyle"/>. Runs inside a template, before any hook.
/// </summary>
public sealed partial class Ui
{
    private readonly World m_world;
    private readonly UiAssets m_assets;
    private readonly TextMeshGenerator m_letters;

    /// <summary>What new widgets hang below.</summary>
    private SceneObject m_parent;

    private UiContainer m_container;

    private Ui(SceneObject root)
    {
        m_world = root.World;
        m_assets = m_world.Service<UiAssets>();
        m_letters = m_world.Service<TextMeshGenerator>();
        m_parent = m_root = root;
        m_container = new UiColumn();
    }

    /// <param name="theme">See <see cref="WindowThemeManager"/>.</param>
    public static Template Window<T>(string name, int theme, Action<T, Ui> layout) where T : UIWindow3D, new() =>
        Part<T>(name, (window, ui) =>
        {
            window.m_windowThemeIndex = theme;
            layout(window, ui);
        });

    /// <summary>Anything smaller than a window: a card, a key, a popup.</summary>
    public static Template Part<T>(string name, Action<T, Ui> layout) where T : Component, new() => new(name, scope =>
    {
        var ui = new Ui(scope.Root);
        layout(scope.Add<T>(), ui);
        ui.Arrange();
    });

    private void Arrange()
    {
        float width = m_container.LeastWidth;
        m_container.Place(Vector2.Zero, new Vector2(width, m_container.HeightFor(width)));
    }

    private SceneObject Child(string name, SceneObject? parent = null) => m_world.CreateObject(name, parent ?? m_parent);

    private void Add(UiBox part) => m_container.Parts.Add(part);

    /// <summary>Puts everything that <paramref name="content"/> makes into this container.</summary>
    private void Fill(UiContainer container, Action content)
    {
        (UiContainer outer, SceneObject outerParent) = (m_container, m_parent);
        m_container = container;
        m_parent = container.Object.OrNull() ?? m_parent;
        content();
        m_container = outer;
        m_parent = outerParent;
    }

    private void Add(UiContainer container, Action content)
    {
        Add(container);
        Fill(container, content);
    }
}
