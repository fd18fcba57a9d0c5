namespace Brelun.House;

/// <summary>Small things on the ground of the meadow around the toy that the user drives there. From farther away nobody would see them.</summary>
public sealed class GroundDetails : Component
{
    /// <summary>Metres within which small things are seen, after which way they are placed anew, and above which nobody sees them.</summary>
    private const float k_reach = 2.6f, k_step = 0.1f, k_highest = 0.9f;

    private static readonly Material s_soft = new(Shading.Unlit, Colour.White) { IsTransparent = true, DrawOrder = 2501 };

    private MeshRenderer m_looks = null!, m_spots = null!;
    private DetailField? m_field;
    private Vector3 m_middle;

    protected override void OnCreated()
    {
        m_looks = Add(Meadow.s_material);
        m_spots = Add(s_soft);

        MeshRenderer Add(Material material) =>
            SceneObject.Add<MeshRenderer>(looks => (looks.Material, looks.CastsShadows, looks.ReceivesShadows) = (material, false, false));
    }

    protected override void OnLateFrame()
    {
        if (AutoFollowCamera.Instance.OrNull()?.Toy?.Transform.Position is not { Y: < k_highest } place)
        {
            Hide();
            return;
        }
        if (m_field is not null && Vector3.Distance(m_middle, place) <= k_step)
            return;
        m_field ??= new DetailField();
        m_field.Show(place, k_reach * (1 - place.Y / k_highest));
        (m_looks.Mesh, m_spots.Mesh, m_middle) = (m_field.Things, m_field.Spots, place);
    }

    protected override void OnDestroyed() => Hide();

    private void Hide()
    {
        m_field?.Things.Destroy();
        m_field?.Spots.Destroy();
        (m_field, m_looks.Mesh, m_spots.Mesh) = (null, null, null);
    }
}
