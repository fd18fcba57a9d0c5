using System.IO.Compression;
using System.Security.Cryptography;

namespace Brelun.VoxelEngine;

/// <summary>
/// The stored and sent form of a frame: one record for each voxel, x outermost and z innermost, in a buffer that would
/// hold them all at full length, compressed. Sizes are known from elsewhere.
/// </summary>
[AnyThread]
internal static class FrameBlob
{
    /// <summary>Bytes that are unpacked at a time.</summary>
    private const int k_piece = 64 * 1024;

    internal static byte[] Compress(Voxel[] voxels, VoxelGrid size, Voxel.SERIALIZATION_FORMAT format)
    {
        bool withAlpha = format == Voxel.SERIALIZATION_FORMAT.SRGBA;
        int recordSize = Voxel.GetByteSizeForFormat(format);
        // A little more, so that records may be written without asking for the end.
        var buffer = new byte[size.Count * recordSize + 8];
        int at = 0;
        for (int x = 0; x < size.X; x++)
            for (int y = 0; y < size.Y; y++)
            {
                int index = size.IndexOf(x, y, 0);
                for (int z = 0; z < size.Z; z++, index += size.X * size.Y)
                    at += voxels[index].WriteTo(buffer.AsSpan(at), withAlpha);
            }
        using var stream = new MemoryStream();
        using (var gzip = new GZipStream(stream, CompressionLevel.Fastest))
            gzip.Write(buffer, 0, size.Count * recordSize);
        return stream.ToArray();
    }

    /// <exception cref="InvalidDataException">The bytes are no compressed frame.</exception>
    internal static Voxel[] Decompress(byte[] blob, VoxelGrid size, Voxel.SERIALIZATION_FORMAT format)
    {
        bool withAlpha = format == Voxel.SERIALIZATION_FORMAT.SRGBA;
        int recordSize = Voxel.GetByteSizeForFormat(format);
        using var gzip = new GZipStream(new MemoryStream(blob), CompressionMode.Decompress);
        byte[] buffer = new byte[k_piece];
        var voxels = GC.AllocateUninitializedArray<Voxel>(size.Count);
        int at = buffer.Length;
        for (int x = 0; x < size.X; x++)
            for (int y = 0; y < size.Y; y++)
            {
                int index = size.IndexOf(x, y, 0);
                for (int z = 0; z < size.Z; z++, index += size.X * size.Y)
                {
                    if (at > buffer.Length - recordSize)
                        ReadOn();
                    voxels[index] = Voxel.ReadFrom(buffer.AsSpan(at), withAlpha, out int length);
                    at += length;
                }
            }
        return voxels;

        // What is missing at the end is empty.
        void ReadOn()
        {
            int rest = buffer.Length - at;
            buffer.AsSpan(at).CopyTo(buffer);
            int read = gzip.ReadAtLeast(buffer.AsSpan(rest), buffer.Length - rest, throwOnEndOfStream: false);
            buffer.AsSpan(rest + read).Clear();
            at = 0;
        }
    }

    /// <summary>The name of a blob: its MD5 in upper-case hexadecimal.</summary>
    internal static string NameOf(ReadOnlySpan<byte> blob) => Convert.ToHexString(MD5.HashData(blob));
}

/// <summary>A block that was made of a frame, with its name.</summary>
internal sealed record CompressedFrame(byte[] Bytes, string Name)
{
    internal static CompressedFrame Of(Voxel[] voxels, VoxelGrid size, Voxel.SERIALIZATION_FORMAT format)
    {
        byte[] block = FrameBlob.Compress(voxels, size, format);
        return new CompressedFrame(block, FrameBlob.NameOf(block));
    }

    /// <summary>What this program shared comes back as the same array.</summary>
    internal bool Holds(byte[] block) => Bytes == block || Name == FrameBlob.NameOf(block);
}
