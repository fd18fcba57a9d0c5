using Brelun.Manipulation;

namespace Brelun.Content;

/// <summary>Puts posts behind a picture that would hang in the air outdoors, from the ground or the table below it.</summary>
public sealed class PicturePosts : Component
{
    /// <summary>Metres: of a post, and from the lower rim of a picture to what it stands on, at most.</summary>
    private const float k_thickness = 0.018f, k_touch = 0.03f;

    /// <summary>Parts of the picture's width and height from its middle to where a post ends behind it.</summary>
    private const float k_aside = 0.32f, k_top = 0.35f;

    /// <summary>How far a picture may lean, as the height of its direction: what lies flat has no back for posts.</summary>
    private const float k_mostLeaning = 0.5f;

    private static readonly Material s_wood = new(Shading.Lit, ShapePalette.Colours["oak"].Colour) { Roughness = 0.9f };

    private MeshRenderer[] m_posts = [];
    private (uint Stamp, bool IsOutdoors, bool IsInHand) m_shownFor;

    protected override void OnLateFrame()
    {
        if (Get<ImageNetworkObject>()?.Quad?.Transform is not { } quad)
            return;
        (uint, bool IsOutdoors, bool IsInHand) now = (quad.Stamp, GameCamera.main.ShowsSky, Get<Interactible>()!.IsInHand);
        if (m_shownFor == now)
            return;
        m_shownFor = now;
        float? ground = now is { IsOutdoors: true, IsInHand: false } && World.Find<HomeRoom>() is not null ? FindGround(quad) : null;
        if (ground is not null && m_posts.Length == 0)
            m_posts = [MakePost(), MakePost()];
        for (int i = 0; i < m_posts.Length; i++)
        {
            m_posts[i].IsEnabled = ground is not null;
            if (ground is { } foot)
                Stand(m_posts[i].Transform, quad, i * 2 - 1, foot);
        }
    }

    /// <summary>Height of what is below a picture; null if it stands there or lies.</summary>
    private float? FindGround(Transform quad)
    {
        Vector3 rim = quad.Position - quad.Up * (quad.WorldScale.Y / 2);
        return MathF.Abs(quad.Forward.Y) < k_mostLeaning
            && World.Physics.Raycast(new Ray(quad.Position, -Vector3.UnitY), quad.Position.Y + k_touch, out RayHit below, Layers.k_surfaces, triggers: false,
                part => !part.SceneObject.IsBelow(SceneObject))
            && rim.Y - below.Point.Y > k_touch ? below.Point.Y : null;
    }

    private static void Stand(Transform post, Transform quad, int side, float ground)
    {
        Vector3 size = quad.WorldScale, top = quad.Position + quad.Right * (side * k_aside * size.X) + quad.Forward * k_thickness;
        float height = top.Y + k_top * size.Y - ground;
        post.SetPose(top with { Y = ground + height / 2 }, Rotation.LookRotation(quad.Forward with { Y = 0 }));
        post.LocalScale = new Vector3(k_thickness, height, k_thickness);
    }

    private MeshRenderer MakePost() => World.CreateObject("Post", SceneObject).Add<MeshRenderer>(static renderer =>
        (renderer.Mesh, renderer.Material, renderer.IsBacking) = (Primitives.Box, s_wood, true));
}
