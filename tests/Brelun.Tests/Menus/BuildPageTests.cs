using Brelun.VoxelEditor;
using Brelun.Xr;
using Platform.Graphics;

namespace Brelun.Tests.Menus;

public sealed class BuildPageTests : RoomTest
{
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
        Drive(world, """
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
            """);
        ButtonBuildPremade button = In(world, () => world.FindAll<ButtonBuildPremade>().Single(thing => thing.IsDeploying()));
        MeshRenderer cubes = In(world, () => button.GetVoxelPreview()!.SceneObject.GetBelow<MeshRenderer>()!);
        Assert.False(cubes.IsEnabled);
        In(world, () => button.SceneObject.SetActive(false));
        Assert.True(cubes.IsEnabled);
        In(world, () => button.SceneObject.SetActive(true));
        Run(1);
        Assert.True(button.HasDeployable);
    }

    /// <summary>They come with the program.</summary>
    private World StartWithThumbnails()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        ShippedRecords.Build(templates, m_folder, Log);
        World world = AddWorld(new WorldOptions { Templates = templates, Shipped = new Platform.Storage.ShippedFiles(m_folder) });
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
