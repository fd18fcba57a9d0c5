using Brelun.Physics;

namespace Brelun.VoxelEditor;

/// <summary>Something from the catalogue, to be taken off its button and dropped where it shall be.</summary>
public sealed class ButtonBuildPremade : ButtonWithVoxelPreview, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    /// <summary>Of the photos that the program takes of these things.</summary>
    private static readonly Vector2 s_photo = new(0.0396f, 0.031f);

    /// <summary>Names are wide, and many buttons are round below them.</summary>
    private static readonly Vector3 s_raised = new(0, 0.002f, 0);

    /// <summary>A thumbnail waits behind the photo, within the button.</summary>
    private const float k_hiddenSize = 0.03f;

    [Authored] public UIShippedPicture m_photo = null!;

    /// <summary>In the hand, where the thumbnail would be coarse.</summary>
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

    /// <summary>The name close below the photo, which has a margin of its own. Builds without photos show the thumbnail.</summary>
    private void PlaceParts()
    {
        if (Item is not { } item)
            return;
        Vector3 middle = GetCenterLocalPosition() + s_raised;
        Vector2 room = ((UIButton3DModelArc)m_myModel!).Room;
        float name = m_myText!.m_size, high = MathF.Min(s_photo.Y, room.Y - name), wide = high * s_photo.X / s_photo.Y;
        Vector3 above = middle + new Vector3(0, name / 2, 0);
        SetTextLocalPosition(middle - new Vector3(0, high / 2, 0));
        m_photo.Transform.LocalPosition = above;
        m_photo.m_size = new Vector2(wide, high);
        m_photo.Show($"photos/{item.itemType}/{item.itemID}.png");
        if (m_photo.IsThere)
        {
            FitPreview(new Vector2(k_hiddenSize));
            SetIconLocalPosition(above with { Z = 0 });
            m_iconLocalPositionOffset = Vector3.Zero;
            PositionPreview();
        }
        else
        {
            FitPreview(new Vector2(wide, high));
            SetIconLocalPosition(above);
        }
    }
}
