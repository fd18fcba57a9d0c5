/*
 * Saves and restores the brush's voxels, orientation, snap degrees and blend mode. Saving takes
 * two steps: PrepareForSave starts the serialization, whose callback puts the result in
 * m_serializedVolume, and SaveDataEvent writes that and clears it. Loading replaces unusable
 * settings with fallbacks.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelBrushController : I_SaveHook, I_LoadHook, I_VoxelVolumeSerializationComplete
{
    private const int k_dataModel = 2;
    private const string k_dataModelKey = "VB_DM";
    private const string k_voxelVolumeKey = "VB_VV";
    private const string k_orientationKey = "VB_BO";
    private const string k_snapDegreesKey = "VB_BS";
    private const string k_colorBlendKey = "VB_CB";

    private SerializedVoxelVolume? m_serializedVolume;

    /// <summary>To be called before the brush's object is saved.</summary>
    public void PrepareForSave()
    {
        // Cleared first, so that a snapshot from an earlier preparation can't be saved in place of
        // the new one.
        m_serializedVolume = null;
        GetVoxelVolume().GenerateSerializedVolume(this);
    }

    /// <summary>Drops what was prepared: it was not saved after all.</summary>
    public void DropPreparedSave() => m_serializedVolume = null;

    public void VolumeSerializationComplete(SerializedVoxelVolume? serializedVolume) => m_serializedVolume = serializedVolume;

    public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        // The save may come while frames are still being written. The check below passes only if
        // the forced completion has delivered its result through VoxelVolumeSerializationComplete
        // by then.
        if (m_serializedVolume is null && GetVoxelVolume().IsWrittingFrames())
            GetVoxelVolume().ForceCompleteSerializeVolume();
        if (m_serializedVolume is null)
            throw new InvalidOperationException("at SaveDataEvent we didn't find a serialized volume, did you forget to call PrepareForSave()?");
        persistence.SaveData(k_dataModelKey, k_dataModel);
        persistence.SaveData(k_orientationKey, m_brushOrientation);
        persistence.SaveData(k_voxelVolumeKey, m_serializedVolume);
        persistence.SaveData(k_colorBlendKey, (int)m_colorBlend);
        persistence.SaveData(k_snapDegreesKey, m_brushSnapDegrees);
        // A snapshot serves one save: another SaveDataEvent without a new PrepareForSave throws.
        m_serializedVolume = null;
    }

    public void LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        // A missing, mistyped or non-finite orientation becomes identity, while missing snap
        // degrees leave the present value.
        m_brushOrientation = persistence.LoadData(k_orientationKey) is Quaternion orientation && orientation.IsFinite() ? orientation : Quaternion.Identity;
        m_brushSnapDegrees = persistence.LoadData(k_snapDegreesKey) is float degrees ? degrees : m_brushSnapDegrees;
        // Only a stored NONE gives NONE; a missing key or another value ends as MULTIPLY. The
        // pattern matches an int, which is why saving casts the mode.
        m_colorBlend = persistence.ContainsData(k_colorBlendKey) && persistence.LoadData(k_colorBlendKey) is (int)ColorBlendMode.NONE
            ? ColorBlendMode.NONE
            : ColorBlendMode.MULTIPLY;
        // Without a snapshot the volume is left as it was, though the settings above have already
        // been taken over.
        if (persistence.ContainsData(k_voxelVolumeKey) && persistence.LoadRecord<SerializedVoxelVolume>(k_voxelVolumeKey) is { } snapshot)
            GetVoxelVolume().LoadFromSerializedVolume(snapshot, useThreading: false);
        else
            Log.Error("stored volume was null!");
    }
}
