namespace Brelun.Previews;

/// <summary>The photograph of a whole scene, on a card in place of the voxels.</summary>
public sealed partial class VoxelPreviewController
{
    private const float k_cardRadius = 0.008f;

    private MeshRenderer? m_card;

    /// <summary>What the card shows. Null while voxels are shown.</summary>
    internal Texture? Photo { get; private set; }

    private Vector2 PhotoSize => new(k_maxSize, k_maxSize * Photo!.Height / Photo.Width);

    private void ShowPhoto(Texture photo)
    {
        ClearPreview();
        Photo = photo;
        photo.Filter = TextureFilter.SmoothWithMips;
        m_card = m_card.OrNull() ?? World.CreateObject("Photo", SceneObject).Add<MeshRenderer>(card =>
            (card.Material, card.CastsShadows) = (new Material(Shading.Unlit, Colour.White), false));
        m_card.Mesh = World.Service<UiAssets>().PictureOf(PhotoSize, k_cardRadius, (float)photo.Width / photo.Height);
        m_card.Material!.Texture = photo;
        m_card.SceneObject.SetActive(true);
    }

    private void HidePhoto()
    {
        Photo?.Destroy();
        Photo = null;
        m_card.OrNull()?.SceneObject.SetActive(false);
    }
}
