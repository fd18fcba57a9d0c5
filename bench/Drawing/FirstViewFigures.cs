using Desktop.Graphics;
using Desktop.Window;

namespace Bench.Drawing;

/// <summary>The furnished room with both hands raised and toys on the table, at 1280 x 720.</summary>
internal static class FirstViewFigures
{
    internal static void Measure()
    {
        using World world = FirstScene.Open();
        using World.Visit visit = world.Enter();
        using var view = new GameView(new WindowOptions { IsHeadless = true });
        FirstScene.Measure(world, view, "first view");
    }
}
