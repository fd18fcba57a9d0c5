/*
 * Runs today's program on data folders from earlier versions. Each folder beneath Sharing/Earlier
 * gives one case to both tests: Open copies it into a temporary folder and opens the copy, so that
 * tests may write without changing the stored one. One test loads the scenes and settings in a
 * world, the other opens the accounts database twice and adds to it.
 */
using Brelun.Content;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Cloud.Accounts;
using Cloud.Things;
using Platform.Storage;

namespace Brelun.Tests.Sharing;

/// <summary>
/// Folders that earlier programs left, each named by its version: whatever changes, all of them go on here. Add one when a
/// version is given to people.
/// </summary>
public sealed class EarlierFolderTests : RoomTest
{
    private readonly string m_root = Directory.CreateTempSubdirectory("brelun").FullName;

    /// <summary>
    /// The folders themselves are the list: a new one becomes a case of both tests without a change
    /// here, with its name as the version.
    /// </summary>
    public static TheoryData<string> Versions =>
        [.. Directory.GetDirectories(Path.Combine(AppContext.BaseDirectory, "Sharing/Earlier")).Select(folder => Path.GetFileName(folder))];

    /// <summary>
    /// The base class winds up first, while the folder its worlds used is still there.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_root, recursive: true);
    }

    [Theory]
    [MemberData(nameof(Versions))]
    public void Scenes_and_settings_of_an_earlier_program_are_there(string version)
    {
        using DataFolder data = Open(version);
        World world = Start(data: data);
        Assert.True(In(world, () => !GameSettings.Instance.GetPlayModeEnabled()));
        Assert.NotNull(In(world, () => KeptScenes.Instance.FindSceneToGoOnWith()));

        // The numbers below are a demand on each stored folder: two airplanes, one text, one image
        // and a figure that isn't empty, and the airplanes again in the latest kept scene.
        Drive(world, "load layouts/A/01");
        Assert.Equal(2, world.FindAll<AirplaneController>().Count);
        Assert.Single(world.FindAll<TextNetworkObject>());
        Assert.Single(world.FindAll<ImageNetworkObject>());
        Assert.NotEqual(0, world.Find<VoxelVolumeController>()!.GetVoxelVolume().GetTriangleCount());
        Drive(world, "load kept/latest/scene");
        Assert.Equal(2, world.FindAll<AirplaneController>().Count);
    }

    [Theory]
    [MemberData(nameof(Versions))]
    public void Accounts_and_things_of_earlier_services_are_there_and_new_ones_join_them(string version)
    {
        using DataFolder data = Open(version);
        // The second round opens what the first has written, so data brought up to date once must
        // open again. The count is taken before adding: 1 from the stored folder, then 2.
        for (int start = 0; start < 2; start++)
        {
            using var accounts = new Database(data.PathOf("cloud/accounts.db"));
            var assets = new Assets(accounts, TimeProvider.System);
            Assert.Equal("Owl", assets.Find("owl")!.Title);
            Assert.NotNull(assets.Create("ann", "Cat", "It purrs"));
            Assert.Equal(1 + start, new Imports(accounts).Of("ann").Count);
            Assert.NotNull(new Imports(accounts).Add("ann", "Cat", 0, "/files/cat.png"));
        }
    }

    private DataFolder Open(string version)
    {
        string earlier = Path.Combine(AppContext.BaseDirectory, "Sharing/Earlier", version);
        // Goes by files, creating the folders they need, so an empty folder is not carried over.
        // Copying does not overwrite; it relies on a root that is new for each case.
        foreach (string file in Directory.GetFiles(earlier, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(m_root, Path.GetRelativePath(earlier, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        return DataFolder.Open(m_root);
    }
}
