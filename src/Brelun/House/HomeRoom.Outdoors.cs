namespace Brelun.House;

/// <summary>
/// Furniture on which something stands stays to be seen outdoors, too. Each user chooses for himself whether he is there, so the things
/// can't be moved for it: they would float over the meadow.
/// </summary>
public sealed partial class HomeRoom
{
    /// <summary>Metres from a board or seat to the foot of what stands there.</summary>
    private const float k_atFoot = 0.03f;

    /// <summary>Seconds; a scene may come later, and others may put something there.</summary>
    private const float k_betweenLooks = 1;

    /// <summary>All furniture that stands on the floor.</summary>
    private List<(SceneObject Look, SceneObject Solid)> m_standing = null!;

    /// <summary>Holds what stays outdoors.</summary>
    private SceneObject? m_outdoors;

    private void LeaveFurnitureOut()
    {
        After(k_betweenLooks, LeaveFurnitureOut);
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        m_outdoors = m_outdoors.OrNull() ?? World.CreateObject("Furniture outdoors", SceneObject);
        Vector3[] feet = [.. stage.GetChildren().Where(static thing => !thing.IsPartOfPerson).Select(FindFoot)];
        foreach ((SceneObject look, SceneObject solid) in m_standing)
            if (look.Parent != m_outdoors && Array.Exists(feet, foot => Carries(solid, foot)))
                Move(look, solid, m_outdoors, m_outdoors);
    }

    private void TakeFurnitureIn()
    {
        Cancel(LeaveFurnitureOut);
        foreach ((SceneObject look, SceneObject solid) in m_standing)
            Move(look, solid, m_looks, m_solids);
    }

    /// <summary>In the room its shade is painted on the floor; in the grass it throws one.</summary>
    private void Move(SceneObject look, SceneObject solid, SceneObject toLooks, SceneObject toSolids)
    {
        look.SetParent(toLooks);
        solid.SetParent(toSolids);
        look.Get<MeshRenderer>()!.CastsShadows = toLooks != m_looks;
    }

    private static Vector3 FindFoot(NetworkObject thing) =>
        thing.SceneObject.ColliderWorldBounds(static collider => !collider.IsTrigger) is { } box ? box.Center with { Y = box.Min.Y } : thing.Transform.Position;

    private static bool Carries(SceneObject solid, Vector3 foot) => solid.GetAll<BoxCollider>().Exists(board =>
        Bounds.FromSize(board.Center, board.Size).Grown(k_atFoot).Contains(solid.Transform.ToLocalPoint(foot)));
}
