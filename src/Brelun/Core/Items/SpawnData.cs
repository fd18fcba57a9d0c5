using System.Buffers.Binary;
using Platform.Storage;

namespace Brelun.Core;

/// <summary>What every network instantiation carries: which item, and under which parent.</summary>
public sealed class SpawnData
{
    private const int k_wireCode = 83;
    private const int k_size = 12;

    public int itemId;
    public int itemType;

    /// <summary>0 is the stage.</summary>
    public int parentViewId;

    /// <summary>Lets the record travel through the room and into files.</summary>
    public static void AddTo(ValueCodec codec) => codec.Add<SpawnData>(k_wireCode, k_size, Serialize, Deserialize);

    public static void Serialize(SpawnData data, Span<byte> bytes)
    {
        BinaryPrimitives.WriteInt32BigEndian(bytes, data.itemId);
        BinaryPrimitives.WriteInt32BigEndian(bytes[4..], data.itemType);
        BinaryPrimitives.WriteInt32BigEndian(bytes[8..], data.parentViewId);
    }

    public static SpawnData Deserialize(ReadOnlySpan<byte> bytes) => new()
    {
        itemId = BinaryPrimitives.ReadInt32BigEndian(bytes),
        itemType = BinaryPrimitives.ReadInt32BigEndian(bytes[4..]),
        parentViewId = BinaryPrimitives.ReadInt32BigEndian(bytes[8..]),
    };
}
