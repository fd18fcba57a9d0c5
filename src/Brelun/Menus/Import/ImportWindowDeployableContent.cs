namespace Brelun.Menus;

/// <summary>The part of the import window for things that are pulled out of it and placed where they are dropped.</summary>
public abstract class ImportWindowDeployableContent : Component, I_ImportWindowContent, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    private const string k_question = "Where would you like<br>to place it?";

    [Authored] public UIButtonWithDeployablePreview m_deployableButton = null!;
    [Authored] public UIPictureFrame m_previewModel = null!;
    [Authored] public PulledOut m_pulledOut = null!;
    [Authored] public UIText3D m_hintText = null!;

    private bool m_initialized;
    private bool m_sentAnalytics;
    private bool m_canBeTaken;

    /// <summary>A hand has pulled at its card in a list, and may still hold its button.</summary>
    private BPNode? m_pulling;

    /// <summary>The thing was pulled out of the list: nobody has asked for the window.</summary>
    private bool m_isFromList;

    internal bool IsPulledOut => m_pulling is not null || m_pulledOut.IsHeld;

    protected ImportWindow m_myWindow { get; private set; } = null!;

    /// <summary>Whether something that can be placed is shown.</summary>
    protected abstract bool HasContent { get; }

    /// <summary>Name of the event that is noted once for each thing shown; null for nothing.</summary>
    protected abstract string? AnalyticsEvent { get; }

    public abstract void DisplayImport(BrelunImport anImport);
    public abstract string GetTitle();

    /// <summary>The thing is shown at once, without a question first.</summary>
    protected virtual bool ComesAtOnce => true;

    /// <summary>Makes the thing with the choices as they are now, later, where it is dropped.</summary>
    protected abstract Action PreparePlacement();

    public virtual void InitializeWith(ImportWindow window) => m_myWindow = window;
    public Vector3 GetPreviewWorldPosition() => m_previewModel.Transform.Position;
    public void SetActive(bool isActive) => SceneObject.SetActive(isActive);
    public void OnMainWindowDisabled() => Reset(stopsDrag: false);
    public virtual void ConfirmPressed() { }
    public virtual void CancelPressed() { }

    protected override void OnDestroyed() => Reset(stopsDrag: true);

    protected virtual void Reset(bool stopsDrag)
    {
        m_sentAnalytics = false;
        m_pulling = null;
        SetCanBeTaken(false);
        if (!stopsDrag)
            return;
        m_pulledOut.End();
        m_deployableButton.CancelDeploymentNoCallback();
    }

    protected void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        SetUp();
    }

    /// <summary>Prepares what shows the things, once, before there is any.</summary>
    protected virtual void SetUp()
    {
        m_deployableButton.SetPreviewModel(m_previewModel);
        m_deployableButton.SetPreviewIsLoaded(true);
        m_deployableButton.EnableDeploymentSupport(this);
    }

    internal void PullOut(BPNode hand)
    {
        m_pulling = hand;
        FollowPull();
    }

    private void FollowPull()
    {
        if (!m_canBeTaken || m_pulling is null)
            return;
        m_deployableButton.MakeTakeable();
        After(0, ComeAlong);
    }

    private void ComeAlong()
    {
        if (m_pulling is not { } hand)
            return;
        m_pulling = null;
        m_isFromList = m_canBeTaken && ComesAtOnce && BodyPartManager.Instance.GetActionActive(hand, BPAction.Select)
            && m_deployableButton.Take(new BodyPartPointerEventData(hand), staysInHand: false);
    }

    protected void SetCanBeTaken(bool canBeTaken)
    {
        m_canBeTaken = canBeTaken;
        FollowPull();
        m_deployableButton.EnableButtonPress(canBeTaken);
        m_previewModel.m_rim.SceneObject.SetActive(canBeTaken);
        if (canBeTaken)
            ShowPullHint();
    }

    private void ShowPullHint() => m_hintText.Tell(Guide.PullIntoRoom, $"{Icons.Grab}  ");

    public void DeploymentStarted(out Action<Vector3, Quaternion>? action)
    {
        m_hintText.SetText(k_question);
        m_pulledOut.Begin();
        if (!m_sentAnalytics && AnalyticsEvent is { } name)
        {
            m_sentAnalytics = true;
            GameManager.Instance.Analytics_SendCustomEvent(name, new Dictionary<string, object>());
        }
        Action place = PreparePlacement();
        action = (_, _) => place();
    }

    public void DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation)
    {
        Bounds placed = m_pulledOut.Box;
        m_pulledOut.End();
        if (HasContent)
            ShowPullHint();
        m_myWindow.StandBeside(placed);
        if (m_isFromList)
            m_myWindow.DismissButtonPressed();
        m_isFromList = false;
        // The menu may have given way to this window, and be back now.
        m_myWindow.LeaveInSight(placed);
    }

    public void DeploymentCancelled()
    {
        m_isFromList = false;
        m_pulledOut.End();
        ShowPullHint();
    }

    /// <summary>Places a new thing as it was seen last.</summary>
    /// <param name="facesBack">Models look along their front, pictures are read from behind it.</param>
    protected void Place<T>(InternalItems item, bool facesBack, Action<T> configure) where T : NetworkObject
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        Pose seen = m_pulledOut.Pose;
        Vector3 ahead = seen.Forward;
        Quaternion looking = GameUtils.WorldToStageRotation(Rotation.LookRotation(facesBack ? -ahead : ahead));
        SceneObject? made = ItemManager.Instance.Spawn((int)item, ItemType.Internal, GameUtils.WorldToStagePoint(seen.Position),
            Rotation.FromEuler(0, looking.ToEuler().Y, 0), stage.GetNetworkViewId());
        if (made?.Get<T>() is { } thing)
            configure(thing);
        else
            Log.Error($"no {typeof(T).Name} component?");
    }
}
