using Platform.Text;

namespace Brelun.UI;

public sealed partial class Ui
{
    private const float k_pointedWidth = 0.05f;

    /// <summary>How far buttons beside a title are raised, as a part of the height by which they surpass it.</summary>
    private const float k_titleButtonsUp = 0.15f;

    private readonly List<RoundWindow> m_roundWindows = [];

    private SceneObject m_root;
    private UiStack? m_pages;

    /// <summary>Upper and lower edge of the body. Parts that are no windows have none.</summary>
    private float m_ceiling, m_floor;

    /// <summary>Height of the title line of the page that is being made.</summary>
    private float m_titleLineHeight = UiStyle.k_titleText;

    /// <summary>The body of a window, with its title and a button that closes it. What can be closed can be moved. All further parts lie on it.</summary>
    /// <param name="help">Explained behind a small button in the title line.</param>
    public void Frame(string title, float width, Action? close = null, TooltipID? help = null)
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
                if (help is { } topic)
                    m_atRightEdge.Add(Help(topic).SceneObject);
                if (close is not null)
                    m_atRightEdge.Add(CloseButton(close).SceneObject);
            });
    }

    /// <summary>A window's body without title and button.</summary>
    /// <param name="width">By default what its parts need.</param>
    /// <param name="hasText">Texts lie on the body itself and need more air than widgets and plates.</param>
    public void Frame(float? width = null, bool hasText = false)
    {
        SceneObject body = Child("Body", m_root);
        m_root.Add<OpeningMotion>();
        m_container = new UiColumn
        {
            Padding = new Vector2(hasText ? UiStyle.k_platePadding : UiStyle.k_windowPadding),
            Width = width,
            OnPlaced = size =>
            {
                (m_ceiling, m_floor) = (size.Y / 2, -size.Y / 2);
                BoxCollider box = AddBody(body, size);
                SceneObject? bar = m_hasGrabBar ? AddGrabBar(m_root, size) : null;
                if (!m_wideBody.IsAlive())
                    return;
                (m_wideBody.m_size, m_wideBody.m_ground, m_wideBody.m_box) = (size, body.Get<MeshRenderer>()!, box);
                m_wideBody.m_wideSize = Vector2.Max(m_wideBody.m_wideSize, size);
                if (bar is not null)
                    m_wideBody.Follow(bar, new Vector2(0.5f, 1));
                m_placeUnfolded?.Invoke();
            },
        };
    }

    private BoxCollider AddBody(SceneObject body, Vector2 size)
    {
        Cover(body, UiStyle.Body(size), m_assets.Flat(UiStyle.s_body));
        AddBack(body, size);
        body.Layer = Layers.UI_BACKGROUND;
        return body.Add<BoxCollider>(box => Fit(box, size, UiStyle.k_windowThickness));
    }

    /// <summary>Gives a window a plain back, so that whoever walks round it doesn't see its dark inside.</summary>
    private void AddBack(SceneObject body, Vector2 size)
    {
        SceneObject back = Child(UIWindowBody.k_back, body), field = Child(UIWindowBody.k_backField, back);
        back.Transform.SetLocalPose(new Vector3(0, 0, UiStyle.k_windowThickness + UiStyle.k_hair), Rotation.FromEuler(0, 180, 0));
        field.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_hair);
        Cover(back, UiStyle.Back(size), m_assets.Flat(UiStyle.s_plate));
        Cover(field, UiStyle.BackField(size), m_assets.Flat(UiStyle.s_backField));
    }

    /// <summary>A place for round menus that somebody else makes.</summary>
    public RoundWindow RoundWindow(string name)
    {
        RoundWindow window = Child(name).Add<RoundWindow>();
        window.m_pointed = Child("Pointed").Add<UIExplanation>();
        window.m_pointed.m_name = AddLine("Name", UiStyle.k_labelText, UiStyle.k_smallText + UiStyle.k_betweenTexts, UiStyle.s_cream);
        window.m_pointed.m_words = AddLine("Words", UiStyle.k_smallText, 0, UiStyle.s_soft);
        Add(new UiColumn { Object = window.SceneObject, GrowsHigh = true, OnPlaced = size => window.m_room = size }, () => { });
        m_roundWindows.Add(window);
        return window;

        UIText3D AddLine(string lineName, float size, float above, Colour colour)
        {
            UIText3D line = AddText(Child(lineName, window.m_pointed.SceneObject), "", size);
            (line.m_alignment, line.m_frontColor, line.m_lineWidth, line.m_mostLines) = (TextJustify.Left, colour, k_pointedWidth, 1);
            line.Transform.LocalPosition = new Vector3(0, above + size / 2, 0);
            return line;
        }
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
    /// <param name="isWide">Needs the larger size of a window that <see cref="Widens"/>.</param>
    public T Page<T>(string title, TooltipID? help = null, bool isWide = false) where T : UIPage3D, I_UiLayout<T>, new() =>
        Page<T>(title, T.Layout, help, isWide);

    public T Page<T>(string title, Action<T, Ui> layout, TooltipID? help = null, bool isWide = false) where T : UIPage3D, new()
    {
        if (m_pages is null)
            Add(m_pages = new UiStack { OwnKind = UiKind.Column, GrowsHigh = true, PlaceWide = PlaceWidePage });
        // The window adopts only pages that hang directly below it.
        SceneObject sceneObject = Child(title, m_root);
        T page = sceneObject.Add<T>();
        page.SetTitle(title);
        page.m_isWide = isWide;
        UiColumn plate = MakePlate(sceneObject);
        (isWide ? m_pages.WideParts : m_pages.Parts).Add(plate);
        bool hadGlowingHelp = m_hasGlowingHelp;
        Fill(plate, () =>
        {
            m_titleLineHeight = page is I_UiSubPage ? UiStyle.k_widgetHeight : UiStyle.k_titleText;
            if (page is I_UiSubPage sub)
            {
                WayOut.AddTo(sceneObject, WayOutOf.Window, sub.BackPressed);
                Row(() =>
                {
                    IconButton(Icons.Back, "Back", sub.BackPressed);
                    page.m_heading = Title(title);
                });
            }
            else
                page.m_heading = Title(title);
            if (help is { } topic)
                TitleButtons(() => Help(topic));
            layout(page, this);
        });
        if (!isWide && m_wideBody.IsAlive() && m_roundWindows.Count > 0)
            MayWiden(sceneObject, plate);
        m_roundWindows.Clear();
        m_hasGlowingHelp = hadGlowingHelp;
        sceneObject.SetActive(false);
        return page;
    }

    /// <summary>Lets a page widen with its window when its round menus take the larger size.</summary>
    private void MayWiden(SceneObject page, UiColumn plate)
    {
        UIWindowBody body = m_wideBody!;
        foreach (RoundWindow window in m_roundWindows)
            window.m_body = body;
        foreach (UIRightEnd end in page.GetAllBelow<UIRightEnd>(inactiveToo: true))
            body.Follow(end.SceneObject, right: true);
        plate.OnPlaced += size => body.Stretch(page.FindChild(k_plateName)!.Get<MeshRenderer>()!, size);
    }

    /// <summary>Adds buttons at the right end of the title line of the page that is being made. The line stays as high as it is.</summary>
    public UIRightEnd TitleButtons(Action content)
    {
        UIRightEnd end = Child("At title").Add<UIRightEnd>();
        var buttons = new UiRow { Object = end.SceneObject };
        Fill(buttons, content);
        UiContainer plate = m_container;
        float lineHeight = m_titleLineHeight;
        plate.OnPlaced += size =>
        {
            var room = new Vector2(buttons.LeastWidth, UiStyle.k_widgetHeight);
            // They are higher than a title: a little up, the glow around one keeps clear of what lies below.
            float up = k_titleButtonsUp * (room.Y - lineHeight);
            buttons.Place(size / 2 - plate.Padding - new Vector2(room.X, lineHeight) / 2 + new Vector2(0, up), room);
            float right = end.m_end = room.X / 2;
            foreach (UiBox part in Enumerable.Reverse(buttons.Parts))
            {
                end.m_parts.Add((part.Object!, part.LeastWidth, part.Object!.Transform.LocalPosition.X - right));
                right -= part.LeastWidth + UiStyle.k_betweenEquals;
            }
        };
        return end;
    }

    private void PlaceWidePage(UiBox page, Vector2 corner, Vector2 size) =>
        PlaceWide(() => page.Place(UiContainer.MiddleOf(corner, size + Growth), size + Growth));
}

/// <summary>A page behind another one, with the way back before its title.</summary>
public interface I_UiSubPage
{
    void BackPressed();
}

/// <summary>A page or part that brings its own layout.</summary>
public interface I_UiLayout<T>
{
    static abstract void Layout(T self, Ui ui);
}
