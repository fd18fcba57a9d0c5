namespace Brelun.UI;

/// <summary>A picture of any shape with a rim, which is ivory while it can be pulled out of its hollow.</summary>
public sealed class UIPictureFrame : SpinningModel
{
    private const float k_rim = 0.0015f;

    /// <summary>All that is seen.</summary>
    [Authored] public SceneObject m_body = null!;

    /// <summary>The picture, what is seen in its place as long as there is none, and the rim.</summary>
    [Authored] public MeshRenderer m_face = null!, m_ground = null!, m_rim = null!;

    /// <summary>Room for the picture, which is as large as fits.</summary>
    [Authored] public Vector2 m_room;

    /// <summary>Size of the picture, without its rim.</summary>
    public Vector2 Size { get; private set; }

    protected override void OnCreated() => Fit(m_room.X / m_room.Y);

    /// <param name="aspect">Width by height.</param>
    public void Fit(float aspect)
    {
        UiAssets assets = World.Service<UiAssets>();
        Vector2 size = aspect > m_room.X / m_room.Y ? new Vector2(m_room.X, m_room.X / aspect) : new Vector2(m_room.Y * aspect, m_room.Y);
        // Whole millimetres, so that pictures share their shapes.
        size = new Vector2(MathF.Ceiling(size.X * 1000), MathF.Ceiling(size.Y * 1000)) / 1000;
        Size = size;
        m_face.Mesh = m_ground.Mesh = assets.PictureOf(size, UiStyle.k_cellRadius, aspect);
        m_rim.Mesh = assets.MeshOf(new Slab(size.X + 2 * k_rim, size.Y + 2 * k_rim, UiStyle.k_cellRadius + k_rim));
    }

    public void SetIsHeld(bool isHeld) => m_rim.Material = isHeld ? World.Service<UiAssets>().IvoryHeld : World.Service<UiAssets>().Flat(UiStyle.s_ivory);
}
