namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A picture to press. Its name shows while a pointer is on it.</summary>
    /// <param name="picture">Give it a material of its own with the picture as texture.</param>
    public T Card<T>(out MeshRenderer picture) where T : UIButton3D, new()
    {
        T card = AddSlab<T>("Card", new SlabLook("", "") { Height = UiStyle.k_cardSide, IsIconOnly = true });
        SceneObject face = card.m_iconContainer!.FindChild(k_iconName)!;
        face.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_hair);
        picture = face.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = m_assets.PictureOf(UiStyle.k_cardPicture, UiStyle.k_cellRadius);
            renderer.Material = m_assets.Flat(UiStyle.s_off);
            renderer.CastsShadows = false;
        });
        return card;
    }
}
