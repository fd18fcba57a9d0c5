using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class ListTests : WidgetTest
{
    [Fact]
    public void A_grid_shows_what_fits_and_hands_every_card_back()
    {
        var owner = new Owner();
        UIGridDisplay grid = Make<UIGridDisplay>(Vector3.Zero);
        grid.SetOwner(owner);
        Card[] cards = [.. Enumerable.Range(0, 30).Select(i => new Card(World.CreateObject($"Card {i}")))];

        Log.Expect("Warning: can't display 30 elements. Capacity: 24");
        grid.SetGridItems(cards);
        Assert.Equal(24, cards.Count(card => card.Grid == grid));
        AssertNear(new Vector3(UiStyle.s_cardPitch * new Vector2(-2.5f, 1.5f), 0), cards[0].GetSceneObject().Transform.Position);
        AssertNear(new Vector3(UiStyle.s_cardPitch * new Vector2(2.5f, 1.5f), 0), cards[5].GetSceneObject().Transform.Position);
        AssertNear(new Vector3(UiStyle.s_cardPitch * new Vector2(-2.5f, 0.5f), 0), cards[6].GetSceneObject().Transform.Position);

        grid.OnItemPressed(cards[3]);
        Assert.Same(cards[3], owner.Pressed);
        Log.Expect("Item pressed but the grid didn't own it!");
        grid.OnItemPressed(cards[25]);

        grid.SetGridItems(cards[25..27]);
        Assert.Equal(cards[..24], owner.Returned);
        Assert.Null(cards[0].Grid);
        Assert.Null(cards[0].GetSceneObject().Parent);
    }

    [Theory]
    [InlineData("a,b", "c|a", "a,c,b")]
    [InlineData("a,b,c,d", "", "a,b,c")]
    [InlineData("a", "x,y", @"x\,y,a,")]
    [InlineData(@"x\,y,a,", "b", @"b,x\,y,a")]
    [InlineData(@"c:\d,e", "", @"c:\\d,e,")]
    public void History_keeps_the_newest_first(string stored, string added, string expected)
    {
        UIHistoryWidget history = MakeHistory();
        history.DeserializeHistory(stored);
        foreach (string item in added.Split('|', StringSplitOptions.RemoveEmptyEntries))
            history.AddHistoryItem(item);
        Assert.Equal(expected, history.SerializeHistory());
    }

    [Fact]
    public void A_picked_entry_closes_the_history()
    {
        UIHistoryWidget history = MakeHistory();
        history.DeserializeHistory("a,b");
        history.SetOnItemSelectedCallback(Note);
        history.ShowPopup();
        Assert.True(history.m_popupMenu.IsActive);
        history.m_historyButtons[1].OnPointerClick(new BodyPartPointerEventData(default));
        Assert.Equal("b", Events());
        Assert.False(history.m_popupMenu.IsActive);
    }

    [Fact]
    public void The_name_of_a_button_makes_room_for_its_popup()
    {
        UIHistoryWidget history = MakeHistory();
        history.m_textContainer = World.CreateObject("Name", history.SceneObject);
        history.m_showTextOnHighlight = true;
        history.OnPointerEnter(new BodyPartPointerEventData(default));
        Assert.True(history.m_textContainer.IsActive);
        history.ShowPopup();
        Assert.False(history.m_textContainer.IsActive);
        history.OnPointerEnter(new BodyPartPointerEventData(default));
        Assert.False(history.m_textContainer.IsActive);
    }

    [Fact]
    public void A_popup_stays_while_the_pointer_is_on_it()
    {
        UIHistoryWidget history = MakeHistory();
        Click(Vector3.Zero);
        Assert.True(history.m_popupMenu.IsActive);
        Pointer.Aim(history.m_historyButtons[2].Transform.Position);
        Seconds(1);
        Assert.True(history.m_popupMenu.IsActive);
        Pointer.Aim(Vector3.UnitY);
        Seconds(0.8f);
        Assert.True(history.m_popupMenu.IsActive);
        Seconds(0.3f);
        Assert.False(history.m_popupMenu.IsActive);
    }

    private UIHistoryWidget MakeHistory() => Make<UIHistoryWidget>(Vector3.Zero, history =>
    {
        history.m_popupMenu = World.CreateObject("Popup", history.SceneObject);
        history.m_historyButtons = [.. Enumerable.Range(1, 3).Select(i => Make<UIButton3D>(new Vector3(0, -0.021f * i, 0), parent: history.m_popupMenu))];
        history.m_popupMenu.SetActive(false);
    });

    private sealed class Card(SceneObject sceneObject) : I_GridDisplayItem
    {
        public UIGridDisplay? Grid { get; private set; }
        public void SetGridToCallback(UIGridDisplay? grid) => Grid = grid;
        public SceneObject GetSceneObject() => sceneObject;
    }

    private sealed class Owner : I_GridDisplayOwner
    {
        public I_GridDisplayItem? Pressed { get; private set; }
        public List<I_GridDisplayItem> Returned { get; } = [];
        public void OnItemPressed(I_GridDisplayItem item) => Pressed = item;
        public void DoneWithItem(I_GridDisplayItem item) => Returned.Add(item);
    }
}
