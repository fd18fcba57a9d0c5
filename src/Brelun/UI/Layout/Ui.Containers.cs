namespace Brelun.UI;

public sealed partial class Ui
{
    private const string k_plateName = "Plate";

    /// <summary>Puts parts side by side.</summary>
    /// <param name="leastHeight">Kept free for what may come, so that states don't change the size of a window.</param>
    public void Row(Action content, float leastHeight = 0) => Add(new UiRow { LeastHeight = leastHeight }, content);

    /// <summary>Puts what is made one below the other, as at the top of a recipe; for columns within a row.</summary>
    public void Column(Action content) => Add(new UiColumn { OwnKind = UiKind.Column }, content);

    public void Column(float width, Action content) =>
        Add(new UiColumn { OwnKind = UiKind.Column, Width = width, GrowsWide = false }, content);

    /// <summary>Cells of one size, row by row.</summary>
    public void Grid(int columns, Action content) => Add(new UiGrid(columns), content);

    /// <summary>Alternatives in one place. All but the first start hidden.</summary>
    /// <param name="growsHigh">Takes spare height in a column.</param>
    /// <param name="growsWide">Takes its share of spare width in a row.</param>
    public void Stack(Action content, bool growsHigh = true, bool growsWide = true)
    {
        var stack = new UiStack { GrowsHigh = growsHigh, GrowsWide = growsWide };
        Add(stack, content);
        foreach (UiBox hidden in stack.Parts.Skip(1))
            hidden.Object.OrNull()?.SetActive(false);
    }

    /// <summary>A column with an object of its own, to show and hide it as a whole.</summary>
    /// <param name="leastHeight">As in <see cref="Row"/>.</param>
    /// <param name="scale">Of its letters and widgets.</param>
    public SceneObject Group(string name, Action content, float leastHeight = 0, float scale = 1)
    {
        SceneObject group = Child(name);
        Add(new UiColumn { Object = group, LeastHeight = leastHeight, Scale = scale }, content);
        return group;
    }

    /// <summary>A column with a component that looks after what is in it.</summary>
    public T Group<T>(string name, Action<T> content, float leastHeight = 0) where T : Component, new()
    {
        SceneObject group = Child(name);
        T owner = group.Add<T>();
        Add(new UiColumn { Object = group, LeastHeight = leastHeight }, () => content(owner));
        return owner;
    }

    /// <summary>A column whose component brings its own layout.</summary>
    public T Group<T>(string name) where T : Component, I_UiLayout<T>, new() => Group<T>(name, part => T.Layout(part, this));

    /// <summary>A column on a plate of its own.</summary>
    /// <param name="isFree">It hangs in the room, where people walk round it.</param>
    public SceneObject Plate(string name, Action content, bool isFree = false)
    {
        SceneObject plate = Child(name);
        Add(MakePlate(plate, isFree), content);
        return plate;
    }

    /// <summary>The middle of a place that is kept free, for a window of its own.</summary>
    public SceneObject Place(float height)
    {
        SceneObject place = Child("Place");
        Add(new UiLeaf(UiKind.Space, 0, height, (middle, _) => place.Transform.LocalPosition = new Vector3(middle, 0)));
        return place;
    }

    /// <summary>Pushes what follows to the far end of the row or column.</summary>
    public void Spacer() => Add(new UiLeaf(UiKind.Space, 0, 0, (_, _) => { }) { GrowsHigh = true });

    /// <summary>Sets what follows apart from what is above.</summary>
    public void Gap(float height = UiStyle.k_betweenGroups) => Add(new UiLeaf(UiKind.Space, 0, height, (_, _) => { }) { GrowsWide = false });

    private UiColumn MakePlate(SceneObject plate, bool isFree = false)
    {
        SceneObject ground = Child(k_plateName, plate);
        return new UiColumn
        {
            Object = plate,
            OwnKind = UiKind.Column,
            GrowsHigh = true,
            Padding = new Vector2(UiStyle.k_platePadding),
            Lift = UiStyle.k_plateHeight,
            OnPlaced = size => Cover(ground, UiStyle.Plate(size) with { HasBack = isFree }, m_assets.Flat(UiStyle.s_plate)),
        };
    }
}
