/*
 * Follows one removal of the model from the button, from grab to drop or cancel. DeploymentBegin
 * sets m_isDeploying and asks the owner for an optional action. DeploymentComplete or
 * DeploymentCancelled then clears the flag, tells the owner and ends in ResetPreview, which puts
 * the model back. While the flag is set, Take refuses a second grab and OnPointerExit leaves the
 * deployable enabled.
 */
namespace Brelun.Manipulation;

public partial class UIButtonWithDeployablePreview : I_InteractibleDeployableCallbacks
{
    private Action<Vector3, Quaternion>? m_deploymentAction;
    private bool m_isDeploying;
    private bool m_wasSpinning;

    [Agreed]
    public bool IsDeploying() => m_isDeploying;

    public virtual void DeploymentBegin(InteractibleDeployable deployable)
    {
        m_isDeploying = true;
        deployable.m_frontAngle = FrontAngle;
        if (m_previewModel.OrNull() is { } preview)
        {
            // Kept so that ResetPreview can restore it; the model must not spin while it is held.
            m_wasSpinning = preview.m_isSpinning;
            preview.m_isSpinning = false;
        }
        m_deployCompleteCallback.OrNull()?.DeploymentStarted(out m_deploymentAction);
    }

    public virtual void DeploymentComplete(InteractibleDeployable deployable)
    {
        // The room changed while the user held the model: there is nowhere to put it.
        if (GameManager.Instance.OrNull()?.GetStage() is null)
        {
            DeploymentCancelled(deployable);
            return;
        }
        if (m_isDeploying)
        {
            // Cleared before the owner is called, so a cancel from inside a callback does not
            // report this deployment a second time.
            m_isDeploying = false;
            // The pose is read before ResetPreview moves the model back. With no turn, a model at
            // (2, 3, 0) and a Middle of (0, 1, 0) give (2, 2, 0), which is then converted to stage
            // space.
            Quaternion turn = deployable.Transform.Rotation * Rotation.FromEuler(0, TurnOfWhole, 0), rotation = GameUtils.WorldToStageRotation(turn);
            Vector3 position = GameUtils.WorldToStagePoint(deployable.Transform.Position - turn.Rotate(Middle));
            // The two calls are guarded separately, so an exception in the action keeps neither
            // the owner from hearing nor the model from returning.
            Callbacks.RunGuarded(() => m_deploymentAction?.Invoke(position, rotation), "Exception executing m_deploymentAction");
            Callbacks.RunGuarded(() => m_deployCompleteCallback.OrNull()?.DeploymentComplete(position, rotation), "Exception while m_deployCompleteCallback");
        }
        ResetPreview();
    }

    public virtual void DeploymentCancelled(InteractibleDeployable deployable)
    {
        if (m_isDeploying)
        {
            m_isDeploying = false;
            m_deployCompleteCallback.OrNull()?.DeploymentCancelled();
        }
        ResetPreview();
    }

    /// <summary>The model goes back to its place and the owner is not told.</summary>
    public void CancelDeploymentNoCallback()
    {
        if (!m_isDeploying)
            return;
        // DropDeployable calls this before it destroys the deployable, because the reset needs it
        // alive.
        m_isDeploying = false;
        if (m_deployableInteactible.IsAlive())
            ResetPreview();
        else
            Log.Error("Why no m_deployableInteactible when we were deploying?");
    }

    /// <summary>The model goes back to its place.</summary>
    protected virtual void ResetPreview()
    {
        m_deploymentAction = null;
        if (m_deployableInteactible.OrNull() is { } deployable)
        {
            // The grab ends first, so the hand no longer holds the model when its resting pose is
            // set.
            if (deployable.m_isForceGrabbed)
                deployable.ForceEndManualGrab();
            deployable.LocalTranslateTo(m_iconLocalPositionOffset);
            deployable.LocalRotateTo(Quaternion.Identity);
            deployable.Transform.LocalScale = m_iconLocalScale;
        }
        if (m_previewModel.OrNull() is { } preview)
            preview.m_isSpinning = m_wasSpinning;
        // Take returns false until this cooldown is over, so the model is not taken again right
        // after its return.
        m_hotfixUnintentionalReDeploy.StartCooldown(k_timeToNextGrab);
    }
}
