/*
 * Measures the same room from a series of head poses, all in one world and one view. Each pose is
 * set once and then measured by the shared routine. The order matters: the first view is taken
 * before the head is moved, and the outdoor ones come after a change of mode that is not undone.
 */
using Brelun.Core;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Maths;

namespace Bench.Drawing;

/// <summary>The first view beside those of people who turn round, stand in other places or fly, at 1280 x 720.</summary>
internal static class RoomFigures
{
    internal static void Measure()
    {
        using World world = FirstScene.Open();
        using World.Visit visit = world.Enter();
        using var view = new GameView(new WindowOptions { IsHeadless = true });
        FirstScene.Measure(world, view, "first view");
        Look("turned round", new Vector3(0, 1.6f, 0), 10, 180);
        Look("to the window", new Vector3(0, 1.6f, 0), 10, -90);
        Look("to the sideboard", new Vector3(0, 1.6f, 0), 10, 90);
        Look("behind the table", new Vector3(0, 1.6f, 2.16f), 20, 180);
        Look("from a corner", new Vector3(2.9f, 1.6f, 3.4f), 15, 215);
        Look("above the rug", new Vector3(1.6f, 1.5f, 0.4f), 38, -135);
        // Holds for all that follows, so views of the room must be measured above this line.
        DeviceManager.Instance.ForceVRMode(true);
        Look("outdoors", new Vector3(0, 1.6f, 0), 20, 0);
        Look("outdoors, afar", new Vector3(-2.2f, 3.3f, -4.2f), 25, 28);

        void Look(string name, Vector3 place, float down, float round)
        {
            // Angles are in degrees: first how far the look goes down, then how far it turns
            // round, as in 20 and 180 behind the table.
            world.Xr.Rig.Head = new Pose(place, Rotation.FromEuler(down, round, 0));
            FirstScene.Measure(world, view, name);
        }
    }
}
