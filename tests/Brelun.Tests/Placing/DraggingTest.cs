/*
 * Starts one world with the product running and the main menu dismissed, and gives derived tests
 * the means to fill the room and use the mouse in it. The Put methods spawn a thing and let some
 * frames pass so that it can settle. Mouse actions build on each other: DragOver and DragTo turn
 * things or points into pixels and call DragFrom, which takes, moves, rests and releases.
 * Simulated time passes only through Run, so a press or move has an effect only once frames follow
 * it.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Placing;

/// <summary>Somebody with a mouse before the empty table, and what he may drag there.</summary>
public abstract class DraggingTest : WorldTest
{
    private protected const float k_top = 0.92f;
    private protected const float k_half = 0.05f;

    private protected Desk Desk { get; }

    /// <summary>
    /// The constructor below runs before that of a derived class, so its frames use 1/72 whatever
    /// is set later.
    /// </summary>
    protected float FrameTime { get; set; } = 1 / 72f;

    protected DraggingTest()
    {
        AddWorld(new WorldOptions { Templates = Product.FindTemplates().AddFrom(typeof(Brick).Assembly) });
        using (World.Enter())
        {
            Product.Start(World);
            Brick.AddToCatalogue();
            GameSettings.Instance.SetPreferenceTutorialAtStart(false);
            GameSettings.Instance.SetEnablePlayMode(true);
        }
        Desk = new Desk(World);
        Run(1);
        // The menu is dismissed only after a second of frames, when the start has had time to run.
        using (World.Enter())
            MainMenuManager.Instance.DismissMainMenu();
    }

    /// <summary>One frame at least.</summary>
    private protected void Run(float seconds) => Step(Math.Max(1, (int)(seconds / FrameTime)), FrameTime);

    /// <returns>Where its middle is seen.</returns>
    private protected Vector2 OpenMenu()
    {
        // Frames must pass between press and release for the key to be seen as down; the second
        // afterwards lets the menu appear before it is measured.
        Desk.Press(Key.Tab);
        Run(0.1f);
        Desk.Release(Key.Tab);
        Run(1);
        using World.Visit visit = World.Enter();
        return Desk.ToWindow(WindowsInView.Menu!.WorldBounds.Center);
    }

    private protected void GoOutdoors()
    {
        using World.Visit visit = World.Enter();
        DeviceManager.Instance.ForceVRMode(true);
    }

    private protected PhysicsComponent Put(Vector3 foot)
    {
        using World.Visit visit = World.Enter();
        // The caller names the foot, but a brick is placed by its middle: a foot at 0.92 gives a
        // middle at 0.97.
        PhysicsComponent brick = Brick.Spawn(foot + new Vector3(0, k_half, 0));
        Run(0.3f);
        return brick;
    }

    private protected PhysicsComponent PutToy(ToysItems item, Vector3 place, float yaw)
    {
        using World.Visit visit = World.Enter();
        PhysicsComponent toy = SpawnToy(item, place, yaw);
        Run(0.5f);
        return toy;
    }

    private protected PhysicsComponent PutFigure(VoxelFigure figure, Vector3 foot, float yaw = 188)
    {
        using World.Visit visit = World.Enter();
        PhysicsComponent thing = figure.Spawn(foot, yaw).Get<PhysicsComponent>()!;
        Run(0.5f);
        return thing;
    }

    private protected static PhysicsComponent SpawnToy(ToysItems item, Vector3 place, float yaw) =>
        ItemManager.Instance.Spawn((int)item, ItemType.Toys, place, Rotation.FromEuler(0, yaw, 0), 0)!.Get<PhysicsComponent>()!;

    /// <summary>Without physics, as wide as a chair.</summary>
    private protected NetworkObject PutLargeBox(Vector3 middle, Vector3? size = null)
    {
        using World.Visit visit = World.Enter();
        NetworkObject box = Brick.SpawnPlain();
        // A given size goes straight to the transform and may differ by axis; otherwise the thing
        // is scaled evenly through its Interactible.
        if (size is { } scale)
            box.Transform.LocalScale = scale;
        else
            box.Get<Interactible>()!.LocalScaleTo(7);
        box.Transform.Position = middle;
        Run(0.3f);
        return box;
    }

    private protected Interactible PutPicture(Vector3 place, float turn)
    {
        const string address = "/files/card.png";
        using World.Visit visit = World.Enter();
        // The picture is stored in the web cache under the hash of its address before
        // InitializeWith asks for that address, so the order matters. The 800 bytes are 20 by 10
        // pixels of four bytes each.
        PersistentFileCacheManager.Instance.GetWebCache()
            .SaveByteArrayToPersistentModels(PictureFile.ToPng(20, 10, new byte[800]), GameUtils.GetSHA256(address), "img.png");
        var picture = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, GameUtils.WorldToStagePoint(place),
            Rotation.FromEuler(0, turn, 0), 0)!.Get<ImageNetworkObject>()!;
        picture.InitializeWith(address);
        picture.LocalSetCollisionMode(BrelunModel.CollisionMode.BasicBox);
        Run(0.3f);
        return picture.Get<Interactible>()!;
    }

    /// <summary>Where it is shown that the thing in the hand will stand; null while it is there.</summary>
    private protected Vector3? Ring => World.FindAll<MeshRenderer>().FirstOrDefault(static ring => ring.SceneObject.Name == "Landing spot")?.Transform.Position;

    private protected void MoveMouse(Vector2 to, float seconds)
    {
        Vector2 from = Desk.Mouse;
        // A time shorter than one frame gives no steps, and the mouse stays where it was.
        int frames = (int)(seconds / FrameTime);
        for (int i = 1; i <= frames; i++)
        {
            float part = (float)i / frames;
            // The curve starts and ends gently: a quarter of the time covers about 0.16 of the
            // way, half covers 0.5. The last step has part 1 and so lands exactly on the target.
            Desk.Move(Vector2.Lerp(from, to, part * part * (3 - 2 * part)));
            Run(0);
        }
    }

    private protected void Take(Component brick) => TakeAt(Desk.ToWindow(brick.Transform.Position));

    /// <summary>
    /// The button stays down on return; the caller must release it, as DragFrom does.
    /// </summary>
    private protected void TakeAt(Vector2 pixel)
    {
        MoveMouse(pixel, 0.2f);
        Desk.Press(Key.MouseLeft);
        Run(0.3f);
    }

    /// <summary>Takes up a game controller and looks at a thing, which points at it.</summary>
    private protected SimulatedGamepad PointByPadAt(Component thing)
    {
        SimulatedGamepad pad = World.Desk.Gamepad;
        Vector3 eye = World.Xr.Rig.Head.Position;
        // The head turns first, so that it already faces the thing when the stick is pressed.
        World.Xr.Rig.Head = new Pose(eye, Rotation.LookRotation(thing.Transform.Position - eye));
        pad.Buttons = GamepadButtons.LeftStick;
        Run(0.1f);
        pad.Buttons = GamepadButtons.None;
        Run(0.5f);
        return pad;
    }

    /// <summary>So that the mouse points there.</summary>
    /// <param name="seconds">For which the mouse rests there before it is let go.</param>
    private protected void DragOver(Component thing, Vector3 point, float seconds = 0.2f) => DragTo(thing, Desk.ToWindow(point), seconds);

    private protected void DragTo(Component thing, Vector2 pixel, float seconds) => DragFrom(Desk.ToWindow(thing.Transform.Position), pixel, seconds);

    /// <summary>Takes what is seen at a place by that.</summary>
    private protected void DragFrom(Vector2 from, Vector2 to, float seconds)
    {
        TakeAt(from);
        MoveMouse(to, 0.5f);
        Run(seconds);
        Desk.Release(Key.MouseLeft);
        // Gives a released thing time to fall and come to rest before the caller looks at it.
        Run(1.5f);
    }

    /// <summary>Whether a box is partly within furniture or its cushions.</summary>
    private protected bool IsInFurniture(Vector3 middle, Vector3 half, Quaternion rotation) =>
        World.Physics.OverlapBox(middle, half * 0.9f, rotation, new Collider?[1], Layers.k_room, triggers: true) > 0;

    private protected static Rect AreaOf(SceneObject thing) =>
        WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing.ColliderWorldBounds(static part => !part.IsTrigger)!.Value);
}
