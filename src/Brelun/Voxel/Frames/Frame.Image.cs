namespace Brelun.VoxelEngine;

/// <summary>A model one voxel thick is a painting: while nobody edits it, it is shown as one textured quad.</summary>
public partial class Frame
{
    private bool m_is2DImage;
    private SceneObject? m_image;
    private Material? m_imageMaterial;

    public void SetRenderAs2DImage(bool is2DImage) => m_is2DImage = is2DImage;

    /// <summary>Makes a picture with one point for each voxel; also tells the quad's size and how it is turned.</summary>
    private Texture Generate2DTexture(out Vector2 size, out Quaternion rotation)
    {
        (int width, int height, Func<int, int, int> index) = Size switch
        {
            { X: 1 } => (Size.Z, Size.Y, (u, v) => Size.IndexOf(0, v, u)),
            { Y: 1 } => (Size.X, Size.Z, (u, v) => Size.IndexOf(u, 0, v)),
            _ => (Size.X, Size.Y, (Func<int, int, int>)((u, v) => Size.IndexOf(u, v, 0))),
        };
        rotation = Size.X == 1 ? Rotation.FromEuler(0, -90, 0) : Size.Y == 1 ? Rotation.FromEuler(90, 0, 0) : Quaternion.Identity;
        size = new Vector2(width, height) * ParentVolume.VoxelSize;
        Voxel[] voxels = ReadVoxels()!;
        var pixels = new byte[width * height * 4];
        for (int v = 0; v < height; v++)
            for (int u = 0; u < width; u++)
            {
                Voxel voxel = voxels[index(u, v)];
                Colour32 colour = voxel.Active ? voxel.Color : FindRim(u, v);
                // The quad shows the first row below.
                int at = (v * width + u) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (colour.R, colour.G, colour.B, voxel.Active ? colour.A : (byte)0);
            }
        return new Texture(width, height, pixels)
        {
            Filter = ParentVolume.MeshingMode switch
            {
                MeshingMode.Marching => TextureFilter.SmoothInEachMip,
                MeshingMode.Smooth => TextureFilter.SmoothWithMips,
                _ => TextureFilter.Point,
            },
        };

        // Smoothing mixes in the colour of what is clear: black would frame each hole.
        Colour32 FindRim(int u, int v)
        {
            for (int y = Math.Max(v - 1, 0); y <= Math.Min(v + 1, height - 1); y++)
                for (int x = Math.Max(u - 1, 0); x <= Math.Min(u + 1, width - 1); x++)
                    if (voxels[index(x, y)] is { Active: true } neighbour)
                        return neighbour.Color;
            return default;
        }
    }

    private void GenerateImageAndHideChunks()
    {
        DestroyImageIfPresent();
        Texture texture = Generate2DTexture(out Vector2 size, out Quaternion rotation);
        m_imageMaterial = GameManager.Instance.GetImageMaterialFromVoxelMaterial(ParentVolume.Material).Clone();
        m_imageMaterial.Texture = texture;
        m_imageMaterial.Open(PictureEdges.Find(texture));
        m_image = World.CreateObject("Image", SceneObject);
        m_image.Layer = SceneObject.Layer;
        // The pivot marks the model's middle.
        m_image.Transform.SetLocalPose(-Transform.LocalPosition, rotation);
        m_image.Transform.LocalScale = new Vector3(size, 1);
        m_image.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Quad, m_imageMaterial));
        ShowChunks(false);
    }

    private void EnsureNoImagePresentAndChunksVisible()
    {
        if (!m_image.IsAlive())
            return;
        DestroyImageIfPresent();
        ShowChunks(true);
    }

    /// <summary>Shows or hides the frame. Its colliders stay.</summary>
    private void ShowChunks(bool areShown)
    {
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.SetShown(areShown);
    }

    private void DestroyImageIfPresent()
    {
        m_image.OrNull()?.DestroyNow();
        m_imageMaterial?.Texture?.Destroy();
        (m_image, m_imageMaterial) = (null, null);
    }
}
