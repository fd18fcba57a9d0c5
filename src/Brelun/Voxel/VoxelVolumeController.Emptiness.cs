using System.Runtime.CompilerServices;

namespace Brelun.VoxelEngine;

/// <summary>
/// Whether there is nothing to see in a model. While somebody draws a new one, the others have an empty one. What is still on its way, or
/// finds no memory here, is not empty.
/// </summary>
public sealed partial class VoxelVolumeController
{
    /// <summary>Blocks that were looked into, and whether anything is drawn there.</summary>
    private readonly ConditionalWeakTable<byte[], object> m_seenBlocks = [];

    internal override bool ShowsNothing
    {
        get
        {
            bool isEdited = m_myVolume.GetIsBeingEdited();
            if (!isEdited && m_myVolume.GetTriangleCount() > 0)
                return false;
            if ((isEdited || m_myVolume.IsWrittingFrames() || m_myVolume.Frames.Exists(frame => frame.IsDirty)) && m_myVolume.Frames.Exists(frame => frame.MayHaveVoxels))
                return false;
            return !HasSharedVoxels;
        }
    }

    /// <summary>Others can see it, or will without any more of its maker's doing.</summary>
    internal bool HasSharedVoxels
    {
        get
        {
            PropertyTable shared = Get<PropertyClass>()?.GetProperties(this) ?? [];
            VoxelGrid size = Grid(shared, k_volumeSize, default);
            int frames = shared.Get(k_numFrames, 0);
            bool isToCome = frames == 0 && !m_myVolume.GetIsBeingEdited() && !IsEditedByAnother;
            for (int i = 0; i < frames; i++)
            {
                var block = shared.GetValueOrDefault(k_frame + i) as byte[];
                if (block is not null && HoldsVoxels(block, size))
                    return true;
                // The name comes first, the bytes when they are sent.
                isToCome |= block is null || shared.GetValueOrDefault(k_frameId + i) is string name && name != FrameBlob.NameOf(block);
            }
            return isToCome && MayStillCome;
        }
    }

    /// <summary>Whether the model's voxels may still arrive: they are on their way, or somebody who has them is in the room.</summary>
    private bool MayStillCome =>
        m_networkView.OrNull() is { } view && (Get<PropertyClass>() is { IsStillSending: true } or { IsStillLoading: true }
            || IsThere(World.Room.FindPlayer(view.Maker)) || IsThere(view.Owner));

    private bool IsThere(Platform.Rooms.RoomPlayer? player) => player is not null && player != World.Room.LocalPlayer;

    private bool HoldsVoxels(byte[] block, VoxelGrid size) => (bool)m_seenBlocks.GetValue(block, _ =>
    {
        try
        {
            return Array.Exists(FrameBlob.Decompress(block, size, Voxel.SERIALIZATION_FORMAT.SRGB), voxel => voxel.Active);
        }
        catch (InvalidDataException)
        {
            // Somebody else may be able to read it.
            return true;
        }
    });
}
