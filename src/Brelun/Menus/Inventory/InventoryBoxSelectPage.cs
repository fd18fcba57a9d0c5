namespace Brelun.Menus;

/// <summary>The boxes of an inventory in rings. An open one takes the middle for itself.</summary>
public sealed class InventoryBoxSelectPage : UIPage3D, InventoryBox.I_BoxStateCallback
{
    private const float k_itemSize = 0.07f;
    private const float k_spacing = 0.85f;
    private const int k_firstRing = 8;

    /// <summary>How much nearer boxes come for each metre that they are at the side.</summary>
    private const float k_bend = 0.1f;

    private readonly Dictionary<string, InventoryBox> m_boxesMap = [];
    private UIButton3D? m_backButton;
    private bool m_isSaveMode;

    [Authored] private SceneObject m_ground = null!, m_wideGround = null!;

    /// <summary>The headline of menus in the room. Pages of windows have their own place for it.</summary>
    [Authored] private UIHeadline m_headline = null!;

    internal static Template MakeTemplate() => Ui.Part<InventoryBoxSelectPage>("Boxes", (page, ui) =>
    {
        (page.m_ground, page.m_wideGround) = (ui.WheelGround(rings: 1), ui.WheelGround(rings: 2));
        page.m_headline = ui.WheelHeadline("Headline");
    });

    /// <summary>The corner of a window that says what is pointed at, in few letters. Null in the room.</summary>
    private UIExplanation? Corner => SceneObject.GetAbove<RoundWindow>()?.m_pointed;

    private int ItemCount => m_boxesMap.Count + FirstIndex;
    internal bool IsEmpty => m_boxesMap.Count == 0;
    private int Rings => ItemCount > k_firstRing + 1 ? 2 : 1;
    private int FirstIndex => !m_backButton.IsAlive() ? 0 : 1;

    internal void ConfigureWith(InventoryStorage storage, Template boxPrefab, Template backButtonPrefab, Action? backAction, InventorySaveRequest? save)
    {
        m_isSaveMode = save is not null;
        if (backAction is not null)
        {
            m_backButton = Hang(backButtonPrefab, "back").Get<UIButton3D>()!;
            m_backButton.AddOnClickListener(backAction);
        }
        m_headline.SceneObject.SetActive(SceneObject.GetAbove<RoundWindow>() is null);
        foreach (InventoryStorage.InventoryBox data in storage.GetBoxes(onlyWithContents: save is null))
        {
            InventoryBox box = Hang(boxPrefab, data.displayName).Get<InventoryBox>()!;
            box.ConfigureWith(data, storage, this, save);
            m_boxesMap.Add(data.boxId, box);
        }
        ShowBoxes();
    }

    /// <summary>Opens an only box by itself. To save there is an empty one beside it, for who closes it.</summary>
    protected override void OnStart()
    {
        base.OnStart();
        if (m_backButton.IsAlive())
            return;
        if (m_boxesMap.Count == 1)
            m_boxesMap.Values.Single().OpenAsOnly();
        else if (m_boxesMap.Values.Where(box => !box.IsNew).ToArray() is [{ HasRoom: true } only] && !only.IsToggled())
            only.SetToggleState(true, performCallbacks: true);
    }

    public void OnBoxOpen(string boxId)
    {
        m_backButton.OrNull()?.SceneObject.SetActive(false);
        foreach ((string id, InventoryBox box) in m_boxesMap)
            box.SceneObject.SetActive(id == boxId);
        InventoryBox opened = m_boxesMap[boxId];
        opened.MoveTo(Vector3.Zero);
        m_ground.SetActive(false);
        m_wideGround.SetActive(false);
        // It is the middle of its slots now.
        opened.SetScale(UIWindowBody.GroundOf(opened.SceneObject)?.Transform.LocalScale.X ?? 1);
        ShowTitle(opened.GetBoxTitle() ?? "", "Choose a place");
        UIExplanation explanation = Corner ?? m_headline;
        if (m_isSaveMode)
            Corner?.SetRest("Choose", "a place");
        foreach (InventoryButtonSaveLoad slot in opened.SceneObject.GetAllBelow<InventoryButtonSaveLoad>())
            explanation.ExplainWhilePointed(slot, slot.Explain);
    }

    public void OnBoxClose(string boxId) => ShowBoxes();

    private void ShowTitle(string title, string words)
    {
        SetTitle(title);
        m_headline.SetRest(title, words);
        m_headline.StandAbove((UIWindowBody.GroundOf(SceneObject)?.Size.X ?? 0) / 2);
    }

    private void ShowBoxes()
    {
        Corner?.SetRest("", "");
        float scale = RoundWindow.ScaleIn(SceneObject, Rings);
        m_backButton.OrNull()?.SceneObject.SetActive(true);
        foreach (InventoryBox box in m_boxesMap.Values)
        {
            box.SceneObject.SetActive(true);
            box.MoveTo(PlaceOf(box.Data.sortingNumber + FirstIndex, ItemCount) * scale);
            box.SetScale(scale);
        }
        m_ground.SetActive(ItemCount > 1 && Rings == 1);
        m_wideGround.SetActive(Rings > 1);
        m_ground.Transform.LocalScale = m_wideGround.Transform.LocalScale = new Vector3(scale, scale, 1);
        ShowTitle(IsEmpty ? "Nothing saved yet" : "Choose a box", "Each has 24 places");
    }

    /// <summary>Where a box stands. The first place is the middle, then come rings that grow outwards, from the top clockwise.</summary>
    internal static Vector3 PlaceOf(int index, int total)
    {
        if (index == 0)
            return Vector3.Zero;
        float spacing = k_spacing, radius = k_itemSize * spacing;
        int capacity = k_firstRing;
        while (index > capacity)
        {
            total -= capacity;
            capacity *= 3;
            spacing *= spacing;
            radius += k_itemSize * spacing;
        }
        int step = 360 / Math.Max(1, Math.Min(total - 1, capacity));
        (float sin, float cos) = MathF.SinCos(step * (index - 1) * Scalar.k_degToRad);
        return new Vector3(radius * sin, radius * cos, -k_bend * MathF.Abs(radius * sin));
    }

    private SceneObject Hang(Template template, string name)
    {
        SceneObject item = OptionsMenuGenerator.BuildUIElementFromPrefab(template);
        item.Name = name;
        item.SetParent(SceneObject, keepWorldPose: false);
        return item;
    }
}
