/*
 * Builds the boundary's four upright walls and its ceiling once, on the first call of
 * InitializeOnDemand. BuildWall scales each wall by k_maxSize, so everything below a wall is
 * measured in fractions of that. FitFaces then trims the visible faces to the current size, while
 * the solid cubes keep theirs.
 */
namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    private const float k_aboveFloor = 0.003f;

    private void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        // Set before anything is built, so that a call arriving meanwhile returns at once and no
        // wall is made twice.
        m_initialized = true;
        m_defaultBoundarySize = m_currentBoundarySize;
        m_boundarySizeForHidingRenderables = HidingZone(m_currentBoundarySize);
        // The upright walls start at the outermost place, half of k_maxSize from the middle,
        // whatever the current size is; only the ceiling starts at its current height.
        const float half = k_maxSize / 2;
        m_rightWall = BuildWall("rightWall", new Vector3(half, 0, 0), Rotation.FromEuler(0, 90, 0));
        m_leftWall = BuildWall("leftWall", new Vector3(-half, 0, 0), Rotation.FromEuler(0, 270, 0));
        m_frontWall = BuildWall("frontWall", new Vector3(0, 0, half), Quaternion.Identity);
        m_backWall = BuildWall("backWall", new Vector3(0, 0, -half), Rotation.FromEuler(0, 180, 0));
        // It would push whatever stands there already through the table on its way up.
        m_ceilingWall = BuildWall("ceilingWall", new Vector3(0, m_currentBoundarySize.Y, 0), Rotation.FromEuler(270, 0, 0), isCeiling: true);
        m_ceilingWall.m_lerpSpeed *= 2;
        FitFaces(m_currentBoundarySize);
    }

    /// <summary>Makes a wall: a visible face with a solid cube behind it, and for upright walls a strip of floor outside.</summary>
    private StageWall BuildWall(string name, Vector3 position, Quaternion rotation, bool isCeiling = false)
    {
        SceneObject wall = World.CreateObject(name, SceneObject);
        wall.Transform.SetLocalPose(position, rotation);
        wall.Transform.LocalScale = new Vector3(k_maxSize);
        wall.Layer = Layers.Floor;
        wall.Add<BoxCollider>(box =>
        {
            // The wall's local Z points outwards: the cube begins at the face and lies wholly
            // outside. Upright walls have their origin at the foot, hence 0.5 up; the ceiling has
            // it in the middle.
            box.Center = new Vector3(0, isCeiling ? 0 : 0.5f, 0.5f);
            box.Material = m_wallPhysicMaterial;
        });
        Transform side = AddFace(wall, "side", new Vector3(0, isCeiling ? 0 : 0.5f, 0), Quaternion.Identity);
        // Divided by k_maxSize because the wall's scale multiplies it again: the strip ends up
        // 0.003 above the floor and does not coincide with it.
        Transform? bottom = isCeiling ? null : AddFace(wall, "bottom", new Vector3(0, k_aboveFloor / k_maxSize, 0.5f), Rotation.FromEuler(90, 0, 0));
        return wall.Add<StageWall>(made => (made.m_side, made.m_bottom) = (side, bottom));
    }

    /// <summary>Makes the faces of walls end at the corners; the strips outside the front and the back lie between those at the sides.</summary>
    private void FitFaces(Vector3 size)
    {
        // If the width is half of k_maxSize, part.X is 0.5, and the wall's scale turns that back
        // into the full width.
        Vector3 part = size / k_maxSize;
        // The side walls are turned by a quarter, so their local X runs along the stage's depth.
        m_rightWall.m_side.LocalScale = m_leftWall.m_side.LocalScale = new Vector3(part.Z, 1, 1);
        m_frontWall.m_side.LocalScale = m_backWall.m_side.LocalScale = new Vector3(part.X, 1, 1);
        m_frontWall.m_bottom!.LocalScale = m_backWall.m_bottom!.LocalScale = new Vector3(part.X, 1, 1);
        // Tipped about X, the ceiling has its local Y along the depth, so part.Z belongs there.
        m_ceilingWall.m_side.LocalScale = new Vector3(part.X, part.Z, 1);
    }

    private Transform AddFace(SceneObject wall, string name, Vector3 position, Quaternion rotation)
    {
        SceneObject face = World.CreateObject(name, wall);
        face.Layer = Layers.Floor;
        face.Transform.SetLocalPose(position, rotation);
        m_wallRenderers.Add(face.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Quad;
            renderer.Material = WallMaterial;
            renderer.CastsShadows = false;
        }));
        return face.Transform;
    }
}
