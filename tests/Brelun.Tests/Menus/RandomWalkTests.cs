using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;

namespace Brelun.Tests.Menus;

/// <summary>However one got there: the menu opens and closes, F opens the menu of a toy, and it can be taken and driven.</summary>
public sealed class RandomWalkTests : CloudTest
{
    private const int k_pressesBetweenLooks = 50;

    private const float k_roomForToy = 0.4f;

    [Theory]
    [MemberData(nameof(Walks.Seeds), MemberType = typeof(Walks))]
    public void Nobody_gets_stuck(int seed)
    {
        World world = StartWithCloud();
        World? friend = seed % 2 == 0 ? StartOnline() : null;
        var wanderer = new Wanderer(world, seed, frames => Step(frames));
        wanderer.Press(Key.Tab, "");
        int presses = Walks.Number("WALK_PRESSES", 500);
        for (int i = 1; i <= presses; i++)
        {
            if (friend is not null && i % 120 == 60)
                ChangeRoom(world, wanderer);
            wanderer.DoSomething();
            Assert.True(Log.Errors.Length == 0, $"Press {i} of walk {seed}:\n{string.Join('\n', Log.Errors)}\n\n{wanderer.Deeds}");
            if (i % k_pressesBetweenLooks == 0)
                Look(world, wanderer, $"after press {i} of walk {seed}");
        }
        Assert.Empty(Holdings.Of(world).Forgotten);
    }

    private static void ChangeRoom(World world, Wanderer wanderer)
    {
        wanderer.Note("change of room");
        In(world, () =>
        {
            if (NetManager.Instance.State != NetManager.NET_MANAGER_STATE.IN_ROOM)
                return;
            if (NetManager.Instance.IsOnline)
                NetManager.Instance.GoOffline();
            else
                NetManager.Instance.ConnectToOnlineRoom(s_den);
        });
    }

    private void Look(World world, Wanderer wanderer, string when)
    {
        wanderer.Note("look");
        for (int i = 0; i < 100 && !HasArrived(world); i++)
            Run(0.1f);
        Assert.True(HasArrived(world), $"There is no room {when}");
        // As people do who want to begin anew.
        for (int i = 0; i < 12; i++)
        {
            wanderer.Press(Key.Escape, "");
            Run(0.1f);
        }
        if (In(world, () => GameSettings.Instance.GetHandTrackingEnabled()))
            wanderer.Press(Key.F3, "");
        if (world.FindAll<UIText3D>().Exists(text => text.GetTextString().Contains("Reaching", StringComparison.Ordinal)))
            wanderer.Press(Key.V, "");
        wanderer.Press(Key.F5, "");
        wanderer.Press(Key.D2, "");
        Run(0.7f);

        Close();
        wanderer.Press(Key.Tab, "");
        Run(0.3f);
        Assert.True(IsMenuShown(), Tell("The menu doesn't open"));
        Close();
        UseToy(world, wanderer, Tell);

        // A menu that gave way to something comes back when that ends.
        void Close()
        {
            for (int i = 0; i < 4 && IsMenuShown(); i++)
            {
                wanderer.Press(Key.Escape, "");
                Run(0.5f);
            }
            Assert.False(IsMenuShown(), Tell("The menu doesn't close"));
        }

        bool IsMenuShown() => In(world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI());

        string Tell(string what) =>
            $"{what} {when}, with the mouse on {MouseIsOn(world)}. There is:\n"
            + $"{Drive(world, "texts").Replace('\n', ' ')}\n{string.Join('\n', Log.Lines.TakeLast(12))}\n\n{wanderer.Deeds}";
    }

    private static string? MouseIsOn(World world) => In(world, () => Aim.Find(world, world.Desk.Position).Hit?.Path);

    private void UseToy(World world, Wanderer wanderer, Func<string, string> tell)
    {
        // On the table, wherever that was moved.
        var place = new Vector3(0.1f, 1, 1);
        In(world, () => Clear(thing => Vector3.Distance(thing.Transform.LocalPosition, place) < k_roomForToy));
        SceneObject toy = SpawnToy<Interactible>(world, ToysItems.Horse, place).SceneObject;
        Run(1);
        Vector3 middle = toy.Get<Interactible>()!.GetBeacon()!.WorldBounds.Center;
        Assert.True(wanderer.PlaceOf(middle) is not null, tell($"The toy went to {middle}"));
        ClearSightOf(middle);
        wanderer.Move(wanderer.PlaceOf(middle)!.Value);
        Run(0.3f);
        wanderer.Press(Key.F, "on the toy");
        Run(0.3f);
        Assert.True(world.FindAll<EditModeContextMenu>().Count == 1, tell("F opens no menu"));
        wanderer.Press(Key.Escape, "");
        Run(0.5f);
        wanderer.Hold(true);
        Run(0.5f);
        Assert.True(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!.IsHoldingThing), tell("The toy can't be taken"));
        wanderer.Hold(false);
        Run(0.3f);
        wanderer.Press(Key.F, "on the toy");
        Run(0.3f);
        UIText3D? connect = world.FindAll<UIText3D>().Find(text => text.GetTextString() == "Connect");
        Assert.True(connect is not null, tell("There is no Connect"));
        ClearSightOf(connect.Transform.Position);
        wanderer.Click(wanderer.PlaceOf(connect.Transform.Position)!.Value, "Connect");
        Run(1.5f);
        Assert.True(In(world, () => GameManager.Instance.m_localConnectedToy == toy), tell("The toy can't be driven"));
        wanderer.Press(Key.Escape, "");
        Run(1);
        Assert.True(In(world, () => !GameManager.Instance.m_localConnectedToy.IsAlive() && BeaconTrackerManager.Instance.IsInEditMode()), tell("The drive doesn't end"));
        In(world, () => toy.Get<Interactible>()!.DespawnRequest());

        void ClearSightOf(Vector3 point) => In(world, () =>
        {
            Vector3 eye = GameCamera.main.Transform.Position;
            var sight = new Ray(eye, Vector3.Normalize(point - eye));
            Clear(thing => thing.SceneObject != toy && thing.GetBeacon()?.WorldBounds.Raycast(sight, out _) == true);
        });
    }

    /// <summary>Much has been put there by now.</summary>
    private static void Clear(Predicate<Interactible> isInTheWay)
    {
        foreach (Interactible thing in World.Current.FindAll<Interactible>().Where(thing => thing.IsNetworked && isInTheWay(thing)))
            thing.DespawnRequest();
    }

    private static bool HasArrived(World world) => In(world, () =>
        NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM
        && GameManager.Instance.GetStage() is { IsLoading: false }
        && PlayerManager.Instance.GetLocalPlayer() is { Age: > 1 });
}
