using Brelun.Manipulation;
using Brelun.VoxelEditor;
using Brelun.Xr;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Startup;

/// <summary>Whatever the program runs on, one opens the menu, and takes and throws things with what is in the hand.</summary>
public sealed class DeviceFamilyTests : HandTest
{
    public static TheoryData<string> Names => [.. DeviceFamilies.Names];

    [Theory]
    [MemberData(nameof(Names))]
    public void Its_controller_takes_and_throws(string device)
    {
        World world = Start(device: device);
        In(world, Brick.AddToCatalogue);
        // It may stand before the table.
        In(world, () => MainMenuManager.Instance.DismissMainMenu());
        Interactible brick = In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0, 0.05f, 0)).Get<Interactible>()!);
        SimulatedHand hand = world.Xr.Rig.Right;
        Vector3 eye = world.Xr.Rig.Head.Position;
        hand.Pose = hand.Pose with { Position = Vector3.Lerp(eye, brick.Transform.Position, 0.3f) };
        // Some smooth what trembles, and some take a second to trust a hand.
        Aim(world, brick.Transform.Position);
        Run(1.5f);
        Grab(world, brick);
        Carry(world, new Vector3(0.3f, 0.15f, 0), 0.2f);
        hand.PullTrigger(0);
        Step(4);
        Assert.False(Holds(world, brick));
        Assert.True(brick.Get<RigidBody>()!.Velocity.Length() > 0.5f);

        Assert.Contains("Inventory", Drive(world, "press right menu 0.1\nwait 0.5\ntexts"));
    }

    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(1, 0, -1)]
    public void Who_sits_at_the_table_finds_new_figures_standing_on_it_and_paintings_lying(int kind, float upright, float back)
    {
        World world = Start(device: "table");
        Run(0.2f);
        In(world, () => ServiceManager.Instance.DisplayCreateNewServiceItemInterface(1, kind, default, Vector3.One, Quaternion.Identity));
        Transform box = world.Find<VoxelCreatorController>()!.Transform;
        Assert.Equal(HomeRoom.TableTop.Y, box.Position.Y, 0.01f);
        Assert.True(Vector2.Distance(new(box.Position.X, box.Position.Z), new(HomeRoom.TableTop.X, HomeRoom.TableTop.Z)) < 0.3f);
        Assert.Equal((upright, back), (MathF.Round(box.Up.Y), MathF.Round(box.Up.Z)));
    }

    [Fact]
    public void A_short_touch_of_the_phone_is_a_press_and_a_long_one_or_one_with_the_trigger_is_none()
    {
        World world = Start(device: "glasses");
        Run(0.5f);
        Assert.Equal(1, PressesDuring(0.2f, slide: 0, usesTrigger: false));
        Assert.Equal(0, PressesDuring(0.3f, slide: 0, usesTrigger: false));
        Assert.Equal(0, PressesDuring(0.2f, slide: 0.1f, usesTrigger: false));
        Assert.Equal(0, PressesDuring(0.2f, slide: 0, usesTrigger: true));

        int PressesDuring(float seconds, float slide, bool usesTrigger)
        {
            SimulatedPhone phone = world.Xr.Rig.Phone;
            int presses = 0;
            for (float time = 0; time < seconds + 0.2f; time += 1 / 72f)
            {
                bool isTouched = time < seconds;
                phone.Touch = isTouched ? new Vector2(0.5f + slide * time / seconds, 0.5f) : null;
                phone.Buttons = usesTrigger && isTouched && time > 0.05f ? PhoneButtons.Trigger : PhoneButtons.None;
                Step();
                presses += In(world, () => BodyPartManager.Instance.GetActionStart(BPNode.RightHand, BPAction.TouchpadPress)) ? 1 : 0;
            }
            return presses;
        }
    }
}
