using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;

namespace Brelun.Tests.Physics;

public sealed class RoomToolTests : RoomTest
{
    private static T SpawnTool<T>(World world, ToolsItems tool) where T : NetworkObject =>
        In(world, () => ItemManager.Instance.Spawn((int)tool, ItemType.Tools, new Vector3(0, 1, 1), Quaternion.Identity, 0)!.Get<T>()!);

    [Fact]
    public void A_wind_machine_is_set_by_its_sticks_for_everybody()
    {
        World a = StartOnline(), b = StartOnline();
        WindController fan = SpawnTool<WindController>(a, ToolsItems.WindGenerator);
        Run(0.3f);
        Assert.Contains("0.36 ", Drive(a, "texts"));
        Assert.Null(a.Find<NoiseCubes>());
        Board(a, fan);
        Run(0.2f);
        Assert.Equal(3600, a.Find<NoiseCubes>()!.Count);
        Assert.NotNull(b.Find<NoiseCubes>());

        a.Xr.Rig.Gamepad.LeftStick = new Vector2(0, 1);
        Run(1);
        Assert.Equal(0.3f, fan.WindSpeed, 0.02f);
        a.Xr.Rig.Gamepad.LeftStick = default;
        World late = StartOnline();
        foreach (World world in (World[])[b, late])
            Assert.Equal(fan.WindSpeed, SeenBy(world, fan)!.WindSpeed, 0.01f);
        a.Xr.Rig.Gamepad.LeftStick = new Vector2(0, -1);
        Run(2);
        Assert.Equal(0.03f, fan.WindSpeed, 1e-4f);
        Assert.InRange(In(b, () => WindManager.Instance.GetWindAt(Vector3.Zero)).Z, 0.02f, 0.04f);

        In(a, () => fan.Get<Interactible>()!.DespawnRequest());
        Run(0.3f);
        Assert.All((World[])[a, b, late], world => Assert.Equal(Vector3.Zero, In(world, () => WindManager.Instance.GetWindAt(Vector3.Zero))));
    }

    [Fact]
    public void The_gravity_of_the_room_ends_with_its_tool()
    {
        World a = StartOnline(), b = StartOnline();
        GravityTool tool = SpawnTool<GravityTool>(a, ToolsItems.GravityTool);
        Run(0.3f);
        Board(a, tool);
        Run(0.3f);
        Vector3 arrow = tool.SceneObject.FindChild("Model")!.FindChild("Arrow")!.Transform.LocalScale;
        In(a, () => PhysicsManager.Instance.SetGravityMagnitude(0));
        Run(0.3f);
        Assert.Equal(arrow / 2, SeenBy(b, tool)!.SceneObject.FindChild("Model")!.FindChild("Arrow")!.Transform.LocalScale);

        // Whoever leaves destroys a copy only.
        GoHome(b);
        Run(1);
        Assert.Equal(0, In(a, () => PhysicsManager.Instance.GetGravityMagnitude()));
        In(a, () => tool.Get<Interactible>()!.DespawnRequest());
        Run(0.3f);
        Assert.Equal(1, In(a, () => PhysicsManager.Instance.GetGravityMagnitude()));
    }

    [Fact]
    public void Only_the_master_sets_the_gravity_of_the_room()
    {
        World a = StartOnline(), b = StartOnline();
        GravityTool tool = SpawnTool<GravityTool>(b, ToolsItems.GravityTool);
        Run(0.3f);
        Board(b, tool);
        UISlider3D slider = b.FindAll<UISlider3D>().Find(slider => slider.SceneObject.GetAbove<UIWindow3D>() is { SceneObject.Name: "Room gravity" })!;
        Pull(0.2f);
        Pull(0.2f);
        Pull(0.2f);
        Assert.Single(b.FindAll<FloatingText>(), static text => text.m_myText.GetTextString().Contains("not the room master"));
        Assert.False(slider.m_previewHandle.IsActive);
        Assert.All((World[])[a, b], world => Assert.Equal(1, In(world, () => PhysicsManager.Instance.GetGravityMagnitude())));
        BecomeMaster(b);
        Pull(0.2f);
        Assert.All((World[])[a, b], world => Assert.Equal(0.2f, In(world, () => PhysicsManager.Instance.GetGravityMagnitude()), 1e-4f));
        BecomeMaster(a);
        In(b, () => tool.Get<Interactible>()!.DespawnRequest());
        Run(0.3f);
        Assert.All((World[])[a, b], world => Assert.Equal(1, In(world, () => PhysicsManager.Instance.GetGravityMagnitude())));

        void Pull(float strength)
        {
            In(b, () =>
            {
                var pointer = new BodyPartPointerEventData(BPNode.RightHand);
                Vector3 place = slider.Transform.ToWorldPoint(slider.m_handle.Transform.LocalPosition * (strength / slider.GetValue()));
                slider.OnPointerDown(pointer);
                slider.OnPointerPositionUpdate(place);
                slider.OnPointerUp(pointer);
                slider.OnPointerPositionUpdate(place);
            });
            Run(0.3f);
        }
    }

    [Fact]
    public void A_loaded_scene_brings_its_gravity_and_wind_although_their_tools_stand_in_the_room()
    {
        World world = Start();
        SpawnTool<GravityTool>(world, ToolsItems.GravityTool);
        WindController fan = SpawnTool<WindController>(world, ToolsItems.WindGenerator);
        Run(0.5f);
        In(world, () => PhysicsManager.Instance.SetGravityMagnitude(0.3f));
        In(world, () => fan.SetWindParams(10, 2));
        Run(0.5f);
        Drive(world, "save low\nload low\nwait 3");
        Assert.Equal(0.3f, In(world, () => PhysicsManager.Instance.GetGravityMagnitude()), 1e-4f);
        Assert.Equal(10, world.Find<WindController>()!.WindSpeed, 1e-4f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void The_apple_falls_again_and_again(float gravity)
    {
        World world = Start();
        GravityTool tool = SpawnTool<GravityTool>(world, ToolsItems.GravityTool);
        In(world, () => PhysicsManager.Instance.SetGravityMagnitude(gravity));
        Transform apple = tool.SceneObject.FindChild("Model")!.FindChild("Apple")!.Transform;
        float top = apple.LocalPosition.Y;
        int falls = 0;
        bool isDown = false;
        for (int i = 0; i < 9 * 72; i++)
        {
            Step();
            if (isDown != apple.LocalPosition.Y < top - 0.05f)
                falls += (isDown = !isDown) ? 1 : 0;
        }
        Assert.InRange(falls, 3, 5);
    }
}
