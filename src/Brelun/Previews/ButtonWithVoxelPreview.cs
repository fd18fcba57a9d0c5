namespace Brelun.Previews;

/// <summary>Shows the preview of something saved, which can be taken off it.</summary>
public class ButtonWithVoxelPreview : UIButtonWithDeployablePreview, I_PersistenceAsyncCallback
{
    /// <summary>How much flatter previews are than what they show: seen from the side, deeper ones would stand beside their place.</summary>
    internal const float k_flatness = 0.16f;

    private readonly WindowsAside m_windowsAside = new();
    private VoxelPreviewController? m_voxelPreview;
    private Transform? m_carried;
    private bool m_pendingLoadFromDisk;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_iconContainer!.Transform.LocalScale = new Vector3(1, 1, k_flatness);
        GetVoxelPreview();
    }

    protected override void OnLateFrame()
    {
        if (m_carried is null || !m_windowsAside.IsStirred(m_carried))
            return;
        m_carried = null;
        m_windowsAside.MoveAway(SceneObject);
    }

    protected override void OnDestroyed()
    {
        ReturnVoxelPreview();
        m_windowsAside.ComeBack();
        base.OnDestroyed();
    }

    /// <summary>Name of what the preview shows; empty when it has none.</summary>
    protected string Title { get; private set; } = "";

    protected override float FrontAngle => m_voxelPreview.OrNull()?.FrontAngle ?? 0;
    protected override float TurnOfWhole => m_voxelPreview.OrNull()?.TurnOfWhole ?? 0;
    protected override Vector3 Middle => m_voxelPreview.OrNull()?.Middle ?? default;

    public override void DeploymentBegin(InteractibleDeployable deployable)
    {
        // On its button it is pressed flat.
        Transform thing = deployable.Transform;
        float size = thing.WorldScale.X;
        deployable.SceneObject.SetParent(UIManager.Instance.GetUIParentTransform().SceneObject);
        thing.LocalScale = new Vector3(size / thing.Parent!.WorldScale.X);
        m_windowsAside.Begin(m_carried = thing);
        base.DeploymentBegin(deployable);
    }

    /// <summary>Puts down what was pulled off. Let go where it was taken, it would fall behind the window: it comes onto the table.</summary>
    public override void DeploymentComplete(InteractibleDeployable deployable)
    {
        if (m_carried is not null && m_voxelPreview.OrNull() is { } preview && HomeRoom.FindTableInSight(World) is { } table)
            PutOn(table, deployable, preview);
        Bounds box = deployable.FindBox();
        m_windowsAside.ComeBack(box with { Center = deployable.Transform.Position + box.Center });
        base.DeploymentComplete(deployable);
    }

    private void PutOn(Vector3 table, InteractibleDeployable deployable, VoxelPreviewController preview)
    {
        deployable.MeshSizeChanged();
        Vector3 half = deployable.FindBox().Extents * (preview.OwnScale / preview.Transform.WorldScale.X), middle = table + new Vector3(0, half.Y, 0);
        Quaternion rotation = Rotation.FromEuler(0, GameCamera.main.Transform.Euler.Y + FrontAngle, 0);
        deployable.Transform.SetPose(new FreeSpot(World, deployable.SceneObject, half, rotation).FindNearest(middle) ?? middle, rotation);
    }

    /// <summary>Borrows one if it has none.</summary>
    public VoxelPreviewController? GetVoxelPreview()
    {
        if (m_voxelPreview.IsAlive())
            return m_voxelPreview;
        if (!m_iconContainer.IsAlive())
        {
            Log.Error("No icon container!");
            return null;
        }
        m_voxelPreview = PoolManager.Instance.BorrowVoxelPreview(m_iconContainer);
        m_voxelPreview.SceneObject.SetActive(false);
        PositionPreview();
        SetPreviewModel(m_voxelPreview);
        return m_voxelPreview;
    }

    public void LoadPreview(VoxelPreview previewModel)
    {
        if (GetVoxelPreview() is not { } preview)
            return;
        preview.LoadPreview(previewModel);
        Title = previewModel.title;
        ShowPreview();
        if (preview.IsFlat)
            preview.SetIsSpinning(false);
        VoxelLoadComplete();
    }

    /// <summary>What has lost its thumbnail shows the sign for a missing one, and can be taken as well.</summary>
    /// <param name="filePath">The name that the thing was saved under.</param>
    public void LoadPreview(string filePath)
    {
        HidePreview();
        if (!PersistenceManager.Instance.DataFileExists(filePath))
            return;
        SetPreviewIsLoaded(false);
        m_pendingLoadFromDisk = true;
        PersistenceManager.Instance.LoadPreviewFromDiskAsync(filePath, this, null);
    }

    public void PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        m_pendingLoadFromDisk = false;
        if (m_voxelPreview.IsAlive())
            LoadPreview(result is VoxelPreview { serializedVolume: not null } record ? record : ShippedPreviews.FindMissingSign() ?? new VoxelPreview());
    }

    public void ShowPreview()
    {
        PositionPreview();
        m_voxelPreview.OrNull()?.SetIsSpinning(true);
        m_voxelPreview.OrNull()?.SceneObject.SetActive(true);
    }

    public void HidePreview() => m_voxelPreview.OrNull()?.SceneObject.SetActive(false);

    public void PositionPreview()
    {
        if (m_voxelPreview.OrNull()?.Transform is not { } preview)
            return;
        preview.LocalPosition = m_iconLocalPositionOffset;
        preview.LocalScale = m_iconLocalScale;
    }

    public void ReturnVoxelPreview()
    {
        if (m_pendingLoadFromDisk)
            PersistenceManager.Instance.OrNull()?.ForgetCallback(this);
        m_pendingLoadFromDisk = false;
        // Also one that ended with the button: the pool makes another.
        if (m_voxelPreview.IsHeld())
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_voxelPreview);
        m_voxelPreview = null;
        SetPreviewModel(null);
        SetPreviewIsLoaded(false);
    }

    /// <summary>Shows the preview as large as it fits, right before the face of the button. Photographs take the button's shape.</summary>
    protected void FitPreview(UIButton3DModelArc slot)
    {
        if (m_voxelPreview.OrNull() is not { Photo: not null } preview)
        {
            FitPreview(slot.Room);
            return;
        }
        preview.CutPhoto(slot);
        (m_iconLocalScale, m_iconLocalPositionOffset) = (Vector3.One, new Vector3(0, 0, -(slot.width / 2 + UiStyle.k_letterDepth) / k_flatness));
        PositionPreview();
    }

    /// <summary>Makes the preview as large as that, right before the face of the button.</summary>
    protected void FitPreview(Vector2 room)
    {
        if (m_voxelPreview.OrNull()?.TurningSize is not { X: > 0, Y: > 0 } size)
            return;
        float scale = MathF.Min(room.X / size.X, room.Y / size.Y);
        m_iconLocalScale = new Vector3(scale);
        m_iconLocalPositionOffset = new Vector3(0, 0, -size.X * scale / 2);
        PositionPreview();
    }

    protected override void ResetPreview()
    {
        m_carried = null;
        m_windowsAside.ComeBack();
        base.ResetPreview();
        if (m_voxelPreview.OrNull() is not { } preview)
            return;
        preview.SceneObject.SetParent(m_iconContainer, keepWorldPose: false);
        PositionPreview();
        preview.FaceUser();
    }

    protected virtual void VoxelLoadComplete()
    {
        SetPreviewIsLoaded(true);
        EvaluateDeployableState();
    }
}
