/*
 * Encodes one value: Write picks a form by the runtime type, and tables, lists and table records
 * lead back to it one level deeper. Kinds that MessagePack lacks become extensions, a code and a
 * length before the body. That length has to be known first, so bodies of unknown size are written
 * into a buffer of their own and then copied. Each token or code chosen here is what Read goes by
 * to restore the type.
 */
using System.Buffers;
using System.Buffers.Binary;
using MessagePack;

namespace Platform.Storage;

public sealed partial class ValueCodec
{
    private void Write(ref MessagePackWriter writer, object? value, int depth)
    {
        // A list that holds itself would recurse without end; here it fails once depth reaches
        // 201. Read counts the levels in the same way, so both sides agree on what is too deep.
        if (depth > MaxDepth)
            throw new NotSupportedException("The value lies too deep, or holds itself");
        switch (value)
        {
            case null: writer.WriteNil(); break;
            case bool x: writer.Write(x); break;
            // The token tells the kinds of whole numbers apart.
            case byte x: writer.WriteUInt8(x); break;
            case int x: WriteInt(ref writer, x); break;
            // Written in full even when small: 5L as a short number would come back as an int.
            case long x: writer.WriteInt64(x); break;
            case float x: writer.Write(x); break;
            case string x: writer.Write(x); break;
            case byte[] x: writer.Write(x); break;
            case Vector3 x: WriteFloats(ref writer, k_vector, [x.X, x.Y, x.Z]); break;
            case Quaternion x: WriteFloats(ref writer, k_quaternion, [x.X, x.Y, x.Z, x.W]); break;
            case int[] x: WriteInts(ref writer, x); break;
            // Has to be matched before object?[], because a string[] is one too and would
            // otherwise come back as a plain list.
            case string[] x: WriteStrings(ref writer, x); break;
            case Dictionary<string, object?> x: WriteTable(ref writer, x, depth); break;
            case object?[] x: WriteList(ref writer, x, depth); break;
            default: WriteRecord(ref writer, value, depth); break;
        }
    }

    /// <summary>
    /// Takes the shortest form that still reads as an int: 100 fits in the token itself, 200
    /// becomes Int16 and 40000 Int32. The writer's own choice for 200 would be UInt8, which Read
    /// takes for a byte.
    /// </summary>
    private static void WriteInt(ref MessagePackWriter writer, int value)
    {
        if (value is >= -32 and <= 127)
            writer.Write((sbyte)value);
        else if (value == (short)value)
            writer.WriteInt16((short)value);
        else
            writer.WriteInt32(value);
    }

    /// <summary>
    /// The span is scoped, a promise that the writer doesn't keep it, so callers can pass values
    /// that lie on the stack.
    /// </summary>
    private static void WriteFloats(ref MessagePackWriter writer, sbyte code, scoped ReadOnlySpan<float> values)
    {
        int size = values.Length * 4;
        writer.WriteExtensionFormatHeader(new ExtensionHeader(code, size));
        Span<byte> bytes = writer.GetSpan(size);
        for (int i = 0; i < values.Length; i++)
            BinaryPrimitives.WriteSingleBigEndian(bytes[(i * 4)..], values[i]);
        // GetSpan only lends the room; without Advance the bytes would not count as written.
        writer.Advance(size);
    }

    private static void WriteInts(ref MessagePackWriter writer, int[] values)
    {
        writer.WriteExtensionFormatHeader(new ExtensionHeader(k_ints, values.Length * 4));
        Span<byte> bytes = writer.GetSpan(values.Length * 4);
        for (int i = 0; i < values.Length; i++)
            BinaryPrimitives.WriteInt32BigEndian(bytes[(i * 4)..], values[i]);
        writer.Advance(values.Length * 4);
    }

    private static void WriteStrings(ref MessagePackWriter writer, string?[] values)
    {
        var body = new ArrayBufferWriter<byte>();
        var inner = new MessagePackWriter(body);
        foreach (string? value in values)
            inner.Write(value);
        // Until the flush, the last bytes are missing from the body, and its length would be wrong
        // in the header.
        inner.Flush();
        WriteExtension(ref writer, k_strings, body.WrittenSpan);
    }

    private void WriteTable(ref MessagePackWriter writer, Dictionary<string, object?> table, int depth)
    {
        writer.WriteMapHeader(table.Count);
        foreach ((string key, object? value) in table)
        {
            writer.Write(key);
            Write(ref writer, value, depth + 1);
        }
    }

    private void WriteList(ref MessagePackWriter writer, object?[] list, int depth)
    {
        writer.WriteArrayHeader(list.Length);
        foreach (object? value in list)
            Write(ref writer, value, depth + 1);
    }

    private void WriteRecord(ref MessagePackWriter writer, object value, int depth)
    {
        // Looked up by the exact type: a class derived from an added one is not found.
        if (!m_recordsByType.TryGetValue(value.GetType(), out Record? record))
            throw new NotSupportedException($"A {value.GetType()} can be neither sent nor saved");
        if (record.ToBytes is { } toBytes)
        {
            WriteExtension(ref writer, record.Code, toBytes(value));
            return;
        }
        var body = new ArrayBufferWriter<byte>();
        var inner = new MessagePackWriter(body);
        // The table lies one level below its record, just as ReadExtension counts it.
        Write(ref inner, record.ToTable!(value), depth + 1);
        inner.Flush();
        WriteExtension(ref writer, record.Code, body.WrittenSpan);
    }

    private static void WriteExtension(ref MessagePackWriter writer, sbyte code, ReadOnlySpan<byte> body)
    {
        writer.WriteExtensionFormatHeader(new ExtensionHeader(code, body.Length));
        writer.WriteRaw(body);
    }
}
