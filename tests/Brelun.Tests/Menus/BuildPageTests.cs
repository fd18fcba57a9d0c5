using Brelun.Xr;

namespace Brelun.Tests.Menus;

public sealed class BuildPageTests : RoomTest
{
    [Fact]
    public void A_thing_from_the_catalogue_is_pulled_into_the_room()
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
                click Build
                wait 0.3
                click Airplanes
                wait 1
                aim right Glider
                wait 0.3
                down right select
                wait 0.5
                aim right 0.2,0.95,0.9
                wait 0.5
                up right select
                wait 0.2
                """);

            Assert.Equal(1, In(world, () => StageOf(world).GetItemCount()));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
