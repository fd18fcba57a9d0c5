namespace Platform.Graphics;

/// <summary>
/// A solid rectangle in its object's plane of x and z. What lies wholly behind it is not drawn at all, which saves most
/// where pictures are drawn without a graphics card.
/// </summary>
public sealed class Occluder : Component
{
    public Vector2 Size { get; set; }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        Size = ((Occluder)source).Size;
    }
}
