/*
 * Stretches the shaft and moves the head to its end, on creation and at each SetLength; both parts
 * must be assigned by then. Length 0.25 puts the tip at 0.268.
 */
namespace Brelun.UI;

/// <summary>A shaft along z with a head at its end.</summary>
public sealed partial class UIArrow : Component
{
    [Authored] public SceneObject m_shaft = null!, m_head = null!;
    [Authored(optional: true)] public float m_length = 0.25f;

    protected override void OnCreated() => SetLength(m_length);

    public void SetLength(float length)
    {
        m_length = length;
        m_shaft.Transform.LocalScale = m_shaft.Transform.LocalScale with { Z = length };
        m_head.Transform.LocalPosition = new Vector3(0, 0, length);
    }
}
