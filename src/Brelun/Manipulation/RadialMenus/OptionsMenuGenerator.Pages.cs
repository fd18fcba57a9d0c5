/*
 * Turns a tree of MenuPage descriptions into a window with linked pages.
 * GenerateOptionsMenuFromData makes the window, and GenerateUIPagesFromData builds a page with its
 * middle button and ring buttons. AddRingButton calls back into GenerateUIPagesFromData for a
 * child that has children of its own, so the whole tree exists before the first page is shown. The
 * pages and buttons made are written back into the descriptions, and the click listeners rely on
 * that.
 */
namespace Brelun.Manipulation;

public sealed partial class OptionsMenuGenerator
{
    /// <summary>The middle stands a little before the rings.</summary>
    private const float k_middleLift = 0.001f;

    /// <summary>A window of its own, which shows the first page.</summary>
    public UIWindow3D GenerateOptionsMenuFromData(MenuPage dataStructure, string windowTitle, WindowTheme theme)
    {
        SceneObject menu = BuildUIElementFromPrefab(m_menuPrefab);
        menu.Name = windowTitle;
        UIWindow3D window = menu.Get<UIWindow3D>()!;
        window.SetTheme(theme);
        window.SetTitle(windowTitle);
        window.m_showFirstPageWhenActivePageRemoved = true;
        // The window component must already be on the menu object, because page building looks it
        // up there. The null marks the first page, which has nothing to lead back to.
        window.ShowPage(GenerateUIPagesFromData(dataStructure, menu, null, theme).Get<UIPage3D>());
        return window;
    }

    /// <summary>The menu that was described in authored data.</summary>
    [Agreed]
    public SceneObject GenerateBuildUIFromDataStructure() =>
        GenerateOptionsMenuFromData(m_buildPageDataStructure, "BuildMenu", WindowThemeManager.Instance.GetWindowTheme(0)).SceneObject;

    /// <summary>Makes the pages of a whole menu within a window, all hidden, and returns the first one.</summary>
    /// <param name="previousPage">Where the button in the middle leads back to.</param>
    public SceneObject GenerateUIPagesFromData(MenuPage aPage, SceneObject parentWindow, I_UIPage? previousPage, WindowTheme theme)
    {
        I_UIWindow window = parentWindow.Get<I_UIWindow>()!;
        // A missing template is filled in on the description itself, so it stays set there
        // afterwards.
        SceneObject content = aPage.uiContent = BuildUIElementFromPrefab(aPage.pagePrefab ??= m_pagePrefab);
        content.SetParent(parentWindow, keepWorldPose: false);
        OptionsMenuPage page = content.Get<OptionsMenuPage>()!;
        page.SetTitle(aPage.title);
        page.SetMetadata1(aPage.metadata1);
        page.SetMetadata2(aPage.metadata2);
        page.SetMetadata3(aPage.metadata3);
        // Must come before the ring buttons, since AddRingButton gets the window from the page.
        page.SetParentWindow(window);
        page.SetDisplayMode(isLarge: false);
        // Eight children still fit on one ring, nine need two. The scale fits that number of rings
        // into the window and goes to every button of the page.
        int rings = CountRings(aPage.childPages.Count);
        float scale = RoundWindow.ScaleIn(parentWindow, rings);
        page.ShowGroundFor(rings, scale);

        // A page with a previous one gets "Back", and its own click action goes unused: its ring
        // button opens the page instead. A first page without an action gets no middle button.
        if (previousPage is not null)
            AddMiddleButton(aPage, page, m_buttonPrefab, "Back", UIManager.Instance.m_backIconPrefab, theme, scale, () => window.ShowPage(previousPage));
        else if (aPage.onClickAction is { } action)
            aPage.button = AddMiddleButton(aPage, page, aPage.centerButtonPrefab ?? m_buttonPrefab, aPage.centerButtonTitle, aPage.iconPrefab, theme, scale, action);
        // Places follow from the index, not from the order of adding. Of nine children, 0 to 2
        // take places 0 to 2 of 3 on the inner ring, and 3 to 8 take places 1 to 6 of 6 on the
        // outer one, where 6 is a full turn and so equals 0.
        for (int i = aPage.childPages.Count - 1; i >= 0; i--)
            AddRingButton(aPage.childPages[i], GetButtonLayout(i, aPage.childPages.Count), page, theme, scale);
        content.SetActive(false);
        return content;
    }

    /// <summary>
    /// Null if no entry has this subtype.
    /// </summary>
    public ItemSubTypeMetaData? GetItemSubtypeMetaData(string itemSubType) =>
        Array.FindLast(m_itemSubtypeMetadata, metadata => metadata.itemSubType == itemSubType);

    private void AddRingButton(MenuPage child, ButtonLayerLayout place, OptionsMenuPage page, WindowTheme theme, float scale)
    {
        // What fills a whole ring shows at its top.
        float turn = place.totalButtonsThisLayer == 1 ? 90 : 0;
        // Only a lone child has the ring to itself, as two rings start with 3 and 6 buttons. Its
        // arc angle is then -360 * 0 - 90 = -90 degrees.
        UIButton3D button = child.button = BuildButtonFromData(
            child.buttonPrefab ??= m_buttonPrefab, child.title, child.iconPrefab, place.buttonIdx, place.totalButtonsThisLayer, page.SceneObject, theme,
            place.innerRadius * scale, place.outerRadius * scale, UiStyle.k_ringThickness, turn, child.metadata1, child.metadata2, child.metadata3);
        page.AddUIElement(button);
        I_UIWindow window = page.GetParentWindow()!;
        // Comes before the listener is chosen, because it sets the uiContent read next. A child
        // without children can also bring its own uiContent, which then takes precedence over its
        // click action.
        if (child.childPages.Count > 0)
            GenerateUIPagesFromData(child, window.GetSceneObject(), page, theme);
        if (child.uiContent.OrNull()?.Get<UIPage3D>() is { } childPage)
            button.AddOnClickListener(() => window.ShowPage(childPage));
        else if (child.onClickAction is { } action)
            button.AddOnClickListener(action);
    }

    /// <summary>Radius of the button in the middle. In a small menu it takes all that the ring around it leaves: its icon and name keep their size.</summary>
    private static float MiddleRadius(float scale) =>
        MathF.Max(UiStyle.k_wheelMiddle * scale, MathF.Min(UiStyle.k_wheelMiddle, UiStyle.s_innerRing.Inner * scale - UiStyle.k_trayInset));

    private static UIButton3D AddMiddleButton(MenuPage data, OptionsMenuPage page, Template template, string title, Template? icon, WindowTheme theme,
        float scale, Action onClick)
    {
        // One segment out of one, with an inner radius of 0, gives a full disc.
        UIButton3D button = BuildButtonFromData(
            template, title, icon, 1, 1, page.SceneObject, theme,
            0, MiddleRadius(scale), UiStyle.k_ringThickness, 0, data.metadata1, data.metadata2, data.metadata3);
        button.Transform.LocalPosition = new Vector3(0, 0, -k_middleLift);
        button.AddOnClickListener(onClick);
        page.AddUIElement(button);
        return button;
    }
}
