/*
 * Checks two points of reading zip archives: entry names in an older code page or UTF-8 come back
 * unchanged, and an archive with a second, 64-bit end record is refused. The second test builds
 * such an archive by hand from a plain one.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using Platform.Storage;

namespace Platform.Tests.Storage;

public sealed class ArchivesTests
{
    /// <summary>
    /// Size of the end record when no comment follows it, so it begins this far before the end of
    /// the file.
    /// </summary>
    private const int k_endOfArchive = 22;

    [Theory]
    [InlineData(850)]
    [InlineData(65001)]
    public void Names_with_umlauts_are_read_as_they_were_written(int codePage)
    {
        var file = new MemoryStream();
        // The provider covers older code pages; where it has none to give, UTF-8 is used. The
        // archive must be closed before reading, as that writes its list.
        using (var archive = new ZipArchive(file, ZipArchiveMode.Create, leaveOpen: true, CodePagesEncodingProvider.Instance.GetEncoding(codePage) ?? Encoding.UTF8))
            archive.CreateEntry("Möbel/größe.bin");

        Assert.Equal("Möbel/größe.bin", Archives.Open(file).Entries.Single().FullName);
    }

    [Fact]
    public void A_list_that_a_second_record_tells_of_is_not_read()
    {
        byte[] archive = Archives.Pack([("a", [1]), ("b", [2])]);
        Assert.Equal(2, Archives.Open(new MemoryStream(archive)).Entries.Count);

        int end = archive.Length - k_endOfArchive;
        uint list = BinaryPrimitives.ReadUInt32LittleEndian(archive.AsSpan(end + 16));
        byte[] second = new byte[56], pointer = new byte[20];
        "PK\x06\x06"u8.CopyTo(second);
        // Size of the rest of the record: 56 bytes less the first 12.
        second[4] = 44;
        second[24] = second[32] = 2;
        BinaryPrimitives.WriteUInt64LittleEndian(second.AsSpan(48), list);
        "PK\x06\x07"u8.CopyTo(pointer);
        BinaryPrimitives.WriteUInt64LittleEndian(pointer.AsSpan(8), (ulong)end);
        pointer[16] = 1;
        byte[] record = archive[end..];
        // Fills both entry counts with 0xFFFF, the zip format's sign that the real ones stand in
        // the 64-bit record.
        record.AsSpan(8, 4).Fill(0xFF);
        BinaryPrimitives.WriteInt32LittleEndian(record.AsSpan(16), end + second.Length + pointer.Length);
        Assert.Throws<InvalidDataException>(() => Archives.Open(new MemoryStream([.. archive[..end], .. second, .. pointer, .. record])));
    }
}
