using Platform.Xr;

namespace Brelun.House;

/// <summary>Finds the flat sides of the built-in room as glasses find those of a real one: once they are near enough.</summary>
internal sealed class HomePlanes : Component, I_PlaneSubsystem
{
    private const float k_reach = 3;

    /// <summary>Metres of the shortest side that counts: smaller planes are no place for anything.</summary>
    private const float k_smallestSide = 0.25f;

    /// <summary>Metres of height from which on a side is a wall.</summary>
    private const float k_wall = 1.5f;

    private readonly List<FoundPlane> m_found = [];
    private List<FoundPlane>? m_unseen;

    protected override void OnCreated() => World.Xr.Planes = this;

    internal void TableHasMoved()
    {
        m_unseen = null;
        m_found.Clear();
    }

    public void GetPlanes(List<FoundPlane> into, bool onlyNew)
    {
        m_unseen ??= [.. SceneObject.GetAllBelow<BoxCollider>().Where(static box => !box.IsTrigger).SelectMany(SidesOf)];
        Vector3 head = GameCamera.Head.Position;
        int known = m_found.Count;
        m_found.AddRange(m_unseen.Where(IsNear));
        m_unseen.RemoveAll(IsNear);
        into.AddRange(onlyNew ? m_found.Skip(known) : m_found);

        bool IsNear(FoundPlane plane) => Vector3.Distance(ClosestPoint(plane, head), head) < k_reach;
    }

    private static Vector3 ClosestPoint(FoundPlane plane, Vector3 point)
    {
        Vector3 local = plane.Center.Rotation.Inverse().Rotate(point - plane.Center.Position);
        Vector2 half = plane.Size / 2;
        var nearest = new Vector3(Math.Clamp(local.X, -half.X, half.X), 0, Math.Clamp(local.Z, -half.Y, half.Y));
        return plane.Center.Position + plane.Center.Rotation.Rotate(nearest);
    }

    private static IEnumerable<FoundPlane> SidesOf(BoxCollider box)
    {
        Vector3 size = box.Size;
        if (MathF.Min(size.X, size.Z) >= k_smallestSide)
            yield return SideOf(box, Quaternion.Identity, size.Y, size.FromAbove());
        if (size.Y < k_wall)
            yield break;
        bool facesX = size.X < size.Z;
        for (int way = -1; way <= 1; way += 2)
            yield return facesX
                ? SideOf(box, Rotation.FromEuler(0, 0, -90 * way), size.X, new Vector2(size.Y, size.Z))
                : SideOf(box, Rotation.FromEuler(90 * way, 0, 0), size.Z, new Vector2(size.X, size.Y));
    }

    /// <param name="turn">From up to where the side looks.</param>
    private static FoundPlane SideOf(BoxCollider box, Quaternion turn, float depth, Vector2 size)
    {
        Transform thing = box.Transform;
        return new FoundPlane(new Pose(thing.ToWorldPoint(box.Center + turn.Rotate(Vector3.UnitY * (depth / 2))), thing.Rotation * turn), size);
    }
}
