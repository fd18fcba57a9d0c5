namespace Brelun.Manipulation;

/// <summary>A preview that the user takes off its button and drops where the real thing shall be.</summary>
public sealed class InteractibleDeployable : InteractibleWithGrabToggle
{
    public I_InteractibleDeployableCallbacks? m_myCallback;

    /// <summary>Degrees by which what it stands for is turned to look at the user.</summary>
    public float m_frontAngle;

    /// <summary>It belongs on a wall: where one is seen it goes there, and on no board below.</summary>
    internal bool Hangs { get; set; }

    /// <summary>Whether it may come smaller where others leave it less room, and the part of its size that it then has.</summary>
    internal bool MayBeSmaller { get; set; }
    internal float Part { get; set; } = 1;

    public override bool IsNetworked => false;

    private VoxelPreviewController? Thumbnail => Get<VoxelPreviewController>();

    internal bool HasThumbnail => Thumbnail is not null;

    [Agreed]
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
        {
            if (HasThumbnail)
                CastShadow(false);
            m_myCallback.OrNull()?.DeploymentComplete(this);
        }
        else
            m_myCallback.OrNull()?.DeploymentCancelled(this);
    }

    /// <summary>What was just taken is put down where it is.</summary>
    [Notice] private void OnRoomIsBeingLeft() => ForceEndManualGrab();

    /// <summary>Makes a thumbnail as large as what it stands for.</summary>
    internal void TakeOwnSize()
    {
        if (Thumbnail is not { } preview)
            return;
        Transform.LocalScale *= preview.OwnScale / Transform.WorldScale.X;
        MeshSizeChanged();
        CastShadow(true);
    }

    /// <summary>The box around all that will stand there once it is dropped.</summary>
    internal Bounds FindBox() => Thumbnail?.FindWhole() ?? GetMeshBounds(returnBeaconBoundsifEmpty: true);

    /// <summary>Switches its shadow: on its button it belongs to the interface and has none, in the hand it belongs to the room.</summary>
    private void CastShadow(bool casts)
    {
        foreach (Renderer renderer in SceneObject.GetAllBelow<Renderer>())
            renderer.CastsShadows = casts;
    }

    protected override void OnCreated()
    {
        m_transformWithRigidbody = m_hasMenu = false;
        base.OnCreated();
    }
}
