namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A button that opens further widgets below itself, or above where the window has more room.</summary>
    public UIButton3DPopupMenu Popup(string caption, Action content) => Popup<UIButton3DPopupMenu>(caption, null, content);

    /// <param name="width">Of the popup where it needs more than its button has: it goes on to the left.</param>
    public T Popup<T>(string caption, string? icon, Action content, float width = 0) where T : UIButton3DPopupMenu, new()
    {
        UiColumn menu = null!;
        UIText3D arrow = null!;
        T button = null!;
        button = AddSlab<T>(caption, new SlabLook(caption, icon)
        {
            Reserved = UiStyle.k_smallIcon + UiStyle.k_iconInset,
            OnPlaced = size =>
            {
                arrow.Transform.LocalPosition = new Vector3(size.X / 2 - UiStyle.k_iconInset - UiStyle.k_smallIcon / 2, 0, 0);
                PlaceMenu(menu, button, size, MathF.Max(size.X, width), side: width > size.X ? -1 : 1);
            },
        });
        arrow = AddIcon(Child("Arrow", button.SceneObject), Icons.Down, UiStyle.k_smallIcon);
        menu = AddMenu(button, content);
        button.OnPopupTriggeredEvents.Add(() => arrow.SetText(Icons.Up));
        button.OnPopupDismissedEvents.Add(() => arrow.SetText(Icons.Down));
        StayWarmWhileOpen(button);
        return button;
    }

    /// <summary>Adds a choice of one of several behind a button that says which. The listener asks for the active index.</summary>
    public UIPopupChoice PopupChoice(Action onPicked, params string[] names)
    {
        UIToggleGroup choices = null!;
        UIPopupChoice popup = Popup<UIPopupChoice>(names[0], null, () => choices = Options(onPicked, names));
        (popup.m_choices, popup.m_names) = (choices, names);
        return popup;
    }

    private void StayWarmWhileOpen(UIButton3DPopupMenu button)
    {
        button.OnPopupTriggeredEvents.Add(() => Show(m_assets.On));
        button.OnPopupDismissedEvents.Add(() => Show(m_assets.Rest));

        void Show(Material rest)
        {
            button.m_myModel!.m_defaultMaterial = rest;
            button.m_myModel.SetStateMaterial();
        }
    }

    /// <summary>A small button that opens any widgets, to its left where they need more room.</summary>
    /// <param name="width">Of the popup.</param>
    public UIButton3DPopupMenu IconPopup(string icon, string name, float width, Action content)
    {
        UiColumn menu = null!;
        UIButton3DPopupMenu button = null!;
        button = AddSlab<UIButton3DPopupMenu>(name, new SlabLook(name, icon)
        {
            IsIconOnly = true,
            OnPlaced = size => PlaceMenu(menu, button, size, width, side: -1),
        });
        menu = AddMenu(button, content, UiStyle.k_platePadding);
        StayWarmWhileOpen(button);
        return button;
    }

    /// <summary>What was entered before, behind a small button. The listener gets the entry that the user picks.</summary>
    public UIHistoryWidget History(int length, Action<string> onPicked)
    {
        UiColumn menu = null!;
        UIHistoryWidget history = null!;
        history = AddSlab<UIHistoryWidget>("History", new SlabLook("History", Icons.History)
        {
            IsIconOnly = true,
            OnPlaced = size => PlaceMenu(menu, history, size, UiStyle.k_historyWidth, side: -1),
        });
        history.m_historyButtons = new UIButton3D[length];
        history.SetOnItemSelectedCallback(onPicked);
        menu = AddMenu(history, () => Grid(columns: 2, () =>
        {
            for (int i = 0; i < length; i++)
                history.m_historyButtons[i] = AddSlab<UIButton3D>($"Entry {i + 1}", new SlabLook("", null) { IsLeft = true });
        }));
        return history;
    }

    /// <summary>A popup that stands for itself, before whatever it is about.</summary>
    public SceneObject Popover(Action content)
    {
        SceneObject popover = Child("Popover");
        Add(new UiColumn
        {
            Object = popover,
            OwnKind = UiKind.Column,
            Padding = new Vector2(UiStyle.k_platePadding),
            Lift = UiStyle.k_popupLift,
            OnPlaced = size => AddGround(popover, UiStyle.Popup(size), m_assets.Popup),
        }, content);
        return popover;
    }

    private UiColumn AddMenu(UIButton3DPopupMenu button, Action content, float padding = UiStyle.k_popupPadding)
    {
        button.m_popupMenu = Child("Popup", button.SceneObject);
        WayOut.AddTo(button.m_popupMenu, WayOutOf.Menu, button.DismissPopup, whole: button.SceneObject);
        var menu = new UiColumn
        {
            Object = button.m_popupMenu,
            Padding = new Vector2(padding),
            Lift = UiStyle.k_popupLift,
            OnPlaced = size => AddGround(button.m_popupMenu, UiStyle.Popup(size), m_assets.Popup),
        };
        Fill(menu, content);
        button.m_popupMenu.Add<OpeningMotion>(motion => (motion.FromSize, motion.Seconds) = (0.9f, 0.12f));
        button.m_popupMenu.SetActive(false);
        return menu;
    }

    /// <summary>Puts a menu below its button or above it. Where it is wider it goes on to one side: 1 for right, -1 for left.</summary>
    private void PlaceMenu(UiColumn menu, UIButton3DPopupMenu button, Vector2 size, float width, int side)
    {
        width = MathF.Max(width, menu.LeastWidth);
        float height = menu.HeightFor(width), away = (size.Y + height) / 2 + UiStyle.k_belowWidget;
        menu.Place(new Vector2(side * (width - size.X) / 2, OpensUpwards(button, size.Y / 2, height) ? away : -away), new Vector2(width, height));
    }

    private bool OpensUpwards(UIButton3DPopupMenu button, float halfButton, float height)
    {
        // Containers stand in their places before their parts are put into them.
        float place = m_root.Transform.ToLocalPoint(button.Transform.Position).Y;
        float above = m_ceiling - place, below = place - m_floor;
        return above > below && height + halfButton + UiStyle.k_belowWidget > below;
    }

    /// <summary>Keeps pointers off what lies behind, and counts as a part of what stands on it.</summary>
    private void AddGround(SceneObject parent, Slab slab, Material material)
    {
        SceneObject sceneObject = Child("Ground", parent);
        UIElement3D ground = sceneObject.Add<UIElement3D>();
        ground.m_myModel = AddModel(sceneObject, "Model");
        ground.m_myModel.m_defaultMaterial = ground.m_myModel.m_highlightedMaterial = ground.m_myModel.m_clickedMaterial = material;
        Shape(ground.m_myModel, slab);
    }
}
