using System.Buffers;
using MessagePack;

namespace Platform.Storage;

/// <summary>
/// Turns plain values into bytes and back, for the wire and for files alike. It knows a closed set of kinds: null,
/// bool, byte, int, long, float, string, <see cref="Vector3"/>, <see cref="Quaternion"/>, byte[], int[], string[],
/// object?[], tables with text keys, and the records added to it. Each comes back as exactly the kind it was. Bytes from
/// outside may be anything: they give a value or an <see cref="InvalidDataException"/>.
/// </summary>
public sealed partial class ValueCodec
{
    /// <summary>How deep lists, tables and records may lie within each other.</summary>
    public const int MaxDepth = 200;

    private const sbyte k_vector = 1;
    private const sbyte k_quaternion = 2;
    private const sbyte k_ints = 3;
    private const sbyte k_strings = 4;
    private const sbyte k_firstFreeCode = 16;

    private readonly Dictionary<Type, Record> m_recordsByType = [];
    private readonly Dictionary<sbyte, Record> m_recordsByCode = [];

    /// <summary>How many values one decoded value may hold in all: small bytes must not unfold into a full memory.</summary>
    public int MaxValues { get; init; } = 2_000_000;

    /// <summary>Adds a record of fixed size. Codes run from 16 to 127 and stay as they are for good.</summary>
    public void Add<T>(int code, int size, Action<T, Span<byte>> write, Func<ReadOnlySpan<byte>, T> read) where T : notnull =>
        Add(typeof(T), new Record((sbyte)code)
        {
            ToBytes = value =>
            {
                var bytes = new byte[size];
                write((T)value, bytes);
                return bytes;
            },
            FromBytes = bytes => bytes.Length == size ? read(bytes) : throw new InvalidDataException($"{bytes.Length} bytes are no {typeof(T).Name}"),
        });

    /// <summary>Adds a record that is written as a table.</summary>
    public void Add<T>(int code, Func<T, Dictionary<string, object?>> toTable, Func<Dictionary<string, object?>, T> fromTable) where T : notnull =>
        Add(typeof(T), new Record((sbyte)code) { ToTable = value => toTable((T)value), FromTable = table => fromTable(table) });

    public byte[] Encode(object? value)
    {
        var buffer = new ArrayBufferWriter<byte>();
        Encode(value, buffer);
        return buffer.WrittenSpan.ToArray();
    }

    /// <exception cref="NotSupportedException">The value is, or holds, something of an unknown kind.</exception>
    public void Encode(object? value, IBufferWriter<byte> into)
    {
        var writer = new MessagePackWriter(into);
        Write(ref writer, value, 0);
        writer.Flush();
    }

    /// <exception cref="InvalidDataException">The bytes hold no value, or more than one.</exception>
    public object? Decode(ReadOnlyMemory<byte> bytes)
    {
        var reader = new MessagePackReader(bytes);
        int valuesLeft = MaxValues;
        try
        {
            object? value = Read(ref reader, 0, ref valuesLeft);
            return reader.End ? value : throw new InvalidDataException("More bytes than the value has");
        }
        catch (Exception e) when (e is not (InvalidDataException or OutOfMemoryException))
        {
            throw new InvalidDataException("The bytes hold no value", e);
        }
    }

    private void Add(Type type, Record record)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(record.Code, k_firstFreeCode);
        m_recordsByCode.Add(record.Code, record);
        m_recordsByType.Add(type, record);
    }

    private sealed record Record(sbyte Code)
    {
        internal Func<object, byte[]>? ToBytes { get; init; }
        internal Func<ReadOnlySpan<byte>, object>? FromBytes { get; init; }
        internal Func<object, Dictionary<string, object?>>? ToTable { get; init; }
        internal Func<Dictionary<string, object?>, object>? FromTable { get; init; }
    }
}
