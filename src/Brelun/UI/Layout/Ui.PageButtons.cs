namespace Brelun.UI;

/// <summary>Columns of buttons that choose a page.</summary>
public sealed partial class Ui
{
    /// <summary>A column whose <see cref="PageButton"/>s belong together.</summary>
    public T PageButtons<T>(string name, Action<UIToggleGroup> content) where T : Component, new()
    {
        SceneObject column = Child(name);
        T owner = column.Add<T>();
        UIToggleGroup group = column.Add<UIToggleGroup>();
        Add(new UiColumn { Object = column }, () => content(group));
        return owner;
    }

    public T PageButton<T>(UIToggleGroup group, string caption, string icon, Action onPicked) where T : UIToggle3D, new()
    {
        T button = AddMember<T>(group, new SlabLook(caption, icon), m_assets.Rest);
        button.AddOnClickListener(onPicked);
        return button;
    }

    /// <summary>
    /// For each number of widgets up to <paramref name="most"/> the places that they take in a column, as children of one
    /// transform. Keeps room for the most, in the same stack as the column.
    /// </summary>
    public Transform[] ColumnPlaces(int most)
    {
        const float pitch = UiStyle.k_widgetHeight + UiStyle.k_betweenEquals;
        SceneObject places = Child("Places");
        var layouts = new Transform[most];
        for (int count = 1; count <= most; count++)
        {
            SceneObject layout = Child($"{count}", places);
            layouts[count - 1] = layout.Transform;
            for (int i = 1; i <= count; i++)
                Child($"Place {i}", layout);
        }
        Add(new UiLeaf(UiKind.Column, 0, most * pitch - UiStyle.k_betweenEquals, (_, size) =>
        {
            foreach (Transform layout in layouts)
                for (int i = 0; i < layout.SceneObject.Children.Count; i++)
                    layout.SceneObject.Children[i].Transform.LocalPosition = new Vector3(0, (size.Y - UiStyle.k_widgetHeight) / 2 - i * pitch, -UiStyle.k_slabHeight);
        }) { Object = places });
        return layouts;
    }
}
