using Brelun.VoxelEngine;

namespace Brelun.Sharing;

/// <summary>The thumbnail of a saved object, with facts about it.</summary>
public sealed class VoxelPreview
{
    public SerializedVoxelVolume? serializedVolume;
    public Vector3 physicalDimensions = Vector3.One;
    public string title = "";
    public string description = "";
    public int objectType;
    public int versionNumber = 2;
    public string? m_authorsCsvList;
    public int triangleCount;
    public int externalDataProviders;
    public int m_licenseMask;
    public long m_memoryUse;
    public bool m_restricted;

    /// <summary>Degrees by which it is turned to look at the user. Older records don't know.</summary>
    public float? m_frontAngle;

    /// <summary>See <see cref="VoxelPreviewController.TurnOfWhole"/>. Older records lack it.</summary>
    public float m_turnOfWhole;

    /// <summary>See <see cref="VoxelPreviewController.Middle"/>. Older records lack it.</summary>
    public Vector3 m_middle;

    /// <summary>The box around a group, of which the thumbnail shows one thing. Older records lack it.</summary>
    public Vector3 m_wholeMiddle, m_wholeSize;

    /// <summary>A JPEG of a whole scene, which is shown in place of the voxels. Null for single things, in older records, and where nobody drew the scene.</summary>
    public byte[]? m_photo;

    /// <summary>How much of the photograph's width and height its things take, around its middle. Older records don't know.</summary>
    public float m_filledWidth = 1, m_filledHeight = 1;

    /// <summary>Points of a photograph's longest side: what others publish may have any size.</summary>
    private const int k_largestPhoto = 1024;

    /// <summary>Null without a photograph, and for one that is damaged or too large.</summary>
    public FramedPhoto? LoadPhoto() =>
        m_photo is { } file && PictureFile.SizeOf(file) is ( <= k_largestPhoto, <= k_largestPhoto) && PictureFile.Load(file) is { } picture
            ? new FramedPhoto(picture, (m_filledWidth, m_filledHeight) is ( > 0 and <= 1, > 0 and <= 1) ? new Vector2(m_filledWidth, m_filledHeight) : Vector2.One)
            : null;
}
