using Brelun.Physics;

namespace Brelun.VoxelEditor;

/// <summary>Something from the catalogue, to be taken off its button and dropped where it shall be.</summary>
public sealed class ButtonBuildPremade : ButtonWithVoxelPreview, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    /// <summary>The most that a photo takes. Its own shape is that of the thing.</summary>
    private static readonly Vector2 s_largestPhoto = new(0.065f, 0.036f);

    private const float k_smallestPhotoPart = 0.4f, k_belowPhoto = 0.001f;

    /// <summary>A thumbnail waits behind the photo, within the button.</summary>
    private const float k_hiddenSize = 0.03f;

    /// <summary>Width by height of the room for thumbnails where there are no photos.</summary>
    private const float k_thumbnailAspect = 1.3f;

    [Authored] public UIShippedPicture m_photo = null!;

    /// <summary>What is seen in the hand, where the thumbnail would be coarse.</summary>
    private SceneObject? m_look;

    internal static readonly Template Template = Ui.RingButtonOf<ButtonBuildPremade>("Premade", (button, _) =>
        button.m_photo = Ui.AddPicture(button.SceneObject, radius: 0, isCutOut: true));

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
        if (Item is { } item && ShippedPreviews.Of(item.itemType, item.itemID) is { } preview)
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
        PlaceParts();
    }

    public override void DeploymentBegin(InteractibleDeployable deployable)
    {
        m_photo.SceneObject.SetActive(false);
        base.DeploymentBegin(deployable);
        if (Item?.itemPrefab is not { } template || GetVoxelPreview() is not { } preview)
            return;
        if (ItemLook.Make(template, preview.SceneObject) is not { } look)
            return;
        foreach (MeshRenderer cubes in preview.SceneObject.GetAllBelow<MeshRenderer>())
            cubes.IsEnabled = cubes.SceneObject.IsBelow(look);
        look.Transform.LocalPosition = preview.GetLocalCenterPoint();
        look.Transform.LocalScale = new Vector3(1 / preview.OwnScale);
        m_look = look;
    }

    protected override void ResetPreview()
    {
        m_photo.SceneObject.SetActive(true);
        // The thumbnail may be back in the pool already.
        if (m_look.OrNull() is { Parent: { } preview } look)
        {
            look.DestroyNow();
            foreach (MeshRenderer cubes in preview.GetAllBelow<MeshRenderer>(inactiveToo: true))
                cubes.IsEnabled = true;
        }
        m_look = null;
        base.ResetPreview();
    }

    protected override void VoxelLoadComplete()
    {
        PlaceParts();
        base.VoxelLoadComplete();
    }

    void I_DeploymentCompleteCallback.DeploymentStarted(out Action<Vector3, Quaternion>? action) => action = null;

    void I_DeploymentCompleteCallback.DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation)
    {
        if (Item is { } item && GameManager.Instance.GetStage() is { } stage)
            GameUtils.HandleNewItemSpawnLogic(ItemManager.Instance.Spawn(item.itemID, item.itemType, stagePosition, stageRotation, stage.GetNetworkViewId()));
    }

    void I_DeploymentCompleteCallback.DeploymentCancelled() { }

    private ItemBase? Item => GetMetadata1() is int id && GetMetadata2() is ItemType type ? ItemSystemUtility.GetItemOriginal<ItemBase>(id, type) : null;

    /// <summary>Places photo and name on the button. Builds without photos show the thumbnail.</summary>
    private void PlaceParts()
    {
        if (Item is not { } item)
            return;
        Vector3 middle = GetCenterLocalPosition();
        var field = (UIButton3DModelArc)m_myModel!;
        m_photo.Show($"photos/{item.itemType}/{item.itemID}.png");
        var shape = new Vector2(m_photo.FindAspect() ?? k_thumbnailAspect, 1);
        Vector2 largest = shape * MathF.Min(s_largestPhoto.X / shape.X, s_largestPhoto.Y);
        PictureWithName found = PictureWithName.Fit(field, largest, k_smallestPhotoPart, k_belowPhoto, m_myText!);
        Vector3 above = new(found.Picture, middle.Z);
        m_myText!.Transform.LocalPosition = new Vector3(found.Name - field.Middle, 0);
        m_photo.Transform.LocalPosition = above;
        m_photo.m_size = found.Size;
        if (m_photo.IsThere)
        {
            FitPreview(new Vector2(k_hiddenSize));
            SetIconLocalPosition(above with { Z = 0 });
            m_iconLocalPositionOffset = Vector3.Zero;
            PositionPreview();
        }
        else
        {
            FitPreview(found.Size);
            SetIconLocalPosition(above);
        }
    }
}
