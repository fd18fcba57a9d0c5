namespace Brelun.Previews;

/// <summary>The photograph of a whole scene, on a card in place of the voxels.</summary>
public sealed partial class VoxelPreviewController
{
    private const float k_cardRadius = 0.008f;

    private MeshRenderer? m_card;

    /// <summary>The card's own shape, once it was cut to a slot.</summary>
    private Mesh? m_cut;

    /// <summary>What the card shows. Null while voxels are shown.</summary>
    internal FramedPhoto? Photo { get; private set; }

    private Vector2 PhotoSize => new(k_maxSize, k_maxSize / Photo!.Aspect);

    private void ShowPhoto(FramedPhoto photo)
    {
        ClearPreview();
        Photo = photo;
        photo.Picture.Filter = TextureFilter.SmoothWithMips;
        m_card = m_card.OrNull() ?? World.CreateObject("Photo", SceneObject).Add<MeshRenderer>(card =>
            (card.Material, card.CastsShadows) = (new Material(Shading.Unlit, Colour.White), false));
        m_card.Mesh = World.Service<UiAssets>().PictureOf(PhotoSize, k_cardRadius, photo.Aspect, photo.PartFor(photo.Aspect));
        m_card.Material!.Texture = photo.Picture;
        m_card.SceneObject.SetActive(true);
    }

    /// <summary>Cuts the photograph to the shape of a slot.</summary>
    internal void CutPhoto(UIButton3DModelArc slot)
    {
        m_cut?.Destroy();
        m_card!.Mesh = m_cut = slot.CutPicture(Photo!);
    }

    private void HidePhoto()
    {
        Photo?.Picture.Destroy();
        m_cut?.Destroy();
        (Photo, m_cut) = (null, null);
        m_card.OrNull()?.SceneObject.SetActive(false);
    }
}
