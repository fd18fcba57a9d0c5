/*
 * Builds the marker at the middle of the scene: a small disc for the locked state, a larger one
 * for the unlocked state, a grid and a label. AddTo makes these children first and then hands them
 * to the StageCenterMarker component on their common root, which also carries an
 * InteractibleStage. AddDisc and AddGrid only make objects; no state is switched here except that
 * the label starts hidden.
 */
namespace Brelun.Xr;

public sealed partial class StageCenterMarker
{
    private const float k_gridSize = 2;
    /// <summary>
    /// Nine lines leave eight gaps, so over a width of 2 they stand 0.25 apart.
    /// </summary>
    private const int k_gridLines = 9;

    internal static StageCenterMarker AddTo(BuildScope scope)
    {
        SceneObject root = scope.Child("Center marker");
        SceneObject locked = AddDisc(scope, root, "Locked", 0.06f, UiStyle.s_body);
        SceneObject unlocked = AddDisc(scope, root, "Unlocked", 0.12f, UiStyle.s_honey);
        SceneObject grid = AddGrid(scope, root);
        SceneObject label = scope.Child("Label", new Vector3(0, 0.12f, 0), parent: root);
        label.Add<UIText3D>(text =>
        {
            text.m_text = "Scene center";
            text.m_size = 0.02f;
        });
        label.SetActive(false);
        // The stage can be handled through the marker, but without snapping or scaling.
        root.Add<InteractibleStage>(interactible => (interactible.m_snappingSupport, interactible.m_scaleSupport) = (false, false));
        return root.Add<StageCenterMarker>(marker =>
        {
            marker.m_lockedModel = locked;
            marker.m_unlockedModel = unlocked;
            marker.m_myGrid = grid;
            marker.m_sceneCenterLabel = label;
            marker.m_grabHandlePrefab = SceneCenterGrabHandleWindow.Template;
        });
    }

    private static SceneObject AddDisc(BuildScope scope, SceneObject root, string name, float diameter, Colour colour)
    {
        SceneObject disc = scope.Child(name, parent: root);
        // Flattens the cylinder into a disc; only x and z carry the diameter.
        disc.Transform.LocalScale = new Vector3(diameter, 0.002f, diameter);
        disc.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Cylinder;
            renderer.Material = new Material(Shading.Interface, colour);
        });
        return disc;
    }

    private static SceneObject AddGrid(BuildScope scope, SceneObject root)
    {
        // Slightly raised, since lines in the same plane as the floor would flicker against it.
        SceneObject grid = scope.Child("Grid", new Vector3(0, 0.002f, 0), parent: root);
        var material = new Material(Shading.Unlit, UiStyle.s_body.WithAlpha(0.5f)) { IsTransparent = true };
        for (int i = 0; i < k_gridLines; i++)
        {
            // Runs from -1 to 1: i = 0 gives -1, i = 4 gives 0 and i = 8 gives 1. Without the cast
            // the division would be one of integers and yield 0 for every line but the last.
            float across = ((float)i / (k_gridLines - 1) - 0.5f) * k_gridSize;
            AddLine(new Vector3(across, 0, -k_gridSize / 2), new Vector3(across, 0, k_gridSize / 2));
            AddLine(new Vector3(-k_gridSize / 2, 0, across), new Vector3(k_gridSize / 2, 0, across));
        }
        return grid;

        // Called twice per step, once for each direction, so the grid gets 18 line objects, which
        // share one material.
        void AddLine(Vector3 from, Vector3 to) => scope.Child("Line", parent: grid).Add<LineRenderer>(line =>
        {
            line.Points = [from, to];
            line.Material = material;
        });
    }
}
