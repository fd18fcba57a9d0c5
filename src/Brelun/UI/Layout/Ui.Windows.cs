namespace Brelun.UI;

public sealed partial class Ui
{
    private SceneObject m_root;
    private UiStack? m_pages;

    /// <summary>Nothing for parts that are no windows.</summary>
    private Vector2 m_bodySize;

    /// <summary>The body of a window, with its title and a button that closes it. What can be closed can be moved. All further parts lie on it.</summary>
    public void Frame(string title, float width, Action? close = null)
    {
        Frame(width, hasText: true);
        if (close is not null)
            GrabBar();
        if (title.Length > 0 || close is not null)
            Row(() =>
            {
                if (title.Length > 0)
                    Title(title);
                else
                    Spacer();
                if (close is not null)
                    IconButton(Icons.Close, "Close", close);
            });
    }

    /// <summary>A window's body without title and button.</summary>
    /// <param name="hasText">Texts lie on the body itself and need more air than widgets and plates.</param>
    public void Frame(float width, bool hasText = false)
    {
        SceneObject body = Child("Body", m_root);
        m_root.Add<OpeningMotion>();
        m_container = new UiColumn
        {
            Padding = new Vector2(hasText ? UiStyle.k_platePadding : UiStyle.k_windowPadding),
            Width = width,
            OnPlaced = size =>
            {
                m_bodySize = size;
                Cover(body, UiStyle.Body(size), m_assets.Flat(UiStyle.s_body));
                body.Layer = Layers.UI_BACKGROUND;
                body.Add<BoxCollider>(box => Fit(box, size, UiStyle.k_windowThickness));
                if (m_hasGrabBar)
                    AddGrabBar(m_root, size);
            },
        };
    }

    /// <summary>A place for round menus that somebody else makes.</summary>
    /// <param name="isBelowTitle">Alone with the page's title, beside which they leave free what it needs.</param>
    public RoundWindow RoundWindow(string name, bool isBelowTitle = false)
    {
        float title = isBelowTitle ? UiStyle.k_titleText + UiStyle.k_belowTitle : 0;
        RoundWindow window = Child(name).Add<RoundWindow>();
        Add(new UiColumn
        {
            Object = window.SceneObject,
            GrowsHigh = true,
            OnPlaced = size =>
            {
                window.m_room = size + new Vector2(0, title);
                window.Transform.LocalPosition += new Vector3(0, title / 2, 0);
            },
        }, () => { });
        return window;
    }

    /// <summary>A window within this one, on a plate that is seen while it shows no page. Pages made in <paramref name="content"/> are its own.</summary>
    public T InnerWindow<T>(string name, Action content) where T : UIWindow3D, new()
    {
        SceneObject sceneObject = Child(name);
        T window = sceneObject.Add<T>();
        (SceneObject outerRoot, UiStack? outerPages) = (m_root, m_pages);
        (m_root, m_pages) = (sceneObject, null);
        SceneObject ground = Child("Plate", sceneObject);
        // Half as high as the pages' own plates, which cover it.
        ground.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_plateHeight / 2);
        Add(new UiColumn
        {
            Object = sceneObject,
            OwnKind = UiKind.Column,
            GrowsHigh = true,
            OnPlaced = size => Cover(ground, UiStyle.Plate(size), m_assets.Flat(UiStyle.s_plate)),
        }, content);
        (m_root, m_pages) = (outerRoot, outerPages);
        return window;
    }

    /// <summary>A page of the window. All pages lie in the place of the first and start hidden.</summary>
    public UIPage3D Page(string title, Action content) => Page<UIPage3D>(title, (_, _) => content());

    /// <param name="help">Explained behind a small button beside the title.</param>
    public T Page<T>(string title, TooltipID? help = null) where T : UIPage3D, I_UiLayout<T>, new() => Page<T>(title, T.Layout, help);

    public T Page<T>(string title, Action<T, Ui> layout, TooltipID? help = null) where T : UIPage3D, new()
    {
        if (m_pages is null)
            Add(m_pages = new UiStack { OwnKind = UiKind.Column, GrowsHigh = true });
        // The window adopts only pages that hang directly below it.
        SceneObject sceneObject = Child(title, m_root);
        T page = sceneObject.Add<T>();
        page.SetTitle(title);
        UiColumn plate = MakePlate(sceneObject);
        m_pages.Parts.Add(plate);
        Fill(plate, () =>
        {
            page.m_heading = Title(title);
            if (help is { } topic)
                AddHelp(plate, topic);
            layout(page, this);
        });
        sceneObject.SetActive(false);
        return page;
    }
}

/// <summary>A page or part that brings its own layout.</summary>
public interface I_UiLayout<T>
{
    static abstract void Layout(T self, Ui ui);
}
