/*
 * Measures two views in one world, one after the other: a page that gets its content from a local
 * server, and the voxel editor with its sliders at a large size. The server must run and its
 * address must be set before the page is opened.
 */
using Brelun.Services;
using Brelun.UI;
using Brelun.VoxelEditor;
using Cloud;
using Desktop.Graphics;
using Desktop.Window;

namespace Bench.Drawing;

/// <summary>Where people spend their time besides the first view: the Discover page, and a large model in its editor.</summary>
internal static class OtherViewsFigures
{
    private const int k_side = 90;

    internal static void Measure()
    {
        // Four levels up from the folder of the running program; the app must have been built as
        // Release for its shelf to be there.
        string shelf = Path.Combine(AppContext.BaseDirectory, "../../../../src/App/bin/Release/net10.0/shipped/shelf");
        using var services = CloudServer.Start(new CloudOptions { Shelf = shelf });
        using World world = FirstScene.Open();
        using World.Visit visit = world.Enter();
        world.Web.Home = Task.FromResult<Uri?>(services.Home);
        using var view = new GameView(new WindowOptions { IsHeadless = true });
        FirstScene.Play(world, "click Discover", "wait 4");
        FirstScene.Measure(world, view, "Discover page");

        ServiceManager.Instance.DisplayCreateNewServiceItemInterface(1, 0, default, Vector3.One, Quaternion.Identity);
        FirstScene.Play(world, "wait 0.2");
        // The sliders for the size are known by their maximum of 90. They are set before the
        // volume is spawned.
        foreach (UISlider3D slider in world.FindAll<UISlider3D>().Where(slider => slider.m_maxXValue == k_side))
            slider.SetValue(k_side);
        world.Find<VoxelCreatorController>()!.SpawnVoxelVolume();
        FirstScene.Play(world, "wait 2");
        FirstScene.Measure(world, view, "voxel editor");
    }
}
