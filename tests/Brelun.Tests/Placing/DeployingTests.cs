/*
 * Checks what a button reports when its preview is pulled off and let go, carried into a room
 * change, or destroyed. The constructor does the common part, and xUnit runs it anew for each
 * test: it builds the button, aims, pulls the trigger and carries the preview away. Each test
 * therefore begins with the preview in the hand and adds only the ending. The class is its own
 * callback receiver, noting calls in m_heard and the reported place in m_place, which the tests
 * then compare.
 */
using Brelun.Manipulation;
using Brelun.UI;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>A preview is dragged off its button, by a real press of the simulated hand.</summary>
public sealed class DeployingTests : HandTest, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    private readonly List<string> m_heard = [];
    private Vector3 m_place;
    private readonly World m_world;
    private readonly UIButtonWithDeployablePreview m_button;
    private readonly SpinningModel m_preview;

    public DeployingTests()
    {
        m_world = StartWithThings();
        m_button = In(m_world, () => m_world.Instantiate(new Template("Import", scope =>
        {
            SceneObject shape = scope.Child("Shape");
            shape.Layer = Layers.UI;
            shape.Add<BoxCollider>(box => box.Size = new Vector3(0.08f, 0.08f, 0.004f));
            var model = shape.Add<UI3DModel>();
            scope.Add<UIButtonWithDeployablePreview>(button => button.m_myModel = model);
        })).Get<UIButtonWithDeployablePreview>()!);
        m_button.Transform.Position = new Vector3(0, 1.4f, 0.9f);
        m_preview = In(m_world, () => m_world.CreateObject("Preview", m_button.SceneObject).Add<SpinningModel>());
        // The preview starts at the icon offset, the same place to which the first test expects it
        // to return.
        m_preview.Transform.LocalPosition = m_button.m_iconLocalPositionOffset;
        In(m_world, () =>
        {
            m_button.SetPreviewModel(m_preview);
            m_button.SetPreviewIsLoaded(true);
            m_button.EnableDeploymentSupport(this);
        });
        // The hand needs frames to aim before the trigger is pulled, and more for the grip before
        // it is carried.
        Aim(m_world, m_button.Transform.Position);
        Run(0.3f);
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        // The button is at X 0, so this step is where the 0.2 in the tests comes from.
        Carry(m_world, new Vector3(0.2f, 0.1f, 0), 0.4f);
        Run(0.3f);
    }

    [Fact]
    public void It_is_placed_where_it_was_dropped_and_returns_to_the_button()
    {
        // Read before the trigger is let go, because afterwards the preview is back at the button.
        Vector3 dropped = m_preview.Transform.Position;
        Assert.Equal(0.2f, dropped.X, 0.02f);
        m_world.Xr.Rig.Right.PullTrigger(0);
        Run(0.2f);
        // The whole list is compared, so a second "complete" or a stray "cancelled" fails as well.
        Assert.Equal(["started", "complete"], m_heard);
        Assert.True(Vector3.Distance(dropped, m_place) < 0.02f);
        Assert.Equal(m_button.m_iconLocalPositionOffset, m_preview.Transform.LocalPosition);
    }

    [Fact]
    public void It_is_put_down_before_the_room_changes()
    {
        // The trigger is still pulled here, so it is the room change that must end the carrying,
        // and with "complete" rather than "cancelled".
        EnterDen(m_world);
        Assert.Equal(["started", "complete"], m_heard);
        Assert.Equal(0.2f, m_place.X, 0.02f);
    }

    [Fact]
    public void Its_end_in_the_hand_cancels()
    {
        In(m_world, () => m_preview.SceneObject.Destroy());
        Run(0.2f);
        Assert.Equal(["started", "cancelled"], m_heard);
        // The hand must also have let go, not only have reported the cancelling.
        Assert.False(TrackerOf(m_world).IsInteractingWithBeacon());
    }

    void UIButtonWithDeployablePreview.I_DeploymentCompleteCallback.DeploymentStarted(out Action<Vector3, Quaternion>? action)
    {
        m_heard.Add("started");
        // The out parameter must be set; null means that this receiver supplies no action.
        action = null;
    }

    void UIButtonWithDeployablePreview.I_DeploymentCompleteCallback.DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation)
    {
        m_heard.Add("complete");
        m_place = stagePosition;
    }

    void UIButtonWithDeployablePreview.I_DeploymentCompleteCallback.DeploymentCancelled() => m_heard.Add("cancelled");
}
