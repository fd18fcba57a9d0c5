/*
 * Encodes a voxel as 1, 4 or 5 bytes: state, red, green, blue and, if wanted, alpha. The first
 * byte tells a reader whether more follow, but not whether alpha is among them, so WriteTo and
 * ReadFrom must be given the same withAlpha.
 */
namespace Brelun.VoxelEngine;

/// <summary>The stored form: an empty voxel takes one zero byte, any other its state and colour.</summary>
public readonly partial record struct Voxel
{
    public enum SERIALIZATION_FORMAT { SRGB = 0, SRGBA = 1 }

    public static int GetByteSizeForFormat(SERIALIZATION_FORMAT format)
    {
        if (format is SERIALIZATION_FORMAT.SRGB or SERIALIZATION_FORMAT.SRGBA)
            return format == SERIALIZATION_FORMAT.SRGB ? 4 : 5;
        Log.Error($"invalid voxel format! {format}");
        return 0;
    }

    /// <summary>
    /// The count includes the first byte itself: in SRGB a 0 gives 1, and a 1 gives 4.
    /// </summary>
    public static int GetBytesToReadFromFirstByte(byte firstByte, SERIALIZATION_FORMAT format) =>
        firstByte == 0 ? 1 : GetByteSizeForFormat(format);

    /// <summary>Writes the record and answers its length.</summary>
    internal int WriteTo(Span<byte> bytes, bool withAlpha)
    {
        bytes[0] = (byte)State;
        // The colour of an inactive voxel is dropped and reads back as zero.
        if (State == VoxelState.Inactive)
            return 1;
        (bytes[1], bytes[2], bytes[3]) = (Color.R, Color.G, Color.B);
        if (!withAlpha)
            return 4;
        bytes[4] = Color.A;
        return 5;
    }

    internal static Voxel ReadFrom(ReadOnlySpan<byte> bytes, bool withAlpha, out int length)
    {
        length = GetBytesToReadFromFirstByte(bytes[0], withAlpha ? SERIALIZATION_FORMAT.SRGBA : SERIALIZATION_FORMAT.SRGB);
        if (bytes[0] == 0)
            return default;
        // Without stored alpha the voxel comes back opaque.
        return new Voxel((VoxelState)bytes[0], new Colour32(bytes[1], bytes[2], bytes[3], withAlpha ? bytes[4] : (byte)255));
    }
}
