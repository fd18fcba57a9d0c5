namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Empty places of equal size, row by row, for cards and the like that come at run time.</summary>
    public SceneObject[] Slots(int columns, int rows)
    {
        const float pitch = UiStyle.k_cardPitch;
        var size = new Vector2(columns, rows) * pitch - new Vector2(UiStyle.k_betweenEquals);
        SceneObject grid = Child("Slots");
        SceneObject[] slots = [.. Enumerable.Range(0, columns * rows).Select(i => Child($"Slot{i + 1}", grid))];
        for (int i = 0; i < slots.Length; i++)
            slots[i].Transform.LocalPosition = new Vector3((i % columns - (columns - 1) / 2f) * pitch, ((rows - 1) / 2f - i / columns) * pitch, 0);
        Add(new UiLeaf(UiKind.Picture, size.X, size.Y, (middle, _) => grid.Transform.LocalPosition = new Vector3(middle, 0)));
        return slots;
    }

    /// <summary>A grid that shows up to 24 cards of search results.</summary>
    public UIGridDisplay CardGrid()
    {
        var size = new Vector2(6, 4) * UiStyle.k_cardPitch - new Vector2(UiStyle.k_betweenEquals);
        SceneObject sceneObject = Child("Cards");
        Add(new UiLeaf(UiKind.Picture, size.X, size.Y, (middle, _) => sceneObject.Transform.LocalPosition = new Vector3(middle, 0)));
        return sceneObject.Add<UIGridDisplay>();
    }
}
