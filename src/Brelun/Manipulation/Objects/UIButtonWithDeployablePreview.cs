namespace Brelun.Manipulation;

/// <summary>
/// A button with a model on it that the user can take off and drop into the scene. The owner hears where, in stage
/// space; the model itself goes back to its place.
/// </summary>
public partial class UIButtonWithDeployablePreview : UIButton3D
{
    private const float k_timeToNextGrab = 0.5f;

    /// <summary>Where the model rests on the button, and how large.</summary>
    [Authored(optional: true)] public Vector3 m_iconLocalPositionOffset = new(0, 0, -0.01f);
    [Authored(optional: true)] public Vector3 m_iconLocalScale = new(0.25f);

    private readonly Cooldown m_hotfixUnintentionalReDeploy = new();
    private I_DeploymentCompleteCallback? m_deployCompleteCallback;
    private InteractibleDeployable? m_deployableInteactible;
    private SpinningModel? m_previewModel;
    private bool m_supportsDeployment;
    private bool m_previewLoaded;

    /// <summary>The model can be taken off now.</summary>
    public bool HasDeployable => m_deployableInteactible.IsAlive();

    protected override void OnDestroyed() => m_deployableInteactible.OrNull()?.Destroy();

    /// <summary>Puts a model on the button, or none. Models are lent: the one that goes must not be taken off here any more.</summary>
    public void SetPreviewModel(SpinningModel? model)
    {
        if (m_previewModel != model)
            DropDeployable();
        m_previewModel = model;
    }

    /// <summary>Degrees from where a thing looks to its front: see <see cref="InteractibleDeployable.m_frontAngle"/>.</summary>
    protected virtual float FrontAngle => 0;

    /// <summary>Degrees by which what is put down is turned to what was seen in the hand.</summary>
    protected virtual float TurnOfWhole => 0;

    /// <summary>Metres from the place of what is put down to the middle of what was seen in the hand.</summary>
    protected virtual Vector3 Middle => default;

    public void SetPreviewIsLoaded(bool isLoaded) => m_previewLoaded = isLoaded;

    /// <summary>Shows or hides the shape that is pressed.</summary>
    public void EnableButtonPress(bool isEnabled) => m_myModel.OrNull()?.SceneObject.SetActive(isEnabled);

    public void EnableDeploymentSupport(I_DeploymentCompleteCallback? callback)
    {
        if (callback is null)
        {
            Log.Error("Can't accept deployment support with a null callback");
            return;
        }
        m_deployCompleteCallback = callback;
        m_supportsDeployment = true;
        EvaluateDeployableState();
    }

    /// <summary>Decides whether the model can be taken off. To be called again when the preview is loaded after support was switched on.</summary>
    public void EvaluateDeployableState()
    {
        if (!m_supportsDeployment || !m_previewLoaded || m_deployableInteactible.IsAlive() || m_previewModel.OrNull() is not { } preview)
            return;
        m_deployableInteactible = preview.SceneObject.Add<InteractibleDeployable>(deployable =>
        {
            deployable.m_myCallback = this;
            deployable.m_scaleSupport = false;
            deployable.IsEnabled = false;
        });
    }

    public void DisableDeployment()
    {
        m_deployCompleteCallback = null;
        m_supportsDeployment = false;
        DropDeployable();
    }

    private void DropDeployable()
    {
        if (m_deployableInteactible.OrNull() is not { } deployable)
            return;
        CancelDeploymentNoCallback();
        deployable.m_myCallback = null;
        deployable.Destroy();
        m_deployableInteactible = null;
    }

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        MakeTakeable();
    }

    /// <summary>Lets whoever points at the model or pulls it out take it, from the next frame on.</summary>
    internal void MakeTakeable() => m_deployableInteactible.OrNull()?.IsEnabled = true;

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        base.OnPointerExit(eventData);
        if (!m_isDeploying && m_deployableInteactible.OrNull() is { } deployable)
            deployable.IsEnabled = false;
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        if (!m_supportsDeployment)
        {
            base.OnPointerDown(eventData);
            return;
        }
        if (Take(eventData, staysInHand: true) && m_clickFeedback)
            UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }

    /// <param name="staysInHand">After a short press, until the next one.</param>
    internal bool Take(BodyPartPointerEventData pointer, bool staysInHand)
    {
        if (m_isDeploying || m_hotfixUnintentionalReDeploy.IsOnCooldown() || m_deployableInteactible.OrNull() is not { } deployable)
            return false;
        return deployable.BeginManualGrabWith(pointer.m_bodyPart, staysInHand, minimumDistance: 0);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        if (!m_supportsDeployment)
            base.OnPointerClick(eventData);
    }

    /// <summary>Hears what becomes of the model that was taken. Places are in stage space.</summary>
    public interface I_DeploymentCompleteCallback
    {
        /// <param name="action">Run when the model is dropped, if given.</param>
        void DeploymentStarted(out Action<Vector3, Quaternion>? action);

        void DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation);
        void DeploymentCancelled();
    }
}
