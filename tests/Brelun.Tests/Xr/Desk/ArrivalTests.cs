using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Platform.Storage;

namespace Brelun.Tests.Xr;

/// <summary>Whatever somebody pulls or drops into the room stands where the mouse let it go, and somebody else sees it there too.</summary>
public sealed class ArrivalTests : RoomTest
{
    private const string k_slot = "/UI container/Main menu/Pages/Box A/Boxes/Box A/A/Window/Box A/0{0}/Icon/Voxel preview";

    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    [Fact]
    public void Whatever_way_a_thing_comes_it_stands_where_it_was_put()
    {
        ShippedRecords.Build(Product.FindTemplates(), m_folder, Log);
        string picture = Path.Combine(m_folder, "card.png");
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        World me = Start(shipped: new ShippedFiles(m_folder)), friend = Start();
        foreach (World world in (World[])[me, friend])
            In(world, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        Run(3);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(me, "head 0 1.6 0 0 20");

        var faults = new List<string>();
        foreach ((string name, string way) in (ReadOnlySpan<(string, string)>)
        [
            ("Horse", Build("Horse", 0, "Characters")),
            ("Blue dragon", Build("Blue dragon", 0)),
            ("Flying car", Build("Flying car", 1, "Cars")),
            ("Pickup truck", Build("Pickup truck", 0)),
            ("Biplane", Build("Biplane", 1, "Airplanes")),
            ("Glider", Build("Glider", 0)),
            ("Wind machine", Build("Wind machine", 1, "Tools")),
            ("Gravity", Build("Gravity", 0)),
            ("Owl", FromSlot(1)),
            ("Robot", FromSlot(2)),
            ("House", FromSlot(3)),
            ("Picture", $"mouse 900 560"),
        ])
        {
            Drive(me, $"clear\nwait 0.3\n{way}");
            if (name == "Picture")
                In(me, () => me.DropFile(picture, new Vector2(900 / 1280f, 1 - 560 / 720f)));
            Run(0.8f);
            if (FindFault(me, friend) is { } fault)
                faults.Add($"{name}: {fault}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>The page opens as it was left.</summary>
    /// <param name="back">So many pages.</param>
    private static string Build(string thing, int back, params ReadOnlySpan<string> on) =>
        string.Concat(((string[])["Build", .. Enumerable.Repeat("Back", back), .. on]).Select(button => $"mouseclick {button}\nwait 0.6\n"))
        + Pull($"\"{thing}\"");

    private static string FromSlot(int number) =>
        $"mouseclick Inventory\nwait 0.6\n{(number == 1 ? "mouseclick A\nwait 1\n" : "")}{Pull($"\"{string.Format(k_slot, number)}\"")}";

    private static string Pull(string thing) => $"mouse {thing}\nwait 0.4\ndrag 900 560 0.6";

    private string? FindFault(World me, World friend)
    {
        NetworkObject[] things = In(me, () => GameManager.Instance.GetStage()!.GetChildren().Where(child => !child.IsPartOfPerson).ToArray());
        if (things.Length != 1)
            return $"{things.Length} things came";
        NetworkObject thing = things[0];
        Camera eye = In(me, () => GameCamera.main);
        Vector3 sight = eye.Transform.Rotation.Rotate(new Vector3((900 / 640f - 1) * eye.HalfHeight * eye.Aspect, (1 - 560 / 360f) * eye.HalfHeight, 1));
        Bounds box = thing.SceneObject.ColliderWorldBounds(static collider => !collider.IsTrigger)!.Value;
        Vector3 place = thing.Transform.Position, toMiddle = box.Center - eye.Transform.Position, toUser = -toMiddle with { Y = 0 };
        bool isPicture = thing is ImageNetworkObject, drives = thing.Get<InputSocket>() is not null;
        // Pictures and panels are read from behind, and the wind blows away from the user.
        Vector3 front = isPicture || thing.Get<NetView>()!.GetSpawnData() is { itemType: (int)ItemType.Tools } ? -thing.Transform.Forward : thing.Transform.Forward;
        float aside = toMiddle.ProjectOnPlane(sight).Length();
        float turn = front.AngleTo(toUser);
        Run(5);
        if (aside > (isPicture ? 0.1f : 0.02f))
            return $"it stands {aside:0.000} m beside the mouse";
        if (thing.Transform.Up.Y < 0.97f || MathF.Abs(box.Min.Y - HomeRoom.TableTop.Y) > 0.01f)
            return $"it doesn't stand: {thing.Transform.Up}, foot at {box.Min.Y:0.000}";
        if (turn > (drives ? 95 : 30))
            return $"it looks {turn:0} degrees away from its user";
        if (Vector3.Distance(place, thing.Transform.Position) > 0.01f)
            return $"it went on to {thing.Transform.Position} from {place}";
        bool isShared = SeenBy(friend, thing) is { } copy && Vector3.Distance(copy.Transform.Position, thing.Transform.Position) < 0.01f && copy.Transform.Up.Y > 0.97f;
        return isShared ? null : "a friend sees it elsewhere";
    }
}
