/*
 * Builds the stage's object from its template: Build adds the components, then makes the players'
 * container, floor, centre marker and boundary, and hands these four to Stage. AddFloor gives the
 * floor a solid box and a visible disc, both sized from k_floorSize.
 */
namespace Brelun.Sharing;

public sealed partial class Stage
{
    private const float k_floorSize = 32;

    /// <summary>The floor, which gets lost in the distance.</summary>
    private static readonly Mesh s_floor = SoftDisc.Make("Floor", 32, (4f, 1f), (k_floorSize / 2, 0f));

    [Template("Items/Stage")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>(view => view.IsLasting = true);
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<FineShadows>();
        SceneObject players = scope.Child("Players");
        SceneObject floor = AddFloor(scope);
        StageCenterMarker marker = StageCenterMarker.AddTo(scope);
        StageBoundary boundary = StageBoundary.AddTo(scope);
        // Added last, as it takes the four objects made above. OnCreated uses the container and
        // the marker, and a new boundary size goes straight to the boundary.
        scope.Add<Stage>(stage =>
        {
            stage.m_playersContainer = players;
            stage.m_floorCollider = floor;
            stage.m_centerMarker = marker;
            stage.m_stageBoundary = boundary;
            // Grass lies there.
            stage.m_vrFloorMaterial = new Material(Shading.Lit, Colour.Clear) { IsTransparent = true, DrawOrder = 2490 };
            // The real floor is seen through it.
            stage.m_arFloorMaterial = new Material(Shading.Lit, Colour.Clear) { IsTransparent = true };
        });
    }

    private static SceneObject AddFloor(BuildScope scope)
    {
        SceneObject floor = scope.Child("Floor");
        floor.Layer = Layers.Floor;
        floor.Add<BoxCollider>(box =>
        {
            box.Size = new Vector3(k_floorSize, 1, k_floorSize);
            // The box is 1 high, so a middle at -0.5 puts its top at 0, level with the stage's
            // origin.
            box.Center = new Vector3(0, -0.5f, 0);
        });
        floor.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = s_floor;
            renderer.CastsShadows = false;
        });
        return floor;
    }
}
