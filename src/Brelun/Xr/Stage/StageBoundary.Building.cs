/*
 * Creates the four upright walls and the ceiling of the boundary the first time they are needed.
 * InitializeOnDemand runs once and calls BuildWall for each side, which in turn gets its visible
 * faces from AddFace. AddFace also collects the renderers in m_wallRenderers, so that they can be
 * reached together later.
 */
namespace Brelun.Xr;

public sealed partial class StageBoundary
{
    private void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        // Whatever size is current at the first call becomes the default, so a size set earlier
        // counts as such.
        m_defaultBoundarySize = m_currentBoundarySize;
        m_boundarySizeForHidingRenderables = HidingZone(m_currentBoundarySize);
        const float half = k_maxSize / 2;
        // Each rotation turns the wall's local Z outwards, and the ceiling's upwards, because the
        // solid part lies on that side.
        m_rightWall = BuildWall("rightWall", new Vector3(half, 0, 0), Rotation.FromEuler(0, 90, 0));
        m_leftWall = BuildWall("leftWall", new Vector3(-half, 0, 0), Rotation.FromEuler(0, 270, 0));
        m_frontWall = BuildWall("frontWall", new Vector3(0, 0, half), Quaternion.Identity);
        m_backWall = BuildWall("backWall", new Vector3(0, 0, -half), Rotation.FromEuler(0, 180, 0));
        m_ceilingWall = BuildWall("ceilingWall", Vector3.Zero, Rotation.FromEuler(270, 0, 0), isCeiling: true);
        m_ceilingWall.m_lerpSpeed *= 2;
    }

    /// <summary>A visible face with a solid cube behind it, and for upright walls a strip of floor outside.</summary>
    private StageWall BuildWall(string name, Vector3 position, Quaternion rotation, bool isCeiling = false)
    {
        SceneObject wall = World.CreateObject(name, SceneObject);
        wall.Transform.SetLocalPose(position, rotation);
        // Children are therefore laid out in units of the whole wall: 0.5 below means half of
        // k_maxSize.
        wall.Transform.LocalScale = new Vector3(k_maxSize);
        // An upright wall has its origin at its foot, so its face is raised by half its height;
        // the ceiling is centred on its origin.
        SceneObject side = AddFace(wall, "side", new Vector3(0, isCeiling ? 0 : 0.5f, 0), Quaternion.Identity);
        side.Add<BoxCollider>(box =>
        {
            box.Center = new Vector3(0, 0, 0.5f);
            box.Material = m_wallPhysicMaterial;
        });
        if (!isCeiling)
            AddFace(wall, "bottom", new Vector3(0, 0, 0.5f), Rotation.FromEuler(90, 0, 0));
        return wall.Add<StageWall>();
    }

    private SceneObject AddFace(SceneObject wall, string name, Vector3 position, Quaternion rotation)
    {
        SceneObject face = World.CreateObject(name, wall);
        face.Layer = Layers.Floor;
        face.Transform.SetLocalPose(position, rotation);
        // Two renderers come from each upright wall and one from the ceiling, nine in all.
        m_wallRenderers.Add(face.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Quad;
            renderer.Material = WallMaterial;
            renderer.CastsShadows = false;
        }));
        return face;
    }
}
