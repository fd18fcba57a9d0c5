namespace Brelun.Sharing;

/// <summary>Others may put anything into a table. What files couldn't store, or what goes beyond their share, stays out.</summary>
public sealed partial class PropertyClass
{
    private const int k_maxDepth = 8;

    /// <summary>Bytes; twice the longest text. All values of a component together still fit into one message.</summary>
    private const int k_longestValue = 20_000;

    /// <summary>Bytes that an entry takes besides its value, for names, boxes and the places in tables.</summary>
    private const int k_sizeOfEntry = 200;

    /// <summary>On which player's share each value lies, with its bytes.</summary>
    private readonly Dictionary<(int Component, string Key), (int Player, long Bytes)> m_shares = [];

    private void TakeIn(int componentId, PropertyTable table, Sender sender)
    {
        ByteShares shares = World.Service<ByteShares>();
        foreach ((string key, object? value) in table.ToArray())
        {
            if (m_shares.Remove((componentId, key), out (int Player, long Bytes) before))
                shares.Return(before.Player, before.Bytes);
            if (value is null)
                continue;
            if (Measure(value) + Measure(key) + k_sizeOfEntry is { } size && shares.TryTake(sender.PlayerNumber, size))
            {
                m_shares.Add((componentId, key), (sender.PlayerNumber, size));
                continue;
            }
            Log.Warning($"Refused a {value.GetType().Name} from player {sender.PlayerNumber}");
            table.Remove(key);
        }
    }

    private void ReturnShares()
    {
        ByteShares shares = World.Service<ByteShares>();
        foreach ((int player, long bytes) in m_shares.Values)
            shares.Return(player, bytes);
        m_shares.Clear();
    }

    internal static bool IsShort(object? value) => Measure(value) is <= k_longestValue;

    /// <summary>Bytes of a value; null when no file could hold it.</summary>
    private static long? Measure(object? value, int depth = 0) => value switch
    {
        null or bool or byte or int or long or float or Vector3 or Quaternion => 0,
        string text => text.Length * sizeof(char),
        byte[] bytes => bytes.Length,
        int[] numbers => numbers.Length * sizeof(int),
        string[] texts => MeasureAll(texts, depth),
        object?[] list when depth < k_maxDepth => MeasureAll(list, depth),
        PropertyTable table when depth < k_maxDepth => MeasureAll(table.Values, depth) + MeasureAll(table.Keys, depth),
        _ => null,
    };

    private static long? MeasureAll(IEnumerable<object?> values, int depth)
    {
        long sum = 0;
        foreach (object? value in values)
        {
            if (Measure(value, depth + 1) is not { } size)
                return null;
            sum += size + k_sizeOfEntry;
        }
        return sum;
    }
}
