/*
 * Checks that ValueCodec returns each value as the type it was and refuses what it can't carry.
 * One codec serves nearly all tests. It knows two kinds of its own: Spot, a record of fixed size,
 * and Tree, which travels as a table. The sample values feed both the round trip and the test that
 * damages encoded bytes. For bytes from elsewhere the rule is that Decode gives a value or throws
 * InvalidDataException, and nothing else.
 */
using System.Buffers.Binary;
using System.Numerics;
using Platform.Storage;

namespace Platform.Tests.Storage;

public class ValueCodecTests
{
    private static readonly ValueCodec s_codec = MakeCodec();

    /// <summary>
    /// Some rows hold the same number as different types, such as 5 as byte and as long, or 200 as
    /// byte and as int. The empty int and object arrays do likewise, so a codec that kept only the
    /// content would fail.
    /// </summary>
    public static TheoryData<object?> Values =>
    [
        new TheoryDataRow<object?>(null), true, (byte)5, (byte)200, 0, -1, -33, 127, 128, 200, 40000, int.MinValue, 5L, long.MaxValue, 1.5f, "", "vöxel",
        new Vector3(1, -2, 3.5f), new Quaternion(0, 0.6f, 0, 0.8f), new byte[] { 1, 2, 3 }, new[] { 1, -2, 300000 },
        new[] { "a", "", "c" }, new object?[] { 1, null, "x" }, Array.Empty<int>(), Array.Empty<object?>(),
        new Dictionary<string, object?> { ["UM"] = 3, ["gone"] = null, ["inner"] = new Dictionary<string, object?> { ["P"] = 2f } },
        new Spot(7, 9),
        new Tree("root", [new Tree("leaf", []), new Tree("twig", [new Tree("bud", [])])]),
    ];

    [Theory]
    [MemberData(nameof(Values), DisableDiscoveryEnumeration = true)]
    public void Every_value_comes_back_as_the_kind_it_was(object? value)
    {
        object? back = s_codec.Decode(s_codec.Encode(value));

        // The types are compared on their own because equivalence looks at content.
        Assert.Equal(value?.GetType(), back?.GetType());
        Assert.Equivalent(value, back, strict: true);
    }

    [Fact]
    public void A_fixed_record_is_its_bytes_and_nothing_more()
    {
        byte[] bytes = s_codec.Encode(new Spot(0x704546A0, 3));
        Assert.Equal([0x70, 0x45, 0x46, 0xA0, 0, 0, 0, 3], bytes[^8..]);
    }

    [Fact]
    public void What_is_no_known_kind_is_refused_before_it_leaves()
    {
        Assert.Throws<NotSupportedException>(() => s_codec.Encode(DateTime.UnixEpoch));
        // A table that holds itself has no end. Encode must stop with an exception, since a stack
        // overflow couldn't be caught and would end the whole test run.
        var loop = new Dictionary<string, object?>();
        loop["self"] = loop;
        Assert.Throws<NotSupportedException>(() => s_codec.Encode(loop));
    }

    [Fact]
    public void Broken_numbers_read_as_zero() =>
        Assert.Equal(new Vector3(0, 1, 0), s_codec.Decode(s_codec.Encode(new Vector3(float.NaN, 1, float.PositiveInfinity))));

    [Fact]
    public void Deep_and_swelling_bytes_are_refused()
    {
        // In MessagePack 0x91 opens an array of one element and 0xC0 is nil, so this is 100,000
        // arrays inside each other.
        byte[] deep = [.. Enumerable.Repeat((byte)0x91, 100_000), 0xC0];
        Assert.Throws<InvalidDataException>(() => s_codec.Decode(deep));

        var small = new ValueCodec { MaxValues = 1000 };
        // An array of 65,535 empty tables. One byte of input each would become an object in
        // memory, which MaxValues has to limit.
        byte[] manyTables = [0xDC, 0xFF, 0xFF, .. Enumerable.Repeat((byte)0x80, 0xFFFF)];
        Assert.Throws<InvalidDataException>(() => small.Decode(manyTables));

        // Each record is a table that holds the next one.
        const int records = 50_000, bytesOfOne = 9;
        // The sizes agree with the bytes that really follow. A record takes 9 bytes, 6 of them
        // before its content, so its size is 3 for its own table and key, 9 for each later record
        // and 1 for the final nil. The last record says 4, the first 49,999 * 9 + 4 = 449,995.
        byte[] nested = [.. Enumerable.Range(1, records).SelectMany(i => OpenRecord((records - i) * bytesOfOne + 4)), 0xC0];
        Assert.Throws<InvalidDataException>(() => s_codec.Decode(nested));

        // The table claims 2,147,483,647 entries but brings one. The count must not be believed
        // before room is reserved for it.
        byte[] claimsTwoBillion = [0xDF, 0x7F, 0xFF, 0xFF, 0xFF, 0xA0, 0xC0];
        Assert.Throws<InvalidDataException>(() => s_codec.Decode(claimsTwoBillion));
    }

    [Fact]
    public void Changed_bytes_give_a_value_or_invalid_data()
    {
        var random = new Random(11);
        byte[][] sound = [.. Values.Select(row => s_codec.Encode(row.Data))];
        // Each round copies a sound encoding and overwrites one to three bytes. Any exception
        // other than InvalidDataException leaves the loop and fails the test; the fixed seed makes
        // the rounds repeatable.
        for (int i = 0; i < 200_000; i++)
        {
            byte[] bytes = [.. sound[random.Next(sound.Length)]];
            for (int change = random.Next(1, 4); change > 0; change--)
                bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            try
            {
                s_codec.Decode(bytes);
            }
            catch (InvalidDataException)
            {
            }
        }
    }

    /// <summary>
    /// Begins a record of Tree's kind, 84, and leaves it open: the head ends after the key of a
    /// table with one entry, so whatever follows becomes its value. The size counts from the
    /// table's byte on.
    /// </summary>
    private static byte[] OpenRecord(int size)
    {
        byte[] head = [0xC9, 0, 0, 0, 0, 84, 0x81, 0xA1, (byte)'x'];
        BinaryPrimitives.WriteInt32BigEndian(head.AsSpan(1), size);
        return head;
    }

    private static ValueCodec MakeCodec()
    {
        var codec = new ValueCodec();
        codec.Add<Spot>(83, 8,
            (spot, bytes) =>
            {
                BinaryPrimitives.WriteInt32BigEndian(bytes, spot.X);
                BinaryPrimitives.WriteInt32BigEndian(bytes[4..], spot.Y);
            },
            bytes => new Spot(BinaryPrimitives.ReadInt32BigEndian(bytes), BinaryPrimitives.ReadInt32BigEndian(bytes[4..])));
        // Children come back as an object array whose elements are already trees, hence the cast.
        // On damaged bytes a missing name or a wrong type throws other exceptions here, which the
        // codec must turn into InvalidDataException.
        codec.Add<Tree>(84,
            tree => new() { ["name"] = tree.Name, ["children"] = tree.Children },
            table => new Tree((string)table["name"]!, [.. ((object?[])table["children"]!).Cast<Tree>()]));
        return codec;
    }

    private sealed record Spot(int X, int Y);

    private sealed record Tree(string Name, Tree[] Children);
}
