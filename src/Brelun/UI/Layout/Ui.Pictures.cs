/*
 * Makes shipped pictures, either plain ones as wide as their column or tiles to press with a
 * caption. Both get their object from AddPicture and learn their size only when the layout places
 * them. A tile also holds a case in a column of its own, which takes the same room as the picture
 * and starts inactive.
 */
namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>As wide as its column.</summary>
    /// <param name="file">Its place among the shipped files.</param>
    public UIShippedPicture Picture(float height, string file)
    {
        UIShippedPicture picture = AddPicture(m_parent, UiStyle.k_plateRadius);
        picture.m_file = file;
        Add(new UiLeaf(UiKind.Picture, height, height, (middle, size) =>
        {
            picture.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(picture.SceneObject, "Ground", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
            picture.m_size = size;
        }) { Object = picture.SceneObject });
        return picture;
    }

    /// <summary>A picture to press, with a caption below it. <see cref="UIPictureTile.Show"/> says which.</summary>
    public UIPictureTile PictureTile(float height)
    {
        // Both are declared ahead because OnPlaced captures them. It uses the tile's picture and
        // the filled hollow, so the tile must not be placed before this method has set them.
        UIPictureTile tile = null!;
        UiColumn hollow = null!;
        tile = AddSlab<UIPictureTile>("Picture", new SlabLook("", null)
        {
            Height = height,
            Radius = UiStyle.k_tileRadius,
            IsLeft = true,
            OnPlaced = size =>
            {
                UIText3D caption = tile.m_myText!;
                caption.m_mostLines = 1;
                // Moves the caption from the tile's middle to the middle of a strip one widget
                // high at the lower edge.
                caption.Transform.LocalPosition += new Vector3(0, (UiStyle.k_widgetHeight - size.Y) / 2, 0);
                Vector2 room = tile.m_picture.m_size = size - new Vector2(2 * UiStyle.k_aroundPicture, UiStyle.k_aroundPicture + UiStyle.k_widgetHeight);
                // Leaves the same margin above the picture as at its sides. With a margin of 1 and
                // a caption strip of 4, a tile 20 high has a room of 15 and a middle of 1.5: the
                // picture reaches from -6 to 9 within -10 to 10.
                var middle = new Vector2(0, (size.Y - room.Y) / 2 - UiStyle.k_aroundPicture);
                tile.m_picture.Transform.LocalPosition = new Vector3(middle, -UiStyle.k_hair);
                hollow.Place(middle, room);
            },
        });
        // Less radius by the width of the margin keeps the picture's corners concentric with the
        // tile's.
        tile.m_picture = AddPicture(tile.m_myModel!.SceneObject, UiStyle.k_tileRadius - UiStyle.k_aroundPicture);
        hollow = new UiColumn { Object = Child("Thing", tile.SceneObject) };
        Fill(hollow, () => tile.m_case = Case(height - UiStyle.k_aroundPicture - UiStyle.k_widgetHeight));
        // From one side of its face to the other: among pictures that stand still it doesn't go on.
        tile.m_case.m_pivot.m_turns = 2 * UICase.k_fromTheSide / 360;
        tile.m_case.SceneObject.SetActive(false);
        return tile;
    }

    /// <param name="isCutOut">Its ground is clear.</param>
    internal static UIShippedPicture AddPicture(SceneObject parent, float radius, bool isCutOut = false)
    {
        // Being static, this has no Ui to make children with and goes through the parent's world.
        SceneObject place = parent.World.CreateObject("Picture", parent), face = parent.World.CreateObject("Face", place);
        face.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_letterDepth);
        return place.Add<UIShippedPicture>(picture =>
        {
            picture.m_radius = radius;
            // The renderer starts disabled, so no blank white face shows before there is a
            // picture.
            picture.m_face = face.Add<MeshRenderer>(renderer =>
                (renderer.Material, renderer.IsEnabled, renderer.CastsShadows) = (new Material(Shading.Unlit, Colour.White) { IsTransparent = isCutOut }, false, false));
        });
    }
}
