namespace Brelun.Xr;

/// <summary>Sits on a bone of the physics hand and knows whether that touches something, or would if it were there.</summary>
public sealed class ContactDetectorPhysicsHandBrelun : Component, I_ContactListener
{
    /// <summary>Radius of a finger in metres.</summary>
    private const float k_radius = 0.01f;

    private readonly Cooldown m_collisionContactCooldown = new();
    private readonly Collider?[] m_touched = new Collider?[1];

    [Authored] public ProxyHand m_proxyHand = null!;

    /// <summary>Number of the joint in the order of <see cref="HandBones"/>.</summary>
    [Authored] public int m_joint;

    /// <summary>Whether the bone would touch something where the tracked joint is, also while the physics hand is off.</summary>
    public bool WouldBeInContact =>
        World.Physics.OverlapSphere(m_proxyHand.m_input.Bones[m_joint].Position, k_radius, m_touched, 1 << Layers.DynamicObj, triggers: false) > 0;

    public bool IsInContact => m_collisionContactCooldown.IsOnCooldown();

    public void OnContactBegin(in Contact contact) => m_collisionContactCooldown.StartCooldown(0.025f);
    public void OnContactStay(in Contact contact) => OnContactBegin(contact);
}
