namespace Brelun.UI;

/// <summary>A card that a grid can show.</summary>
public interface I_GridDisplayItem
{
    /// <summary>The grid to call when the card is pressed; null when it is taken out again.</summary>
    void SetGridToCallback(UIGridDisplay? grid);

    SceneObject GetSceneObject();
}

public interface I_GridDisplayOwner
{
    void OnItemPressed(I_GridDisplayItem item);

    /// <summary>The card is the owner's again.</summary>
    void DoneWithItem(I_GridDisplayItem item);
}

/// <summary>Shows up to 24 cards in rows of six, or up to six large ones in their place.</summary>
public sealed class UIGridDisplay : UIElement3D
{
    private const int k_gridWidth = 6, k_gridHeight = 4;

    /// <summary>So many times as wide and as high are cards when there is room for it.</summary>
    private const int k_large = 2;

    internal static readonly Vector2 s_size = new(k_gridWidth, k_gridHeight);

    private I_GridDisplayOwner? m_myOwner;
    private SceneObject[] m_itemSlots = [];
    private I_GridDisplayItem[] m_items = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        MakeSlotsOnDemand();
    }

    /// <summary>How many times as large as they are made the shown cards are to be.</summary>
    internal int CardSize { get; private set; } = 1;

    public void SetOwner(I_GridDisplayOwner owner) => m_myOwner = owner;

    public IReadOnlyList<I_GridDisplayItem> GetGridItems() => m_items;

    public int GetGridCapacity() => k_gridWidth * k_gridHeight;

    /// <summary>Shows other cards. Those shown before go back to their owner first.</summary>
    public void SetGridItems(IReadOnlyList<I_GridDisplayItem> items)
    {
        ClearCurrentItems();
        MakeSlotsOnDemand();
        if (items.Count > m_itemSlots.Length)
            Log.Warning($"Warning: can't display {items.Count} elements. Capacity: {m_itemSlots.Length}");
        m_items = [.. items.Take(m_itemSlots.Length)];
        PlaceSlots(m_items.Length * k_large * k_large <= m_itemSlots.Length ? k_large : 1);
        for (int i = 0; i < m_items.Length; i++)
        {
            SceneObject card = m_items[i].GetSceneObject();
            card.SetParent(m_itemSlots[i]);
            card.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
            card.Transform.LocalScale = Vector3.One;
            m_items[i].SetGridToCallback(this);
        }
    }

    public void ClearCurrentItems()
    {
        I_GridDisplayItem[] shown = m_items;
        m_items = [];
        foreach (I_GridDisplayItem item in shown)
        {
            if (!item.IsAlive())
                continue;
            item.SetGridToCallback(null);
            item.GetSceneObject().SetParent(null);
            m_myOwner.OrNull()?.DoneWithItem(item);
        }
    }

    /// <summary>Tells the owner of the cards which one was pressed. Called by the card.</summary>
    public void OnItemPressed(I_GridDisplayItem item)
    {
        if (m_myOwner.OrNull() is not { } owner)
            Log.Error("No owner on item press");
        else if (!m_items.Contains(item))
            Log.Error("Item pressed but the grid didn't own it!");
        else
            owner.OnItemPressed(item);
    }

    private void MakeSlotsOnDemand()
    {
        if (m_itemSlots.Length > 0)
            return;
        SceneObject parent = World.CreateObject("ItemSlots", SceneObject);
        m_itemSlots = [.. Enumerable.Range(1, GetGridCapacity()).Select(i => World.CreateObject($"Slot{i}", parent))];
    }

    private void PlaceSlots(int cardSize)
    {
        CardSize = cardSize;
        int columns = k_gridWidth / cardSize;
        Vector2 pitch = UiStyle.s_cardPitch * cardSize, first = new Vector2(cardSize - k_gridWidth, k_gridHeight - cardSize) / 2 * UiStyle.s_cardPitch;
        for (int i = 0; i < m_itemSlots.Length; i++)
            m_itemSlots[i].Transform.LocalPosition = new Vector3(first + new Vector2(i % columns, -(i / columns)) * pitch, 0);
    }
}
