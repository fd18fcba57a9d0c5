using Brelun.Xr;

namespace Brelun.Tests.Xr;

/// <summary>What one user sees of another one's hands.</summary>
public sealed class HandsOfOthersTests : RoomTest
{
    private readonly World m_here;
    private readonly World m_there;

    public HandsOfOthersTests()
    {
        m_here = StartOnline();
        m_there = StartOnline();
    }

    [Fact]
    public void A_hand_is_there_with_its_rig_and_hides_with_its_user()
    {
        PlayerBodyPartModel own = HandOf(m_here), seen = SeenBy(m_there, own)!;
        Assert.StartsWith("RightHand's model of: ", seen.SceneObject.Name);
        Assert.Equal(own.SceneObject.Name, seen.SceneObject.Name);
        SceneObject rig = seen.SceneObject.FindChild("Model")!;
        Assert.True(rig.IsActiveInHierarchy);

        m_here.Xr.Rig.Right.IsRaised = false;
        Run(0.5f);
        Assert.False(rig.IsActiveInHierarchy);
    }

    private static PlayerBodyPartModel HandOf(World world) => In(world, () =>
    {
        int player = PlayerManager.Instance.GetLocalPlayer()!.GetID();
        return world.FindAll<PlayerBodyPartModel>().Single(model => model.GetOwnerId() == player && model.SceneObject.Name.StartsWith("Right"));
    });
}
