using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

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

    [Fact]
    public void A_bare_hand_is_seen_in_place_of_the_one_that_held_a_controller()
    {
        In(m_here, () => BodyPartManager.Instance.SetHandTrackingEnabled(true));
        m_here.Xr.Rig.Right.Pose = new Pose(new Vector3(0.2f, 1.3f, 0.3f), Quaternion.Identity);
        Run(1);
        PlayerBodyPartModel own = HandOf(m_here), seen = SeenBy(m_there, own)!;
        Assert.True(seen.SceneObject.FindChild("Model")!.IsActiveInHierarchy);
        Assert.True(Vector3.Distance(own.Transform.Position, seen.Transform.Position) < 0.01f);
        foreach (MeshRenderer part in seen.SceneObject.GetAllBelow<MeshRenderer>())
            Assert.DoesNotContain(part.Mesh!.Colours, colour => colour == GloveMeshes.s_glove || colour == GloveMeshes.s_tip);
        Assert.Equal(1, m_there.FindAll<PlayerBodyPartModel>().Count(model => model.SceneObject.Name == own.SceneObject.Name));
    }

    [Fact]
    public void The_head_is_seen_in_the_colour_of_its_person_and_turns_as_they_look()
    {
        m_here.Xr.Rig.Head = new Pose(new Vector3(0.3f, 1.5f, 0.2f), Rotation.FromEuler(0, 90, 0));
        Run(0.5f);
        PlayerBodyPartModel own = HeadOf(m_here), seen = SeenBy(m_there, own)!;
        Assert.Equal(1, seen.Transform.Forward.X, 0.02f);
        MeshRenderer look = LookOf(seen);
        Assert.True(look.IsEnabled);
        Assert.NotEqual(GloveMeshes.s_glove, look.Mesh!.Colours[0]);
        Assert.NotEqual(LookOf(SeenBy(m_here, HeadOf(m_there))!).Mesh!.Colours[0], look.Mesh.Colours[0]);
        // One looks out of one's own.
        Assert.False(LookOf(own).IsEnabled);
    }

    [Fact]
    public void A_head_gives_way_to_the_eyes_that_come_into_it()
    {
        m_here.Xr.Rig.Head = new Pose(new Vector3(0.3f, 1.5f, 0.2f), Quaternion.Identity);
        Run(0.5f);
        MeshRenderer look = LookOf(SeenBy(m_there, HeadOf(m_here))!);
        foreach ((float away, bool isSeen) in (ReadOnlySpan<(float, bool)>)[(0, false), (0.25f, true), (0, false), (1, true)])
        {
            m_there.Xr.Rig.Head = new Pose(m_here.Xr.Rig.Head.Position - new Vector3(0, 0, away), Quaternion.Identity);
            Run(0.1f);
            Assert.True(look.IsEnabled == isSeen && look.Material!.IsTransparent == away < 0.3f, $"{away} m away");
        }
    }

    private static MeshRenderer LookOf(PlayerBodyPartModel head) => head.SceneObject.FindChild("Model")!.Get<MeshRenderer>()!;

    private static PlayerBodyPartModel HeadOf(World world) => ModelOf(world, "CenterEye");

    private static PlayerBodyPartModel HandOf(World world) => ModelOf(world, "RightHand");

    private static PlayerBodyPartModel ModelOf(World world, string part) => In(world, () =>
    {
        int player = PlayerManager.Instance.GetLocalPlayer()!.GetID();
        return world.FindAll<PlayerBodyPartModel>().Single(model => model.GetOwnerId() == player && model.SceneObject.Name.StartsWith(part));
    });
}
