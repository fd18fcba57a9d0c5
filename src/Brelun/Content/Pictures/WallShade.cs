namespace Brelun.Content;

/// <summary>Lays soft darkness round a picture while it hangs on a wall, as round those that belong to the room. Cut out ones have none.</summary>
public sealed class WallShade : Component
{
    /// <summary>Metres from the picture to the wall, and from the wall to the shade.</summary>
    private const float k_reach = 0.03f, k_gap = 0.0015f;

    /// <summary>The wall may go while the picture stays.</summary>
    private const int k_framesToLookAgain = 30;

    private MeshRenderer? m_shade;
    private uint m_stamp;
    private Vector3 m_size;

    protected override void OnLateFrame()
    {
        if (Get<ImageNetworkObject>()?.Quad is not { } quad || quad.Transform.Stamp == m_stamp && World.Clock.Frame % k_framesToLookAgain != 0)
            return;
        m_stamp = quad.Transform.Stamp;
        Vector3 inwards = quad.Transform.Forward;
        if (World.Physics.Raycast(new Ray(quad.Transform.Position, inwards), k_reach, out RayHit wall, Layers.k_room, triggers: false)
            && quad is { IsEnabled: true, Material: { AlphaCutoff: 0, IsTransparent: false } }
            && PicturePlace.IsWall(wall.Normal) && Vector3.Dot(wall.Normal, inwards) < -0.99f)
            Show(quad.Transform, wall.Point - inwards * k_gap);
        else if (m_shade.OrNull() is { } shade)
            shade.IsEnabled = false;
    }

    private void Show(Transform quad, Vector3 place)
    {
        m_shade = m_shade.OrNull() ?? World.CreateObject("Wall shade", SceneObject).Add<MeshRenderer>(renderer =>
            (renderer.Material, renderer.CastsShadows, renderer.IsBacking) = (HomeShades.s_material, false, true));
        m_shade.IsEnabled = true;
        m_shade.Transform.SetPose(place, quad.Rotation);
        if (m_size == quad.WorldScale)
            return;
        m_size = quad.WorldScale;
        m_shade.Mesh = HomeShades.MakeBehind(new Vector2(m_size.X, m_size.Y));
    }
}
