using Brelun.VoxelEditor;
using Platform.Graphics;

namespace Brelun.Tests.Menus;

public sealed class BuildPageTests : RoomTest
{
    /// <summary>Off its button, onto an empty table.</summary>
    private const string k_takeGlider = """
        clear
        hand right -0.4 1.6 0.4
        click Build
        wait 0.3
        click Airplanes
        wait 1
        aim right Glider
        wait 0.3
        down right select
        wait 0.5
        """;

    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    [Fact]
    public void Things_from_the_catalogue_are_pulled_into_the_room_each_time_the_page_is_opened()
    {
        World world = StartWithThumbnails();
        Drive(world, """
            clear
            """);
        for (int i = 1; i <= 3; i++)
        {
            Drive(world, $"""
                hand right -0.4 1.6 0.4
                click Build
                wait 0.3
                {(i == 1 ? "click Airplanes" : "")}
                wait 1
                aim right Glider
                wait 0.3
                down right select
                wait 0.5
                aim right {i * 0.2 - 0.4},0.95,0.9
                wait 0.5
                up right select
                wait 0.2
                hand right -0.4 1.6 0.4
                click Mode
                wait 0.3
                """);
            Assert.Equal(i, In(world, () => StageOf(world).GetItemCount()));
        }
    }

    [Fact]
    public void What_is_held_as_its_page_closes_can_be_taken_again()
    {
        World world = StartWithThumbnails();
        Drive(world, k_takeGlider);
        ButtonBuildPremade button = In(world, () => world.FindAll<ButtonBuildPremade>().Single(thing => thing.IsDeploying()));
        MeshRenderer cubes = In(world, () => button.GetVoxelPreview()!.SceneObject.GetBelow<MeshRenderer>()!);
        Assert.False(cubes.IsEnabled);
        In(world, () => button.SceneObject.SetActive(false));
        Assert.True(cubes.IsEnabled);
        In(world, () => button.SceneObject.SetActive(true));
        Run(1);
        Assert.True(button.HasDeployable);
    }

    [Fact]
    public void What_is_held_as_the_line_breaks_is_put_down_and_comes_back_with_the_room()
    {
        World world = StartWithThumbnails();
        EnterDen(world);
        Run(4);
        Drive(world, k_takeGlider);
        Drive(world, "aim right 0,0.95,0.9\nwait 0.5");
        Assert.Equal(0, In(world, () => StageOf(world).GetItemCount()));
        Relay.Cut(world.Room);
        Run(0.3f);
        Drive(world, "up right select\nclick Reconnect\nwait 5");
        Assert.True(In(world, () => NetManager.Instance.IsOnline));
        Assert.Equal(1, In(world, () => StageOf(world).GetItemCount()));
    }

    /// <summary>They come with the program.</summary>
    private World StartWithThumbnails()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        ShippedRecords.Build(templates, m_folder, Log);
        World world = AddWorld(new WorldOptions { Templates = templates, Shipped = new Platform.Storage.ShippedFiles(m_folder) });
        world.Room.Network = Relay;
        In(world, () =>
        {
            Product.Start(world);
            GameSettings.Instance.SetPreferenceTutorialAtStart(false);
            GameSettings.Instance.SetEnablePlayMode(false);
        });
        Run(4);
        return world;
    }
}
