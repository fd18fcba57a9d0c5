using Brelun.Xr;

namespace Brelun.Tests.Menus;

public sealed class BuildPageTests : RoomTest
{
    [Fact]
    public void Things_from_the_catalogue_are_pulled_into_the_room_each_time_the_page_is_opened()
    {
        // The thumbnails come with the program.
        string folder = Directory.CreateTempSubdirectory("brelun-").FullName;
        try
        {
            TemplateCatalogue templates = Product.FindTemplates();
            ShippedRecords.Build(templates, folder, Log);
            World world = AddWorld(new WorldOptions { Templates = templates, Shipped = new Platform.Storage.ShippedFiles(folder) });
            In(world, () =>
            {
                Product.Start(world);
                GameSettings.Instance.SetPreferenceTutorialAtStart(false);
                GameSettings.Instance.SetEnablePlayMode(false);
            });
            Run(4);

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
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
