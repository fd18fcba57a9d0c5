using Brelun.Xr;
using Platform.Graphics;
using Platform.Physics;

namespace Brelun.Tests.Manipulation;

public sealed class CoveredWindowsTests : RoomTest
{
    [Fact]
    public void Who_has_a_large_thing_before_his_eyes_still_sees_and_uses_the_menu()
    {
        World world = Start();
        Drive(world, "mouse 640 300\nwait 0.6\nkeyboard F5\nuntil 3 Mode");
        Assert.Null(CameraOf(world).Foreground);
        Transform eye = CameraOf(world).Transform;
        SceneObject thing = world.CreateObject("thing");
        thing.Layer = Layers.StaticObj;
        thing.Transform.SetPose(eye.ToWorldPoint(new Vector3(0, 0, 0.25f)), eye.Rotation);
        thing.Add<BoxCollider>(box => box.Size = new Vector3(2, 2, 0.1f));
        Run(0.5f);
        Assert.NotNull(CameraOf(world).Foreground);
        Drive(world, "mouseclick Mode\nuntil 3 Create");

        thing.Destroy();
        Run(0.5f);
        Assert.Null(CameraOf(world).Foreground);
    }

    private static Camera CameraOf(World world) => In(world, () => GameCamera.main);
}
