/*
 * Shapes the quad and its back to suit a picture. RememberBox notes the room there is before any
 * picture changes the quad's scale; TakeShape then fits the quad into it and sets both materials
 * by the kind of edge. ShowQuad switches the renderers on and off, apart from the back's active
 * state, so a back that ShapeBack has put away stays hidden when the quad is shown.
 */
namespace Brelun.Content;

/// <summary>
/// The quad shows the colours as they are. Behind it lies a thin back, which only the eye meets: it throws the shadow.
/// </summary>
public sealed partial class BrelunImageModel
{
    /// <summary>Thickness and gap as parts of the longer side.</summary>
    private const float k_thickness = 0.012f, k_gap = 0.0005f;

    /// <summary>Colour of the back: cardboard.</summary>
    private static readonly Colour s_backColour = Colour.FromBytes(226, 211, 186);

    private static readonly Material s_plainBack = new(Shading.Lit, s_backColour) { Roughness = 0.9f };

    [Authored] public MeshRenderer m_myRenderer = null!;

    /// <summary>The back of the picture. Those in windows have none.</summary>
    [Authored(optional: true)] private MeshRenderer? m_back;

    /// <summary>
    /// Width and height available, taken once from the quad's scale; zero means not yet taken.
    /// </summary>
    private Vector2 m_box;

    public static readonly Template Template = new("Image model", scope =>
    {
        SceneObject quad = scope.Child("Quad");
        SceneObject back = scope.World.CreateObject("Back", quad);
        scope.Add<BrelunImageModel>(model =>
        {
            // In MB, and handed to the GIF player. The field's own default of -1 would set no
            // limit.
            model.m_maxMemoryAllowed = 64;
            model.m_myRenderer = quad.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Picture, new Material(Shading.Unlit, Colour.White)));
            model.m_back = back.Add<MeshRenderer>(renderer => renderer.IsBacking = true);
        });
    });

    private void RememberBox()
    {
        // Reading the scale again after FitInto would take the last picture's size for the room,
        // and pictures would shrink one after another. A copy brings its box along for the same
        // reason.
        if (m_box != default)
            return;
        Vector3 scale = m_myRenderer.Transform.LocalScale;
        m_box = new Vector2(scale.X, scale.Y);
        ShowQuad(false);
    }

    private void ShowQuad(bool isShown)
    {
        m_myRenderer.IsEnabled = isShown;
        if (m_back.OrNull() is { } back)
            back.IsEnabled = isShown;
    }

    /// <summary>
    /// Cloned, so that a texture set here doesn't appear on others that use the renderer's first
    /// material.
    /// </summary>
    private Material TakeOwnMaterial() => m_myRenderer.Material = m_myRenderer.Material!.Clone();

    private void CloneLook(BrelunImageModel original, CloneMap copies)
    {
        m_myRenderer = copies.Of(original.m_myRenderer);
        m_back = copies.Of(original.m_back);
        m_box = original.m_box;
        // The renderers are the copy's own, but the material is the same object, so a texture set
        // in it shows on all copies.
        m_myMaterial = original.m_myMaterial;
    }

    private void TakeShape(Texture texture, PictureEdge edge)
    {
        if (m_autoSetAspectRatio)
            FitInto(m_box, (float)texture.Width / texture.Height);
        Material front = m_myMaterial!;
        // Straight edges need neither cutoff nor blending. Cut-out ones drop points below the
        // threshold and stay opaque, soft ones are blended and seen from both sides.
        front.AlphaCutoff = edge == PictureEdge.CutOut ? PictureEdges.k_holesBelow : 0;
        front.IsTransparent = front.IsDoubleSided = edge == PictureEdge.Soft;
        if (m_back.OrNull() is { } back)
            ShapeBack(back, texture, edge);
    }

    private static void ShapeBack(MeshRenderer back, Texture texture, PictureEdge edge)
    {
        back.SceneObject.SetActive(edge != PictureEdge.Soft);
        // A straight picture gets a solid box with the common material. A cut-out one gets a flat
        // back with its own texture, so that the shadow has the same holes.
        back.Mesh = edge == PictureEdge.Straight ? Primitives.Box : Primitives.Picture;
        back.Material = edge == PictureEdge.Straight ? s_plainBack : new Material(Shading.Lit, Colour.White)
        {
            Texture = texture,
            AlphaCutoff = PictureEdges.k_holesBelow,
            IsDoubleSided = true,
            Roughness = 0.9f,
        };
        float depth = edge == PictureEdge.Straight ? k_thickness : 0;
        // Half the depth is added because the position is that of the middle: a straight back lies
        // at 0.0005 + 0.006 = 0.0065, a flat one at 0.0005.
        back.Transform.LocalPosition = new Vector3(0, 0, k_gap + depth / 2);
        back.Transform.LocalScale = new Vector3(1, 1, edge == PictureEdge.Straight ? depth : 1);
    }

    /// <summary>Makes the picture as large as fits, with its own proportions.</summary>
    private void FitInto(Vector2 box, float widthByHeight)
    {
        // In a box of 2 by 1, a square picture is limited by the height and becomes 1 by 1; one
        // four times as wide as high is limited by the width and becomes 2 by 0.5.
        Vector2 size = box.X >= widthByHeight * box.Y ? new Vector2(widthByHeight * box.Y, box.Y) : new Vector2(box.X, box.X / widthByHeight);
        m_myRenderer.Transform.LocalScale = new Vector3(size, 1);
    }
}
