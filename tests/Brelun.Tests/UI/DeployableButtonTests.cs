using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class DeployableButtonTests : RoomTest
{
    [Fact]
    public void The_owner_hears_where_the_model_was_dropped_even_if_the_action_fails()
    {
        World world = Start();
        var owner = new Owner();
        Log.Expect("Exception executing m_deploymentAction");
        In(world, () =>
        {
            StageOf(world).Transform.Position = new Vector3(1, 0, 0);
            var button = world.CreateObject("Button").Add<UIButtonWithDeployablePreview>();
            var model = world.CreateObject("Preview", button.SceneObject).Add<SpinningModel>();
            button.SetPreviewModel(model);
            button.EnableDeploymentSupport(owner);
            Assert.Null(model.Get<InteractibleDeployable>());
            button.SetPreviewIsLoaded(true);
            button.EvaluateDeployableState();
            InteractibleDeployable taken = model.Get<InteractibleDeployable>()!;

            button.DeploymentBegin(taken);
            Assert.False(model.m_isSpinning);
            model.Transform.Position = new Vector3(3, 1, 0);
            button.DeploymentComplete(taken);

            Assert.Equal(["started", "action <2, 1, 0>", "complete <2, 1, 0>"], owner.Heard);
            Assert.True(model.m_isSpinning);
            Assert.False(button.IsDeploying());
            button.DisableDeployment();
            Assert.Null(model.Get<InteractibleDeployable>());
        });
    }

    private sealed class Owner : UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
    {
        public List<string> Heard { get; } = [];

        public void DeploymentStarted(out Action<Vector3, Quaternion>? action)
        {
            Heard.Add("started");
            action = (position, _) =>
            {
                Heard.Add($"action {position}");
                throw new InvalidOperationException("no room");
            };
        }

        public void DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation) => Heard.Add($"complete {stagePosition}");
        public void DeploymentCancelled() => Heard.Add("cancelled");
    }
}
