/*
 * Writes bytes to a file, drops its path onto a world and compares the text that floats up and the
 * number of pictures that stand there. Both tests go through Drop, which writes to one file name
 * again and again in a folder of the test's own. A world keeps its pictures from drop to drop, so
 * the expected counts add up.
 */
using Brelun.Content;
using Brelun.UI;
using Platform.Graphics;
using Tests.Shared;

namespace Brelun.Tests.Content;

public sealed class DroppedFileTests : RoomTest
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-drop-").FullName;

    /// <summary>As what somebody drops while it is still being written.</summary>
    [Fact]
    public void Of_a_file_without_an_end_one_is_told_so_and_sees_what_is_there()
    {
        byte[] noise = new byte[200 * 200 * 4];
        new Random(1).NextBytes(noise);
        byte[] png = PictureFile.ToPng(200, 200, noise);
        byte[] gif = new GifSketch(20, 10).Add(10).Add(20).Add(30).ToFile();
        World world = Start();
        Assert.Equal(("It is empty", 0), Drop(world, []));
        Assert.Equal(("Its end is missing", 0), Drop(world, png[..(png.Length / 2)]));
        // A zip archive opens with these four bytes; its directory belongs at the end, and only
        // noise is there.
        Assert.Equal(("Its end is missing", 0), Drop(world, [.. "PK\u0003\u0004"u8, .. noise[..900]]));
        Assert.Equal(("Its end is missing", 1), Drop(world, gif[..^20]));
        // The cut animation has already left one picture, so the whole one makes two.
        Assert.Equal(("", 2), Drop(world, gif));
    }

    [Fact]
    public void What_is_dropped_on_a_dead_line_stands_there_for_all_once_it_lives()
    {
        byte[] png = PictureFile.ToPng(20, 20, [.. Enumerable.Repeat(byte.MaxValue, 20 * 20 * 4)]);
        World a = StartOnline(), b = StartOnline();
        Relay.Deaden(a.Room);
        Run(12);
        Assert.Equal(("It comes onto the table<br>after this window", 0), Drop(a, png));
        Relay.Revive(a.Room);
        Drive(a, "click Reconnect");
        Run(8);
        // One picture in both worlds: the drop was neither lost nor sent twice.
        Assert.All([a, b], world => Assert.Single(world.FindAll<ImageNetworkObject>()));
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    /// <summary>What is said, and how many pictures stand there.</summary>
    private (string, int) Drop(World world, byte[] file)
    {
        string path = Path.Combine(m_folder, "file");
        File.WriteAllBytes(path, file);
        Drive(world, $"drop {path}\nwait 1.5");
        string told = string.Join('\n', world.FindAll<FloatingText>().Select(text => text.m_myText!.m_text));
        Run(10);
        return (told, world.FindAll<ImageNetworkObject>().Count());
    }
}
