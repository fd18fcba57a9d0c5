namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>How much a card grows under a pointer. Its name moves out of its way.</summary>
    public const float k_cardGrowth = 1.45f;

    /// <summary>A picture to press. Its name shows while a pointer is on it, and an icon until there is a picture.</summary>
    /// <param name="configure">Gets all of it but the name, to be grown as a whole, and the renderer whose texture is the picture.</param>
    public static Template Card<T>(string name, string icon, Action<T, SceneObject, MeshRenderer> configure) where T : UIButton3D, new() => new(name, scope =>
    {
        var ui = new Ui(scope.Root);
        T card = ui.AddCard(scope.Add<T>(), icon, out SceneObject body, out MeshRenderer picture);
        configure(card, body, picture);
        ui.Arrange();
    });

    private T AddCard<T>(T card, string icon, out SceneObject body, out MeshRenderer picture) where T : UIButton3D
    {
        AddSlab(card, new SlabLook("", icon) { Width = UiStyle.s_card.X, Height = UiStyle.s_card.Y, IconSize = UiStyle.k_largeIcon, IsIconOnly = true });
        card.m_highlightOffset = OffsetOfName(k_cardGrowth);
        body = Child("Body", card.SceneObject);
        card.m_myModel!.SceneObject.SetParent(body, keepWorldPose: false);
        card.m_iconContainer!.SetParent(body, keepWorldPose: false);
        card.m_iconContainer.FindChild(k_iconName)!.Get<UIText3D>()!.m_frontColor = UiStyle.s_dim;
        AddPicture("Ground", UiStyle.k_hair, m_assets.Flat(UiStyle.s_off));
        picture = AddPicture("Picture", UiStyle.k_letterDepth + UiStyle.k_hair, new Material(Shading.Unlit, Colour.White));
        return card;

        MeshRenderer AddPicture(string name, float lift, Material material)
        {
            SceneObject face = Child(name, card.m_myModel.SceneObject);
            face.Transform.LocalPosition = new Vector3(0, 0, -lift);
            return face.Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = m_assets.PictureOf(UiStyle.s_cardPicture, UiStyle.k_cellRadius, 1);
                renderer.Material = material;
                renderer.CastsShadows = false;
            });
        }
    }

    /// <summary>How far the name moves out of the way of a card that has grown to this size.</summary>
    internal static Vector3 OffsetOfName(float size) => new(0, -(size - 1) * UiStyle.s_card.Y / 2, -UiStyle.k_popupLift);

    /// <summary>A place for as many cards as a <see cref="UIGridDisplay"/> shows.</summary>
    public UIGridDisplay CardGrid()
    {
        Vector2 size = UIGridDisplay.s_size * UiStyle.s_cardPitch - new Vector2(UiStyle.k_betweenEquals);
        UIGridDisplay grid = Child("Cards").Add<UIGridDisplay>();
        Add(new UiLeaf(UiKind.Picture, size.X, size.Y, (middle, _) =>
            grid.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_slabHeight)) { Object = grid.SceneObject, GrowsWide = false });
        return grid;
    }
}
