using System.Security.Cryptography;
using Platform.Storage;

namespace Brelun.Sharing;

/// <summary>
/// Bytes of saved files. A record is a class with public fields: each field is stored under its name, null not at all,
/// and a field that a file lacks keeps its initial value. Files never name types, so the reader says what it expects.
/// A digest before the record tells damaged files, which might still decode into something.
/// </summary>
[AnyThread]
public static class SaveFormat
{
    private static readonly ValueCodec s_codec = new(), s_ownCodec = new() { MaxValues = int.MaxValue };

    /// <summary>No record begins with this byte. Files without a digest begin with the record.</summary>
    private static ReadOnlySpan<byte> Mark => [0xC1, (byte)'B', (byte)'R', (byte)'L'];

    public static byte[] Write(object record)
    {
        byte[] content = s_codec.Encode(RecordMapper.ToValue(record));
        return [.. Mark, .. SHA256.HashData(content), .. content];
    }

    /// <exception cref="InvalidDataException">The bytes are damaged, hold no such record, or one that is far too large.</exception>
    public static T Read<T>(byte[] bytes) where T : class => Read<T>(bytes, s_codec);

    /// <summary>Reads what this program has saved itself, however large: all of it was in memory before.</summary>
    /// <exception cref="InvalidDataException">The bytes are damaged or hold no such record.</exception>
    internal static T ReadOwn<T>(byte[] bytes) where T : class => Read<T>(bytes, s_ownCodec);

    private static T Read<T>(byte[] bytes, ValueCodec codec) where T : class =>
        RecordMapper.FromValue(codec.Decode(bytes.AsSpan().StartsWith(Mark) ? Checked(bytes) : bytes), typeof(T)) as T
        ?? throw new InvalidDataException($"Not a {typeof(T).Name}");

    private static byte[] Checked(byte[] bytes)
    {
        int start = Mark.Length + SHA256.HashSizeInBytes;
        if (bytes.Length < start || !SHA256.HashData(bytes.AsSpan(start)).AsSpan().SequenceEqual(bytes.AsSpan(Mark.Length, SHA256.HashSizeInBytes)))
            throw new InvalidDataException("The file is damaged");
        return bytes[start..];
    }
}
