namespace Brelun.House;

/// <summary>Small things on the ground of the meadow around the toy that the user drives there. From farther away nobody would see them.</summary>
public sealed class GroundDetails : Component
{
    /// <summary>Metres within which small things are seen, after which way they are placed anew, and above which nobody sees them.</summary>
    private const float k_reach = 2.6f, k_step = 0.1f, k_highest = 0.9f;

    private MeshRenderer m_looks = null!;
    private Vector3? m_middle;

    protected override void OnCreated() =>
        m_looks = SceneObject.Add<MeshRenderer>(looks => (looks.Material, looks.CastsShadows, looks.ReceivesShadows) = (Meadow.s_material, false, false));

    protected override void OnLateFrame()
    {
        Vector3? toy = AutoFollowCamera.Instance.OrNull()?.Toy?.Transform.Position;
        if (toy is not { Y: < k_highest } place)
        {
            Show(null);
            m_middle = null;
        }
        else if (m_middle is not { } middle || Vector3.Distance(middle, place) > k_step)
        {
            Show(Meadow.MakeDetails(place, k_reach * (1 - place.Y / k_highest)));
            m_middle = place;
        }
    }

    protected override void OnDestroyed() => Show(null);

    private void Show(Mesh? mesh)
    {
        m_looks.Mesh?.Destroy();
        m_looks.Mesh = mesh;
    }
}
