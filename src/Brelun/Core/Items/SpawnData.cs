using System.Buffers.Binary;

namespace Brelun.Core;

/// <summary>What every network instantiation carries: which item, and under which parent.</summary>
public sealed class SpawnData
{
    public const byte k_wireCode = 83;
    private const int k_size = 12;

    public int itemId;
    public int itemType;

    /// <summary>0 is the stage.</summary>
    public int parentViewId;

    public static byte[] Serialize(SpawnData data)
    {
        byte[] bytes = new byte[k_size];
        BinaryPrimitives.WriteInt32BigEndian(bytes, data.itemId);
        BinaryPrimitives.WriteInt32BigEndian(bytes.AsSpan(4), data.itemType);
        BinaryPrimitives.WriteInt32BigEndian(bytes.AsSpan(8), data.parentViewId);
        return bytes;
    }

    public static SpawnData Deserialize(ReadOnlySpan<byte> bytes) => new()
    {
        itemId = BinaryPrimitives.ReadInt32BigEndian(bytes),
        itemType = BinaryPrimitives.ReadInt32BigEndian(bytes[4..]),
        parentViewId = BinaryPrimitives.ReadInt32BigEndian(bytes[8..]),
    };
}
