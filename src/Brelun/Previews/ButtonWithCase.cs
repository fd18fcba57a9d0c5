namespace Brelun.Previews;

/// <summary>A case whose thing can be taken out into the room.</summary>
public sealed class ButtonWithCase : ButtonWithVoxelPreview
{
    [Authored] public UICase m_case = null!;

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
