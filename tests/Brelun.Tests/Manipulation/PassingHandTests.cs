using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

/// <summary>Hands push toys, but not where the mouse only takes them from one thing to the next.</summary>
public sealed class PassingHandTests : HandTest
{
    [Fact]
    public void Everybody_knows_the_own_size_of_what_is_smaller_among_others()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible cube = In(a, () => Cube.Spawn(new Vector3(0.4f, 1, 1)));
        Run(0.2f);
        In(a, () => cube.OwnScale = 2);
        Run(0.2f);
        Assert.Equal(2, SeenBy(b, cube)!.OwnScale);
        World late = StartWithThings(online: true);
        Run(1);
        Assert.Equal(2, SeenBy(late, cube)!.OwnScale);
        In(b, () => SeenBy(b, cube)!.OwnScale = null);
        Run(0.2f);
        Assert.Null(cube.OwnScale);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_hand_in_passing_pushes_nothing_for_anybody(bool isPassing)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        In(a, () => GameSettings.Instance.SetEnablePlayMode(true));
        Interactible brick = In(b, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.1f, 0.05f, 0)).Get<Interactible>()!);
        Run(0.5f);
        Vector3 place = brick.Transform.Position;
        SimulatedHand hand = a.Xr.Rig.Right;
        for (int i = 0; i < 80; i++)
        {
            hand.Pose = hand.Pose with { Position = place + new Vector3(MathF.Max(i / 60f - 0.9f, -0.6f), 0, 0.14f) };
            if (isPassing)
                In(a, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!.PauseCollisions());
            Step();
        }
        Run(0.5f);
        Assert.Equal(isPassing, Vector3.Distance(place, brick.Transform.Position) < 0.01f);
        Assert.Equal(isPassing, Vector3.Distance(place, SeenBy(a, brick)!.Transform.Position) < 0.01f);
    }
}
