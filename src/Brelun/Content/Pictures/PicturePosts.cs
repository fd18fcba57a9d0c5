namespace Brelun.Content;

/// <summary>Puts posts behind a picture that hangs on a wall of the room, for who is outdoors and sees no wall there.</summary>
public sealed class PicturePosts : Component
{
    /// <summary>Metres: of a post, and from a picture to the wall at most, which a ledge may keep off.</summary>
    private const float k_thickness = 0.018f, k_reach = 0.1f;

    /// <summary>Parts of the picture's width and height from its middle to where a post ends behind it.</summary>
    private const float k_aside = 0.32f, k_top = 0.35f;

    private static readonly Material s_wood = new(Shading.Lit, ShapePalette.Colours["oak"].Colour) { Roughness = 0.9f };

    private MeshRenderer[] m_posts = [];
    private (uint Stamp, bool IsOutdoors) m_shownFor;

    protected override void OnLateFrame()
    {
        if (Get<ImageNetworkObject>()?.Quad?.Transform is not { } quad || m_shownFor == (quad.Stamp, GameCamera.main.ShowsSky))
            return;
        m_shownFor = (quad.Stamp, GameCamera.main.ShowsSky);
        bool areShown = GameCamera.main.ShowsSky && World.Find<HomeRoom>() is not null
            && HomeRoom.Inside.Contains(quad.Position) && !HomeRoom.Inside.Contains(quad.Position + quad.Forward with { Y = 0 } * k_reach);
        if (areShown && m_posts.Length == 0)
            m_posts = [MakePost(), MakePost()];
        for (int i = 0; i < m_posts.Length; i++)
        {
            m_posts[i].IsEnabled = areShown;
            Stand(m_posts[i].Transform, quad, i * 2 - 1);
        }
    }

    private static void Stand(Transform post, Transform quad, int side)
    {
        Vector3 size = quad.WorldScale, top = quad.Position + quad.Right * (side * k_aside * size.X) + quad.Forward * k_thickness;
        float height = top.Y + k_top * size.Y;
        post.SetPose(top with { Y = height / 2 }, Rotation.LookRotation(quad.Forward with { Y = 0 }));
        post.LocalScale = new Vector3(k_thickness, height, k_thickness);
    }

    private MeshRenderer MakePost() => World.CreateObject("Post", SceneObject).Add<MeshRenderer>(static renderer =>
        (renderer.Mesh, renderer.Material, renderer.IsBacking) = (Primitives.Box, s_wood, true));
}
