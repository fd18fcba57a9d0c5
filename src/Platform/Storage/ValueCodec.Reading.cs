/*
 * Decodes one value: Read picks the type from the next token and hands tables, lists and
 * extensions to their own readers, which call Read again for what lies inside. Two limits travel
 * along: depth grows by one with each level, while valuesLeft goes by reference and shrinks over
 * the whole value. Exceptions of the reader may simply escape, since Decode wraps them in an
 * InvalidDataException. The cases must match the tokens and codes that Write chooses, or a value
 * comes back as another kind.
 */
using System.Buffers;
using System.Buffers.Binary;
using MessagePack;

namespace Platform.Storage;

public sealed partial class ValueCodec
{
    // Room to begin with: what the header claims is reserved only as it arrives.
    private const int k_firstCapacity = 64;

    private object? Read(ref MessagePackReader reader, int depth, ref int valuesLeft)
    {
        // The root has depth 0, so depth 200 is still read and 201 refused; a stack overflow could
        // not be caught by Decode. A list counts as a value itself: with MaxValues at 3, one of
        // two numbers fits, one of three does not.
        if (depth > MaxDepth || --valuesLeft < 0)
            throw new InvalidDataException("The value is too deep or too large");
        if (reader.TryReadNil())
            return null;
        byte token = reader.NextCode;
        // The token decides the type, not the size of the number: 200 comes back as a byte under
        // UInt8 and as an int under Int16. Tokens that Write does not use for a kind, such as
        // UInt16 or Float64, end in the exception.
        return token switch
        {
            MessagePackCode.True or MessagePackCode.False => reader.ReadBoolean(),
            MessagePackCode.UInt8 => reader.ReadByte(),
            MessagePackCode.Int64 => reader.ReadInt64(),
            MessagePackCode.Int32 or MessagePackCode.Int16 or MessagePackCode.Int8 => reader.ReadInt32(),
            MessagePackCode.Float32 => Finite(reader.ReadSingle()),
            _ => reader.NextMessagePackType switch
            {
                MessagePackType.Integer when token is <= MessagePackCode.MaxFixInt or >= MessagePackCode.MinNegativeFixInt => reader.ReadInt32(),
                MessagePackType.String => reader.ReadString(),
                MessagePackType.Binary => reader.ReadBytes()!.Value.ToArray(),
                MessagePackType.Map => ReadTable(ref reader, depth, ref valuesLeft),
                MessagePackType.Array => ReadList(ref reader, depth, ref valuesLeft),
                MessagePackType.Extension => ReadExtension(ref reader, depth, ref valuesLeft),
                _ => throw new InvalidDataException($"Unknown token {token}"),
            },
        };
    }

    /// <summary>
    /// If a name occurs twice, the last value stays. Names take nothing from valuesLeft, the values
    /// do.
    /// </summary>
    private Dictionary<string, object?> ReadTable(ref MessagePackReader reader, int depth, ref int valuesLeft)
    {
        int count = reader.ReadMapHeader();
        var table = new Dictionary<string, object?>(Math.Min(count, k_firstCapacity));
        for (int i = 0; i < count; i++)
        {
            string key = reader.ReadString() ?? throw new InvalidDataException("A table has an entry without a name");
            table[key] = Read(ref reader, depth + 1, ref valuesLeft);
        }
        return table;
    }

    private object?[] ReadList(ref MessagePackReader reader, int depth, ref int valuesLeft)
    {
        int count = reader.ReadArrayHeader();
        var list = new List<object?>(Math.Min(count, k_firstCapacity));
        for (int i = 0; i < count; i++)
            list.Add(Read(ref reader, depth + 1, ref valuesLeft));
        return [.. list];
    }

    /// <summary>
    /// Codes of the built-in kinds are tried first; records can't collide with them, as Add refuses
    /// codes below 16.
    /// </summary>
    private object ReadExtension(ref MessagePackReader reader, int depth, ref int valuesLeft)
    {
        ExtensionResult extension = reader.ReadExtensionFormat();
        switch (extension.TypeCode)
        {
            case k_vector:
                ReadOnlySpan<byte> vector = Whole(extension.Data, 12);
                return new Vector3(Float(vector, 0), Float(vector, 1), Float(vector, 2));
            case k_quaternion:
                ReadOnlySpan<byte> quaternion = Whole(extension.Data, 16);
                return new Quaternion(Float(quaternion, 0), Float(quaternion, 1), Float(quaternion, 2), Float(quaternion, 3));
            case k_ints:
                return ReadInts(extension.Data.ToArray());
            case k_strings:
                return ReadStrings(extension.Data, ref valuesLeft);
        }
        if (!m_recordsByCode.TryGetValue(extension.TypeCode, out Record? record))
            throw new InvalidDataException($"Unknown record {extension.TypeCode}");
        if (record.FromBytes is { } fromBytes)
            return fromBytes(extension.Data.ToArray());
        // The body is a message of its own and needs its own reader, but depth and valuesLeft
        // carry on, so records within records get no fresh limits.
        var inner = new MessagePackReader(extension.Data);
        return Read(ref inner, depth + 1, ref valuesLeft) is Dictionary<string, object?> table
            ? record.FromTable!(table)
            : throw new InvalidDataException($"Record {extension.TypeCode} is no table");
    }

    /// <summary>
    /// Twelve bytes give three numbers, no bytes an empty array. Nothing is taken from valuesLeft,
    /// since each number has its four bytes in the input and can't unfold into more.
    /// </summary>
    private static int[] ReadInts(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length % 4 != 0)
            throw new InvalidDataException("A list of numbers is cut off");
        var values = new int[bytes.Length / 4];
        for (int i = 0; i < values.Length; i++)
            values[i] = BinaryPrimitives.ReadInt32BigEndian(bytes[(i * 4)..]);
        return values;
    }

    /// <summary>
    /// No count is stored, so strings are read until the body ends. Each is taken from valuesLeft,
    /// because one byte is enough for an entry: a nil, for example, which gives a null.
    /// </summary>
    private static string[] ReadStrings(ReadOnlySequence<byte> bytes, ref int valuesLeft)
    {
        var reader = new MessagePackReader(bytes);
        var values = new List<string>();
        while (!reader.End)
        {
            if (--valuesLeft < 0)
                throw new InvalidDataException("The value is too large");
            values.Add(reader.ReadString()!);
        }
        return [.. values];
    }

    /// <summary>
    /// The length must fit exactly. ToArray also joins a body that lies in several segments, as a
    /// span needs one piece.
    /// </summary>
    private static ReadOnlySpan<byte> Whole(ReadOnlySequence<byte> bytes, int size) =>
        bytes.Length == size ? bytes.ToArray() : throw new InvalidDataException($"{bytes.Length} bytes where {size} belong");

    /// <summary>
    /// The index counts floats, not bytes: 2 starts at byte 8.
    /// </summary>
    private static float Float(ReadOnlySpan<byte> bytes, int index) => Finite(BinaryPrimitives.ReadSingleBigEndian(bytes[(index * 4)..]));

    /// <summary>A number as it was read, but zero for a broken one, which must cost neither a saved scene nor the running one.</summary>
    private static float Finite(float value) => float.IsFinite(value) ? value : 0;
}
