using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.UI;

/// <summary>A hand that points where the test says and presses when it says.</summary>
internal sealed class TestPointer : BodyPart
{
    private int m_pressedIn = -1;
    private int m_releasedIn = -1;

    public static TestPointer Add(World world, BPNode slot, Vector3 position)
    {
        SceneObject hand = world.Instantiate(new Template(slot.ToString(), scope =>
        {
            BodyPartCursor cursor = BodyPartCursor.AddTo(scope);
            cursor.ConfigureWith(new BodyPartCursorConfig { cursorNumSamples = 1, inputType = BPInputType.MotionControl });
            scope.Add<TestPointer>(pointer => pointer.m_cursor = cursor);
        }));
        hand.Transform.Position = position;
        var pointer = hand.Get<TestPointer>()!;
        pointer.SetOwningPlayer(null, slot, isLocalPlayer: false);
        world.Find<Brelun.Xr.UIInputManager>()!.RegisterBodyPartForUIInput(pointer);
        return pointer;
    }

    public void Aim(Vector3 target) => Transform.Rotation = Rotation.LookRotation(target - Transform.Position);

    /// <summary>In the coming frame.</summary>
    public void Press() => m_pressedIn = World.Clock.Frame + 1;

    /// <summary>In the coming frame.</summary>
    public void Release() => m_releasedIn = World.Clock.Frame + 1;

    public override bool GetDeviceActionStart(BPAction anAction) => anAction == BPAction.Select && m_pressedIn == World.Clock.Frame;
    public override bool GetDeviceActionEnd(BPAction anAction) => anAction == BPAction.Select && m_releasedIn == World.Clock.Frame;
}
