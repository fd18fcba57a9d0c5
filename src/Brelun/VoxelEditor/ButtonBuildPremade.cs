namespace Brelun.VoxelEditor;

/// <summary>Something from the catalogue, to be taken off its button and dropped where it shall be.</summary>
public sealed class ButtonBuildPremade : ButtonWithVoxelPreview, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    /// <summary>From the middle of the button: the thing stands before it, above its name.</summary>
    private static readonly Vector3 s_previewPlace = new(0, 0.007f, -0.03f), s_namePlace = new(0, -0.015f, 0);

    /// <summary>Of things that are higher than wide: they would stand on their name.</summary>
    private const float k_tallScale = 0.72f;

    private Vector3? m_usualScale;

    internal static readonly Template Template = Ui.RingButtonOf<ButtonBuildPremade>("Premade");

    /// <summary>Tools work ahead of the user.</summary>
    protected override float FrontAngle => Item is { itemType: ItemType.Tools } ? 0 : base.FrontAngle;

    protected override void OnStart()
    {
        base.OnStart();
        EnableDeploymentSupport(this);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Item is not { } item || ShippedPreviews.Of(item.itemType, item.itemID) is not { } preview)
            return;
        Vector3 size = preview.physicalDimensions, usual = m_usualScale ??= m_iconLocalScale;
        m_iconLocalScale = size.Y > MathF.Max(size.X, size.Z) ? usual * k_tallScale : usual;
        LoadPreview(preview);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ReturnVoxelPreview();
    }

    public override void On3DModelChanged()
    {
        base.On3DModelChanged();
        SetIconLocalPosition(GetCenterLocalPosition() + s_previewPlace);
        SetTextLocalPosition(GetCenterLocalPosition() + s_namePlace);
    }

    void I_DeploymentCompleteCallback.DeploymentStarted(out Action<Vector3, Quaternion>? action) => action = null;

    void I_DeploymentCompleteCallback.DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation)
    {
        if (Item is { } item && GameManager.Instance.GetStage() is { } stage)
            GameUtils.HandleNewItemSpawnLogic(ItemManager.Instance.Spawn(item.itemID, item.itemType, stagePosition, stageRotation, stage.GetNetworkViewId()));
    }

    void I_DeploymentCompleteCallback.DeploymentCancelled() { }

    private ItemBase? Item => GetMetadata1() is int id && GetMetadata2() is ItemType type ? ItemSystemUtility.GetItemOriginal<ItemBase>(id, type) : null;
}
