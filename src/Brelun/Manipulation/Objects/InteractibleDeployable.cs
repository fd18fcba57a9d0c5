using Brelun.VoxelEditor;

namespace Brelun.Manipulation;

/// <summary>A preview that the user takes off its button and drops where the real thing shall be.</summary>
public sealed class InteractibleDeployable : InteractibleWithGrabToggle
{
    public I_InteractibleDeployableCallbacks? m_myCallback;

    /// <summary>Where the front is of what it stands for: degrees from the side that thumbnails show.</summary>
    public float m_frontAngle;

    public override bool IsNetworked => false;

    public void SetCallback(I_InteractibleDeployableCallbacks? callback) => m_myCallback = callback;

    public override void LocalInteractionBegin(BPNode bodyPart, bool lockBeaconLocallyToo)
    {
        base.LocalInteractionBegin(bodyPart, lockBeaconLocallyToo);
        m_myCallback.OrNull()?.DeploymentBegin(this);
    }

    public override void LocalInteractionEnd(BPNode bodyPart)
    {
        base.LocalInteractionEnd(bodyPart);
        if (this.IsAlive())
            m_myCallback.OrNull()?.DeploymentComplete(this);
        else
            m_myCallback.OrNull()?.DeploymentCancelled(this);
    }

    /// <summary>Makes it as large as what it stands for. Answers by how much it grew.</summary>
    internal float TakeOwnSize()
    {
        float factor = Get<VoxelPreviewController>() is { } preview ? preview.OwnScale / Transform.WorldScale.X : 1;
        Transform.LocalScale *= factor;
        return factor;
    }

    protected override void OnCreated()
    {
        m_transformWithRigidbody = false;
        base.OnCreated();
    }

    protected override void OnStart()
    {
        base.OnStart();
        m_myBeacon!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.CONTEXT_DISABLED);
    }
}
