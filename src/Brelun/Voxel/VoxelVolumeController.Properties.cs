/*
 * Ties the volume's settings and frames to the property table that peers share and that is saved.
 * The constructor pairs each setting's key with an action on the volume. Allows judges a table
 * without applying it; OnPropertiesChanged checks one, makes room, takes the settings, and then
 * sees to frames, chunks and voxels in that order. A model without room is left out, and is then
 * judged and applied by its whole table, because the volume has missed changes.
 */
using System.Globalization;

namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolumeController : I_BeforeSaveHook
{
    /// <summary>
    /// A higher number needs a further step in PerformDataModelConversion.
    /// </summary>
    private const int k_dataModelVersion = 9;

    /// <summary>
    /// Stored tables hold these keys, and the conversion looks them up: another spelling would no
    /// longer find the old values.
    /// </summary>
    private const string k_voxelSize = "VOX_S";
    private const string k_volumeSize = "VOX_VOL_S";
    private const string k_chunkSizes = "VOX_CHU_S";
    private const string k_largestChunk = "VOX_CHM";
    private const string k_meshingMode = "VOX_ME_R";
    private const string k_collisionMode = "VOX_C";
    private const string k_material = "VOX_M";
    private const string k_selfShading = "VOX_SH";
    private const string k_is2D = "VOX_2";

    // Frames travel beside the others, as soon as they are compressed: one key for each.
    private const string k_numFrames = "VOX_N_F";
    /// <summary>
    /// The hyphen keeps the two apart: "VOX_F-3" is a block and "VOX_FI-3" its name, and neither
    /// prefix begins the other.
    /// </summary>
    private const string k_frame = "VOX_F-";
    private const string k_frameId = "VOX_FI-";

    /// <summary>Most letters in the name of a frame's block, which is made of the block's bytes.</summary>
    private const int k_longestName = 100;

    private readonly SharedValues m_shared;
    private readonly SharedValue<float> m_voxelSize;
    private readonly SharedValue<Vector3> m_volumeSize;
    private readonly SharedValue<Vector3> m_chunkSizes;
    private readonly SharedValue<int> m_largestChunk;
    private readonly SharedValue<MeshingMode> m_meshingMode;
    private readonly SharedValue<float> m_selfShading;
    private readonly SharedValue<CollisionMode> m_collisionMode;
    private readonly SharedValue<int> m_material;
    private readonly SharedValue<bool> m_is2D;

    /// <summary>The volume holds the values while it is edited; they are shared when that ends.</summary>
    public VoxelVolumeController()
    {
        // m_myVolume is still null here. The actions below read it only when they run, so
        // OnCreated must set it before it calls Join.
        m_shared = new SharedValues(this) { AllowsToo = AllowsOfFrames };
        m_voxelSize = m_shared.Add(k_voxelSize, 0f, size => m_myVolume.VoxelSize = size);
        m_volumeSize = m_shared.Add(k_volumeSize, Vector3.Zero, Resize);
        m_chunkSizes = m_shared.Add(k_chunkSizes, Vector3.Zero, size => m_myVolume.ChunkSize = Grid(size));
        m_largestChunk = m_shared.Add(k_largestChunk, k_defaultMaxChunkSize, size => m_maxChunkSize = size);
        m_meshingMode = m_shared.Add(k_meshingMode, MeshingMode.Greedy, mode => m_myVolume.MeshingMode = mode);
        m_selfShading = m_shared.Add(k_selfShading, 0f, intensity => m_myVolume.SelfShadingIntensity = intensity);
        m_collisionMode = m_shared.Add(k_collisionMode, CollisionMode.None, mode => m_myVolume.m_collisionMode = mode);
        m_material = m_shared.Add(k_material, 0, ShowMaterial);
        m_is2D = m_shared.Add(k_is2D, false, is2D => m_myVolume.MarkAs2DVoxel(is2D));
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.VOXEL_VOLUME_COMPONENT;
    public int GetDataModelVersion() => k_dataModelVersion;

    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) =>
        IsFrame(propertyKey) ? PROPERTY_METADATA.BINARY_BLOB : PROPERTY_METADATA.NONE;

    /// <summary>Whether a property holds the voxels of a frame. Another one has their name.</summary>
    internal static bool IsFrame(string propertyKey) => propertyKey.StartsWith(k_frame, StringComparison.Ordinal);

    /// <summary>What is saved holds the newest frames, also those that are still being drawn.</summary>
    /// <exception cref="InvalidOperationException">One of them can't be had: the model would lack what was drawn last.</exception>
    public void OnBeforeSaveDataEvent()
    {
        // Three cases: the owner in an edit makes drafts, the owner outside one compresses what is
        // dirty, and a peer that doesn't own the view starts neither and isn't stopped by the
        // check at the end.
        bool isEdited = m_myVolume.GetIsBeingEdited(), mayWrite = !isEdited && IsNetworkViewMine;
        if (isEdited && IsNetworkViewMine)
            m_drafts = MakeDrafts();
        if (mayWrite && !m_myVolume.IsWrittingFrames())
            PerformWriteFrameProperties();
        m_myVolume.ForceCompleteWriteFrames();
        if (mayWrite && HasUnsharedFrames)
            throw new InvalidOperationException("A voxel frame can't be compressed");
    }

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        // While the model was left out, changes were not applied, so the few that come now are not
        // enough. TryAgain relies on this too: it passes an empty table.
        PropertyTable changed = IsLeftOut ? Get<PropertyClass>()!.GetProperties(this) ?? propertiesThatChanged : propertiesThatChanged;
        if (!AreReasonable(changed))
            return;
        int frames = changed.Get(k_numFrames, m_myVolume.NumFrames);
        // Must come before the settings are taken, as those resize the volume. On failure the
        // volume keeps its old state, and Miss plans the next try.
        IsLeftOut = !m_myVolume.TryMakeRoom(Grid(changed, k_volumeSize, m_myVolume.Size), Grid(changed, k_chunkSizes, m_myVolume.ChunkSize), frames);
        if (IsLeftOut)
        {
            Miss();
            return;
        }

        (MeshingMode mode, float shading) = (m_myVolume.MeshingMode, m_myVolume.SelfShadingIntensity);
        m_shared.Take(changed);
        // Mode and shading are compared with the values noted before Take, so sending the same
        // ones again builds nothing. For the collision mode its key alone is enough.
        bool remesh = mode != m_myVolume.MeshingMode || !Scalar.Approximately(shading, m_myVolume.SelfShadingIntensity) || changed.ContainsKey(k_collisionMode);
        bool reshape = changed.ContainsKey(k_voxelSize) || changed.ContainsKey(k_volumeSize) || changed.ContainsKey(k_chunkSizes);
        // Frames are added here but not removed. From 1 to 3 frames the loop runs twice, and each
        // round sets reshape, so that chunks are allocated for the new ones.
        for (; m_myVolume.NumFrames < frames; reshape = true)
            m_myVolume.AddFrame(m_myVolume.NumFrames);
        if (reshape)
        {
            m_myVolume.CreateChunks(onlyAllocate: true);
            m_myVolume.PutPivotInMiddle();
        }
        for (int i = 0; i < m_myVolume.NumFrames; i++)
        {
            // A frame with a new block is decoded from it; one without is rebuilt from the voxels
            // it has, and only if shape or looks changed.
            if (changed.GetValueOrDefault(k_frame + i) is byte[] blob)
            {
                if (!IsShownDraft(i, blob))
                    m_myVolume.Frames[i].FromCompressedByteArray(blob, useThreading: true, isEcho: true);
            }
            else if (reshape || remesh)
                m_myVolume.Frames[i].UpdateAllChunks(immediate: false);
        }
    }

    public bool Allows(PropertyTable sent)
    {
        if (!IsLeftOut)
            return AreReasonable(sent);
        // The volume's own values are out of date here, so what was sent is laid over a copy of
        // the shared table. A new frame count is thus judged with the shared size, not with the
        // volume's.
        var whole = new PropertyTable(Get<PropertyClass>()!.GetProperties(this)!);
        foreach ((string key, object? value) in sent)
            whole[key] = value;
        return AreReasonable(whole);
    }

    /// <summary>
    /// Values that the table lacks come from the volume, so even a single changed one is judged
    /// together with the rest.
    /// </summary>
    private bool AreReasonable(PropertyTable changed) => VoxelVolume.AreReasonable(Grid(changed, k_volumeSize, m_myVolume.Size),
        Grid(changed, k_chunkSizes, m_myVolume.ChunkSize), changed.Get(k_voxelSize, m_myVolume.VoxelSize), changed.Get(k_numFrames, m_myVolume.NumFrames));

    /// <summary>
    /// Judges values in the form in which they are sent: a block is a long there, though
    /// OnPropertiesChanged finds a byte array. Null means that the key has nothing to do with
    /// frames.
    /// </summary>
    private static bool? AllowsOfFrames(string key, object? wired)
    {
        if (key == k_numFrames)
            return wired is int;
        if (IsFrame(key))
            return wired is long && EndsWithFrame(key, k_frame);
        if (key.StartsWith(k_frameId, StringComparison.Ordinal))
            return wired is string { Length: <= k_longestName } && EndsWithFrame(key, k_frameId);
        return null;
    }

    /// <summary>
    /// NumberStyles.None takes digits only: a sign, a blank, an empty rest or a number too large
    /// for an int is refused, so the frame can't be negative.
    /// </summary>
    private static bool EndsWithFrame(string key, string part) =>
        int.TryParse(key.AsSpan(part.Length), NumberStyles.None, null, out int frame) && frame < VoxelVolume.k_mostFrames;

    private void Resize(Vector3 voxels)
    {
        // Compared as whole voxels, so a size that is already there doesn't touch the frames.
        VoxelGrid size = Grid(voxels);
        if (size != m_myVolume.Size)
            m_myVolume.UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData: false);
    }

    private void ShowMaterial(int index)
    {
        if (index != m_currentMaterialIndex)
            ChangeMaterial(index);
    }

    /// <summary>
    /// The casts cut off fractions: 31.9 becomes 31.
    /// </summary>
    private static VoxelGrid Grid(Vector3 size) => new((int)size.X, (int)size.Y, (int)size.Z);

    /// <summary>
    /// A value of another type counts as missing.
    /// </summary>
    private static VoxelGrid Grid(PropertyTable table, string key, VoxelGrid otherwise) =>
        table.GetValueOrDefault(key) is Vector3 size ? Grid(size) : otherwise;
}
