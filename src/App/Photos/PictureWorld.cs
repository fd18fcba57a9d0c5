using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Platform;
using Platform.Scene;

namespace App;

/// <summary>The program for those who take pictures of it: nobody is asked anything, and errors are told in the terminal.</summary>
internal static class PictureWorld
{
    /// <summary>Frames until nothing moves any more.</summary>
    internal const int k_framesToRest = 144;

    private const float k_frameTime = 1 / 72f;

    internal static World Start()
    {
        var world = new World(new WorldOptions { Templates = Product.FindTemplates(), Log = new TextLog(Console.Error, LogLevel.Error) });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        GameSettings.Instance.SetPreferenceTutorialAtStart(false);
        return world;
    }

    /// <summary>Starts the program without the menu and the first scene, which would stand in the pictures.</summary>
    internal static World StartEmpty()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        world.Rest(k_framesToRest);
        MainMenuManager.Instance.SetCurrentMainMenu(null);
        GameManager.Instance.GetStage()!.ClearStage();
        return world;
    }

    internal static void Rest(this World world, int frames)
    {
        for (int i = 0; i < frames; i++)
            world.Step(k_frameTime);
    }
}
