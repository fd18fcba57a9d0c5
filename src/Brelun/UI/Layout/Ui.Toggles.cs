namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Adds a switch with a rocker at its right end. The listener asks <see cref="UIToggle3D.IsToggled"/>.</summary>
    public UIToggle3D Toggle(string caption, Action onToggled, string? icon = null) => Toggle<UIToggle3D>(caption, onToggled, icon);

    /// <summary>A switch with an explanation, for what a name can't tell alone.</summary>
    public UIToggle3D Switch(string caption, string explanation, Action onToggled)
    {
        UIToggle3D toggle = Toggle(caption, onToggled);
        toggle.m_explanation = explanation;
        return toggle;
    }

    public T Toggle<T>(string caption, Action onToggled, string? icon = null) where T : UIToggle3D, new()
    {
        T toggle = null!;
        toggle = AddSlab<T>(caption, new SlabLook(caption, icon)
        {
            Reserved = UiStyle.k_rockerWidth + UiStyle.k_rockerInset,
            OnPlaced = size =>
            {
                Shape(toggle.m_mySelectedModel!, UiStyle.Widget(size));
                AddRocker(toggle.m_myModel!, size, isOn: false);
                AddRocker(toggle.m_mySelectedModel!, size, isOn: true);
            },
        });
        toggle.m_mySelectedModel = AddModel(toggle.SceneObject, "Model when on");
        toggle.m_mySelectedModel.SceneObject.SetActive(false);
        // The slab itself stays cool while on: the rocker alone turns warm.
        toggle.m_mySelectedModel.m_clickedMaterial = m_assets.Rest;
        toggle.m_allowHighlightWhenOn = true;
        toggle.AddOnClickListener(onToggled);
        return toggle;
    }

    /// <summary>A key that stays down while it is on: all of it turns warm, as a tool that is in use.</summary>
    public UIToggle3D Latch(string caption, string? icon, Action onToggled) => Latch(new SlabLook(caption, icon), onToggled);

    /// <summary>A key that stays down, with an icon alone. Its name shows below it while a pointer is on it.</summary>
    public UIToggle3D IconToggle(string icon, string name, Action onToggled) => Latch(new SlabLook(name, icon) { IsIconOnly = true }, onToggled);

    /// <summary>Adds a choice of one of several, side by side in a tray. The listener asks the group for the active index.</summary>
    public UIToggleGroup Choice(Action onPicked, params ReadOnlySpan<string> captions)
    {
        SceneObject tray = Child("Choice");
        var row = new UiRow
        {
            OwnKind = UiKind.Tray,
            Object = tray,
            Padding = new Vector2(UiStyle.k_trayInset),
            OnPlaced = size => CoverAt(tray, "Tray", 0, UiStyle.Groove(size), m_assets.Flat(UiStyle.s_groove)),
        };
        var look = new SlabLook("", null)
        {
            Height = UiStyle.k_widgetHeight - 2 * UiStyle.k_trayInset,
            Radius = UiStyle.k_cellRadius,
            Shadow = 0,
            Inset = UiStyle.k_cellInset,
            TextSize = captions.Length > 2 ? UiStyle.k_tightText : UiStyle.k_labelText,
        };
        return AddGroup(tray, row, captions.ToArray().Select(caption => look with { Caption = caption }), m_assets.Unseen, onPicked);
    }

    /// <summary>The two to four main choices of a window, side by side, with big icons. The listener asks the group for the active index.</summary>
    public UIToggleGroup MainChoice(Action onPicked, params ReadOnlySpan<(string Caption, string Icon)> choices)
    {
        SceneObject bar = Child("Choice");
        return AddGroup(bar, new UiRow { Object = bar }, choices.ToArray().Select(choice => new SlabLook(choice.Caption, choice.Icon)
        {
            Height = UiStyle.k_purposeHeight,
            TextSize = UiStyle.k_largeText,
            IconSize = UiStyle.k_tileIcon,
            IsTile = true,
        }), m_assets.Rest, onPicked);
    }

    /// <summary>Adds a choice of one of several, row by row, each with its icon.</summary>
    public UIToggleGroup ChoiceGrid(int columns, Action onPicked, params ReadOnlySpan<(string Caption, string Icon)> choices) =>
        ChoiceGrid(columns, UiStyle.k_widgetHeight, onPicked, choices);

    /// <param name="height">Of each: <see cref="UiStyle.k_largeHeight"/> for what a window is mainly about.</param>
    public UIToggleGroup ChoiceGrid(int columns, float height, Action onPicked, params ReadOnlySpan<(string Caption, string Icon)> choices)
    {
        SceneObject grid = Child("Choice");
        return AddGroup(grid, new UiGrid(columns) { Object = grid },
            choices.ToArray().Select(choice => new SlabLook(choice.Caption, choice.Icon) { Height = height }), m_assets.Rest, onPicked);
    }

    /// <summary>Adds a choice of one of several icons, side by side. Their names show below them while a pointer is on them.</summary>
    public UIToggleGroup IconChoice(Action onPicked, params ReadOnlySpan<(string Name, string Icon)> choices)
    {
        SceneObject bar = Child("Choice");
        return AddGroup(bar, new UiRow { Object = bar, GrowsWide = false },
            choices.ToArray().Select(choice => new SlabLook(choice.Name, choice.Icon) { IsIconOnly = true }), m_assets.Rest, onPicked);
    }

    /// <summary>Tabs of a window: each runs its own listener.</summary>
    public UIToggleGroup Tabs(params ReadOnlySpan<(string Caption, Action OnPicked)> tabs) => Tabs(null, tabs);

    /// <param name="width">Of each tab; else they share the row.</param>
    public UIToggleGroup Tabs(float? width, params ReadOnlySpan<(string Caption, Action OnPicked)> tabs)
    {
        SceneObject bar = Child("Tabs");
        UIToggleGroup group = AddGroup(bar, new UiRow { Object = bar, GrowsWide = width is null },
            tabs.ToArray().Select(tab => new SlabLook(tab.Caption, null) { Width = width }), m_assets.Rest);
        for (int i = 0; i < tabs.Length; i++)
            group.m_togglesToPreregister[i].AddOnClickListener(tabs[i].OnPicked);
        return group;
    }

    /// <summary>Adds a choice of one of several, one below the other.</summary>
    public UIToggleGroup Options(Action onPicked, params ReadOnlySpan<string> captions)
    {
        SceneObject list = Child("Options");
        return AddGroup(list, new UiColumn { Object = list }, captions.ToArray().Select(caption => new SlabLook(caption, null) { IsLeft = true }),
            m_assets.Rest, onPicked);
    }

    /// <summary>Options without one of them, which keeps its index: for groups that mean the same everywhere.</summary>
    public UIToggleGroup OptionsWithout(int absent, Action onPicked, params ReadOnlySpan<string> captions)
    {
        UIToggleGroup group = Options(onPicked, captions);
        UiContainer list = (UiContainer)m_container.Parts[^1];
        list.Parts.RemoveAt(absent);
        group.m_togglesToPreregister[absent].SceneObject.SetActive(false);
        return group;
    }

    private UIToggleGroup AddGroup(SceneObject sceneObject, UiContainer container, IEnumerable<SlabLook> members, Material rest, Action? onPicked = null)
    {
        UIToggleGroup group = sceneObject.Add<UIToggleGroup>();
        if (onPicked is not null)
            group.OnTogglePressedEvents.Add(onPicked);
        Add(container, () =>
        {
            foreach (SlabLook member in members)
                AddMember<UIToggle3D>(group, member, rest);
        });
        return group;
    }

    private UIToggle3D Latch(SlabLook look, Action onToggled)
    {
        UIToggle3D toggle = AddSlab<UIToggle3D>(look.Caption, look);
        toggle.m_textRemainsVisibleWhenOn = !look.IsIconOnly;
        toggle.m_myModel!.m_clickedMaterial = m_assets.On;
        toggle.AddOnClickListener(onToggled);
        return toggle;
    }

    private T AddMember<T>(UIToggleGroup group, SlabLook look, Material rest) where T : UIToggle3D, new()
    {
        T toggle = AddSlab<T>(look.Caption, look);
        toggle.m_textRemainsVisibleWhenOn = !look.IsIconOnly;
        toggle.m_toggleGroup = group;
        toggle.m_myModel!.m_defaultMaterial = rest;
        toggle.m_myModel.m_offMaterial = rest == m_assets.Unseen ? rest : null;
        toggle.m_myModel.m_clickedMaterial = m_assets.On;
        group.m_togglesToPreregister.Add(toggle);
        return toggle;
    }

    private void AddRocker(UI3DModel model, Vector2 size, bool isOn)
    {
        const float travel = (UiStyle.k_rockerWidth - UiStyle.k_rockerHeight) / 2;
        float middle = size.X / 2 - UiStyle.k_rockerInset - UiStyle.k_rockerWidth / 2;
        Slab shape = UiStyle.Groove(new Vector2(UiStyle.k_rockerWidth, UiStyle.k_rockerHeight));
        SceneObject groove = CoverAt(model.SceneObject, "Rocker", middle, shape, m_assets.Flat(isOn ? UiStyle.s_honey : UiStyle.s_groove)).SceneObject;
        CoverAt(groove, "Knob", isOn ? travel : -travel, UiStyle.Knob(UiStyle.k_rockerKnob), m_assets.Flat(isOn ? UiStyle.s_ivory : UiStyle.s_ivoryOff));
    }
}
