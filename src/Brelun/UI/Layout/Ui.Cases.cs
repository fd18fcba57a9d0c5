using Brelun.VoxelEditor;

namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A hollow that shows a thing. It is as wide as its column.</summary>
    /// <param name="isScene">Scenes stand on a square floor, single things on a round one.</param>
    public UICase Case(float height, bool isScene = false)
    {
        SceneObject sceneObject = Child("Case");
        UICase hollow = sceneObject.Add<UICase>();
        SceneObject floor = Child("Floor", sceneObject), glass = Child("Glass", sceneObject), tilt = Child("Tilt", glass);
        glass.Transform.LocalScale = new Vector3(1, 1, UICase.k_depth);
        tilt.Transform.LocalEuler = new Vector3(UICase.k_tilt, 0, 0);
        hollow.m_pivot = Child("Thing", tilt).Add<SpinningModel>();
        hollow.m_floor = floor.Add<MeshRenderer>(renderer => renderer.CastsShadows = false);
        Add(new UiLeaf(UiKind.Picture, height / 2, height, (middle, size) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(sceneObject, "Hollow", 0, UiStyle.Hollow(size), m_assets.Flat(UiStyle.s_groove));
            hollow.m_size = size;
            var ground = new Vector2(size.X * UICase.k_floorWidth, size.X * UICase.k_floorDepth);
            var middleOfFloor = new Vector3(0, -size.Y / 2 + UiStyle.k_betweenColumns + ground.Y / 2, -2 * UiStyle.k_grooveHeight);
            floor.Transform.LocalPosition = middleOfFloor;
            glass.Transform.LocalPosition = middleOfFloor - s_hair;
            hollow.m_floor.Mesh = m_assets.MeshOf(new Slab(ground.X, isScene ? ground.Y : ground.X, isScene ? UiStyle.k_fieldEdge : ground.X / 2) { Thickness = 0, Bevel = 0, Shadow = 0 });
            hollow.m_floor.Material = m_assets.Flat(UiStyle.s_slab);
            if (!isScene)
                floor.Transform.LocalScale = new Vector3(1, ground.Y / ground.X, 1);
        }) { Object = sceneObject });
        return hollow;
    }
}
