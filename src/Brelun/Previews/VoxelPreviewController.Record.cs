using Brelun.Content;
using Brelun.VoxelEngine;
using static Brelun.Core.RemoteAssetDetails;

namespace Brelun.Previews;

/// <summary>The record that is stored beside a saved thing: the preview's voxels, and facts about the thing.</summary>
public sealed partial class VoxelPreviewController
{
    private SerializedVoxelVolume? m_serializedVolumeResult;
    private VoxelPreview? m_record;
    private Bounds m_whole;

    /// <summary>Makes a thumbnail here and now. Null for what has nothing to show.</summary>
    internal static VoxelPreview? MakeThumbnail(SceneObject thing)
    {
        VoxelPreviewController scanner = PoolManager.Instance.BorrowVoxelPreview(PoolManager.Instance.SceneObject);
        VoxelPreview? thumbnail = null;
        if (scanner.Scan(thing, serializeVolumeToo: true, null))
        {
            scanner.ForceCompleteScan();
            thumbnail = scanner.GetSerializedPreview();
        }
        PoolManager.Instance.ReturnVoxelPreviewToPool(scanner);
        return thumbnail;
    }

    /// <summary>Finds a thumbnail without a scan, for a scene that people go on with: its newest picture, with one thing of it for want of any.</summary>
    internal static VoxelPreview? FindThumbnail(Stage stage)
    {
        VoxelPreview? thumbnail = FindOneThing(stage);
        if (thumbnail is not null)
            ScenePhotographer.Instance.OrNull()?.AddPhotoTo(thumbnail);
        return thumbnail;
    }

    /// <summary>A figure as it is, or a toy as it came.</summary>
    private static VoxelPreview? FindOneThing(Stage stage)
    {
        SceneObject shown = FindShown(stage.SceneObject);
        if (shown == stage.SceneObject)
            return ShippedPreviews.FindMissingSign();
        return shown.Get<VoxelVolumeController>() is { LastShared: { } figure } ? new VoxelPreview { serializedVolume = figure } : ShippedPreviews.OfKind(shown);
    }

    /// <summary>The record that a scan has made. To be taken once, after the scan.</summary>
    public VoxelPreview? GetSerializedPreview()
    {
        if (m_serializedVolumeResult is null && Volume.IsWrittingFrames())
        {
            Log.Warning("attempt to get serialized preview but serialization task is not complete, attempting to fix");
            Volume.ForceCompleteSerializeVolume();
        }
        if (!m_scanReady)
        {
            Log.Error("The preview is not ready!");
            return null;
        }
        if (m_serializedVolumeResult is not { } voxels)
        {
            Log.Error("Something went wrong serializing the frames and we cannot complete this");
            return null;
        }
        VoxelPreview record = m_record ?? new VoxelPreview();
        (record.serializedVolume, record.physicalDimensions) = (voxels, m_targetPhysicalDimensions);
        if (record.objectType == (int)RemoteAssetType.ROOM_SCENE)
            ScenePhotographer.Instance.OrNull()?.AddPhotoTo(record);
        (m_serializedVolumeResult, m_record) = (null, null);
        return record;
    }

    public void LoadPreview(VoxelPreview aSavedPreview)
    {
        if (aSavedPreview.LoadPhoto() is { } photo)
        {
            ShowPhoto(photo);
            FaceUser();
            return;
        }
        if (aSavedPreview.serializedVolume is not { } voxels)
            return;
        CancelScan();
        HidePhoto();
        Volume.LoadFromSerializedVolume(voxels, useThreading: true);
        Volume.ChangeCollisionMode(CollisionMode.None, evaluateImmediately: true);
        m_targetPhysicalDimensions = aSavedPreview.physicalDimensions;
        (m_frontAngle, TurnOfWhole, Middle) = (aSavedPreview.m_frontAngle, aSavedPreview.m_turnOfWhole, aSavedPreview.m_middle);
        m_whole = Bounds.FromSize(aSavedPreview.m_wholeMiddle, aSavedPreview.m_wholeSize);
        FaceUser();
    }

    /// <summary>
    /// The box around all of a group or scene, as it lies around the thumbnail and on the same scale. Null when the
    /// thumbnail shows all.
    /// </summary>
    internal Bounds? FindWhole()
    {
        if (m_whole.Size == Vector3.Zero)
            return null;
        float scale = Transform.WorldScale.X / OwnScale;
        return new Bounds(m_whole.Center * scale, m_whole.Extents * scale).Transformed(Matrix4x4.CreateFromQuaternion(Rotation.FromEuler(0, TurnOfWhole, 0)));
    }

    private static VoxelPreview Describe(NetworkObject networkObject)
    {
        VoxelPreview record = DescribeContent(networkObject);
        if (networkObject is GroupController && networkObject.SceneObject.UnturnedColliderBounds(Collider.s_isSolid) is { } whole)
            (record.m_wholeMiddle, record.m_wholeSize) = (whole.Center - networkObject.Transform.Position, whole.Size);
        return record;
    }

    private static VoxelPreview DescribeContent(NetworkObject networkObject) => new()
    {
        title = networkObject.GetTitle(),
        description = networkObject.GetDescription(),
        objectType = (int)(networkObject is Stage ? RemoteAssetType.ROOM_SCENE : RemoteAssetType.MODEL),
        m_authorsCsvList = string.Join(',', networkObject.GetAuthorsListSerialized()),
        triangleCount = networkObject.GetTriangleCoundWithChildren(),
        externalDataProviders = networkObject.UsesExternalDataProvidersWithChildren ? 1 : 0,
        m_licenseMask = networkObject.GetLicenseMask(),
        m_memoryUse = networkObject.GetMemoryUse(),
        m_restricted = networkObject.GetIsRestrictedWithChildren(),
        m_frontAngle = FindFrontAngle(networkObject, networkObject.Transform.Forward),
    };

    /// <summary>Notes how the one thing is turned that stands for a group, or for a scene, which has no front: it shows its own face.</summary>
    private void NoteWhatIsShown(SceneObject part)
    {
        if (m_record is not { } record || part.GetAbove<NetworkObject>() is not { } thing || FindFrontAngle(thing, thing.Transform.Forward) is not { } own)
            return;
        (record.m_frontAngle, record.m_turnOfWhole) = (own, record.m_frontAngle is { } front ? front - own : 0);
    }

    /// <summary>Notes where the drawing lies in its space, which may be mostly empty: what is taken out by its picture stands where that was.</summary>
    private void NoteMiddle(Transform thing, VoxelVolume figure, VoxelBox drawn)
    {
        Vector3 middle = (drawn.BottomLeftFront.ToFloatVector() + drawn.TopRightBack.ToFloatVector() + Vector3.One) * (figure.VoxelSize / 2) - figure.Pivot;
        m_record?.m_middle = Quaternion.Inverse(thing.Rotation).Rotate(figure.Transform.ToWorldPoint(middle) - thing.Position);
    }

    /// <summary>What people make has its front wherever they see it: on the side that they look at as they save it.</summary>
    /// <param name="ahead">Where it looks.</param>
    internal static float? FindFrontAngle(NetworkObject thing, Vector3 ahead) => thing switch
    {
        Stage => null,
        ImageNetworkObject or TextNetworkObject or YoutubeNetworkObject => 0,
        VoxelVolumeController or GroupController => Vector3.Dot(ahead, GameCamera.main.Transform.Forward) > 0 ? 0 : 180,
        _ => 180,
    };
}
