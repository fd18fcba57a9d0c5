namespace Brelun.Previews;

/// <summary>A case whose thing can be taken out into the room.</summary>
public sealed class ButtonWithCase : ButtonWithVoxelPreview
{
    [Authored] public UICase m_case = null!;

    /// <summary>Called when somebody pulls at the thing while it can't be taken out yet.</summary>
    internal Action? PulledTooEarly { get; set; }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        bool isPulled = m_myModel!.GetClickedState();
        base.OnPointerExit(eventData);
        if (isPulled && !HasDeployable)
            PulledTooEarly?.Invoke();
    }

    protected override void OnDestroyed()
    {
        m_case.Clear();
        base.OnDestroyed();
    }

    /// <summary>Empties the case until another preview is loaded.</summary>
    public void Clear()
    {
        m_case.Clear();
        ReturnVoxelPreview();
    }

    /// <summary>Lets the thing be taken out, as its floor then shows; null for no more.</summary>
    public void SetCanBeTaken(I_DeploymentCompleteCallback? callback)
    {
        m_case.SetCanBeTaken(callback is not null);
        if (callback is null)
            DisableDeployment();
        else
            EnableDeploymentSupport(callback);
    }

    protected override void VoxelLoadComplete()
    {
        PutBack();
        base.VoxelLoadComplete();
    }

    protected override void ResetPreview()
    {
        base.ResetPreview();
        PutBack();
    }

    private void PutBack()
    {
        if (GetVoxelPreview() is { } preview)
            m_case.Show(preview);
    }
}
