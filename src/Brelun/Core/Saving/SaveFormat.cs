using Platform.Storage;

namespace Brelun.Core;

/// <summary>
/// Bytes of saved files. A record is a class with public fields: each field is stored under its name, null not at all,
/// and a field that a file lacks keeps its initial value. Files never name types, so the reader says what it expects.
/// Usable on any thread.
/// </summary>
public static class SaveFormat
{
    private static readonly ValueCodec s_codec = new();

    public static byte[] Write(object record) => s_codec.Encode(RecordMapper.ToValue(record));

    /// <exception cref="InvalidDataException">The bytes hold no such record.</exception>
    public static T Read<T>(byte[] bytes) where T : class =>
        RecordMapper.FromValue(s_codec.Decode(bytes), typeof(T)) as T ?? throw new InvalidDataException($"Not a {typeof(T).Name}");
}
