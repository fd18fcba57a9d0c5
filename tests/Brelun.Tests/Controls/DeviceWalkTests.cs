/*
 * Walks through the product as a user would, by scripts of mouse, keys and waits that Drive plays
 * line by line, and reads the world afterwards to see what came of them. Each test sets m_world
 * first, and the helpers all work on that. One_does_everything runs the helpers in a fixed order
 * on each device, so each has to leave menu, hands and stage fit for the next. Targets in a script
 * are pixels, names, paths or world places put into text by Write.
 */
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.VoxelEngine;

namespace Brelun.Tests.Controls;

/// <summary>Mouse and keys do the same on every device, and with bare hands.</summary>
public sealed class DeviceWalkTests : RoomTest
{
    /// <summary>
    /// Both pieces end with a line break, so they can be put before other commands as they are.
    /// </summary>
    private const string k_spawnHorse = "spawn Horse 0 0.95 1\n";
    private const string k_pointAtHorse = "wait 0.5\nmouse /Stage/Horse\nwait 0.7\n";

    private World m_world = null!;

    public static TheoryData<string, bool> Hands => new()
    {
        { "desktop", true }, { "headset", false }, { "headset", true }, { "seethrough", false }, { "glasses", false }, { "goggles", false }, { "table", false },
    };

    /// <summary>
    /// Looked up by its path at each read, so it finds the new horse after a clear and a spawn. It
    /// fails while there is none.
    /// </summary>
    private Vector3 Horse => In(m_world, () => m_world.FindObject("/Stage/Horse")!.Transform.Position);

    [Theory]
    [MemberData(nameof(Hands))]
    public void One_does_everything(string device, bool areBare)
    {
        // The choice of bare hands is a preference, written by prepare as 1 or 0.
        m_world = Start(isFirstStart: true, device: device, prepare: world => world.Data.Preferences.Set("GameOptions_HT", areBare ? 1 : 0));
        Drive(m_world, $"mouse 640 200\nuntil 5 No\nwait 1.2\nmouseclick No\nuntil 5 Settings\nwait 0.5\nkeyboard Tab\n{k_spawnHorse}");
        OpenItsMenu("keyboard F");
        OpenItsMenu("keyboard LeftAlt down\nwait 0.1\nkeyboard MouseLeft 0.1\nkeyboard LeftAlt up");
        AssertMoves("keyboard MouseLeft down\nwait 0.4\nmouse 800 250 0.4\nwait 0.2\nkeyboard MouseLeft up\nwait 0.5");
        CarryAcrossThePicture();
        // The horse was carried about, so it is replaced by a new one at the known place before it
        // is driven.
        Drive(m_world, $"clear\n{k_spawnHorse}wait 0.5");
        ShowMenu(false);
        AssertMoves("keyboard F\nuntil 1 Connect\nwait 0.3\nmouseclick Connect\nwait 0.5\nkeyboard W 1\nkeyboard Escape\nwait 1.5");
        SaveAndLoad();
        UseTheDisc();
        DrawTenVoxels();
        GoOnline();
        Assert.Empty(Holdings.Of(m_world).Forgotten);
    }

    /// <summary>Its own menu lies under no mouse, but that of a hand which keeps still does, once the mouse comes near.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("keyboard V")]
    public void The_other_bare_hand_presses_the_menu_by_its_ray_or_its_finger(string reach)
    {
        // L latches the right hand on the horse and D1 gives the mouse to the left one. An empty
        // reach leaves that hand pointing by its ray.
        m_world = Start();
        Drive(m_world, $"mouse 640 200\nwait 0.2\nkeyboard F3\nkeyboard Tab\n{k_spawnHorse}{k_pointAtHorse}keyboard L\nkeyboard D1\n{reach}\nwait 0.3");
        Transform disc = In(m_world, () => m_world.FindAll<CHUIButtonMain>().First(each => each.SceneObject.IsActiveInHierarchy).Transform);
        // The disc is folded up as long as the mouse is far away.
        Assert.True(disc.WorldScale.X < 0.01f);
        Drive(m_world, $"mouse {Write(disc.Position)}\nwait 0.8");
        // The place is written anew, as the disc may have moved while it opened for the mouse.
        Drive(m_world, $"mouse {Write(disc.Position)}\nwait 0.5\nkeyboard MouseLeft 0.3\nuntil 1 Connect");
    }

    [Theory]
    [InlineData("")]
    [InlineData("keyboard V")]
    public void The_other_bare_hand_pushes_things_away_by_the_disc(string reach)
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, "mouse 640 200\nwait 0.2\nkeyboard F3\nkeyboard Tab");
        Drive(m_world, $"{k_spawnHorse}{k_pointAtHorse}keyboard MouseLeft 0.1\nwait 0.5\nmouse 640 300 0.3\nwait 0.5");
        Drive(m_world, $"keyboard L\nkeyboard D1\n{reach}\nmouse 936 600 0.3\nwait 0.8");
        // Noted after the change of hands, so only what the arrow does counts.
        float depth = Horse.Z;
        UIElement3D arrow = m_world.Find<HandUIPageGrabbing>()!.m_forwardButtonStub;
        Vector3 place = In(m_world, () => arrow.Transform.ToWorldPoint(arrow.GetCenterLocalPosition()));
        Drive(m_world, $"mouse {Write(place)}\nwait 0.6\nkeyboard MouseLeft 0.8");
        Assert.True(Horse.Z > depth + 0.05f, $"from {depth} to {Horse.Z}");
    }

    [Fact]
    public void A_card_tells_of_options_while_there_are_some()
    {
        m_world = Start();
        Drive(m_world, $"mouse 640 200\nwait 0.2\nkeyboard Tab\n{k_spawnHorse}{k_pointAtHorse}until 1 \"Drive, options\"\nmouse 640 100\nwait 0.5");
        // Texts that are merely switched off stay in the world, so only active ones are looked at.
        Assert.DoesNotContain(m_world.FindAll<UIText3D>(), text => text.SceneObject.IsActiveInHierarchy && text.GetTextString() == "Drive, options");
    }

    [Fact]
    public void The_phone_takes_what_the_hand_pointed_at_and_not_what_lies_behind_it()
    {
        m_world = Start(device: "glasses");
        // The mouse leaves the horse for Trigger before it presses, so the thing taken can only be
        // what the hand pointed at before.
        Drive(m_world, $"mouse 640 200\nwait 0.2\nkeyboard Tab\n{k_spawnHorse}{k_pointAtHorse}mouse Trigger 0.3\nwait 0.2\nkeyboard MouseLeft down\nwait 0.5");
        // Another kind of tracker, or none, gives null here and fails the comparison of names
        // below.
        Interactible? held = In(m_world, () => (BeaconTrackerManager.Instance.FindTracker(BPNode.RightHand) as BeaconTrackerEdit)?.GetInteractibleBeingEdited());
        Assert.Equal("Horse", held?.SceneObject.Name);
    }

    private void OpenItsMenu(string press)
    {
        // The given press opens the menu, which is there once Connect shows. F closes it again, so
        // the next call begins without one.
        Drive(m_world, $"{k_pointAtHorse}{press}\nuntil 1 Connect\nkeyboard F\nwait 0.5");
        Assert.Empty(m_world.FindAll<EditModeContextMenu>());
    }

    private void AssertMoves(string script)
    {
        Vector3 before = Horse;
        Drive(m_world, k_pointAtHorse + script);
        Assert.True(Vector3.Distance(before, Horse) > 0.05f, $"{before} to {Horse}");
    }

    /// <summary>Also over what lies before the view there.</summary>
    private void CarryAcrossThePicture()
    {
        ShowMenu(false);
        Drive(m_world, $"clear\n{k_spawnHorse}{k_pointAtHorse}keyboard MouseLeft down\nwait 0.4");
        // Visits places near the corners and ends near the middle. The check after each leg names
        // the one where the horse was lost.
        foreach (string corner in (ReadOnlySpan<string>)["1172 560", "1240 680", "40 680", "40 40", "1240 40", "640 300"])
        {
            Drive(m_world, $"mouse {corner} 0.6\nwait 0.1");
            Assert.True(In(m_world, () => m_world.FindObject("/Stage/Horse")!.Get<Interactible>()!.IsInHand), $"dropped on the way to {corner}");
        }
        Drive(m_world, "keyboard MouseLeft up\nwait 0.5");
    }

    /// <summary>A click leaves the horse in the hand. Then the mouse is the thumb on that hand's menu.</summary>
    private void UseTheDisc()
    {
        ShowMenu(false);
        Drive(m_world, $"{k_spawnHorse}{k_pointAtHorse}keyboard MouseLeft 0.15\nwait 0.5\nmouse 640 300 0.3\nwait 0.5\nkeyboard LeftAlt down\nwait 0.6");
        Transform horse = m_world.FindObject("/Stage/Horse")!.Transform;
        Interactible thing = horse.SceneObject.Get<Interactible>()!;

        Vector2 up = new(0, 0.5f), right = new(0.5f, 0);
        float depth = Horse.Z;
        // The press begins in the middle of the disc and slides 60 pixels up while held, which
        // must push the horse away just as a press at the upper edge does.
        Drive(m_world, "keyboard MouseLeft down\nwait 0.1\nmouse 640 240 0.2\nwait 0.5\nkeyboard MouseLeft up\nwait 0.2");
        Assert.True(Horse.Z > depth + 0.05f, $"pressed in the middle and slid from {depth} to {Horse.Z}");
        depth = Horse.Z;
        PressDisc(up);
        float far = Horse.Z;
        PressDisc(-up);
        Assert.True(far > depth + 0.05f && Horse.Z < far - 0.05f, $"from {depth} to {far} and to {Horse.Z}");

        Vector3 ahead = horse.Forward;
        PressDisc(right);
        // Below 0.98 the horse has turned by more than about 11 degrees.
        Assert.True(Vector3.Dot(ahead, horse.Forward) < 0.98f, "it doesn't turn");

        // From here on the same presses up and down change the size instead of the depth.
        PressDisc(In(m_world, FindPetalForSize));
        float size = thing.m_currentScale;
        PressDisc(up);
        float large = thing.m_currentScale;
        PressDisc(-up);
        // From a size of 1 it must grow beyond 1.05 and then lose over 5 percent of what it
        // reached.
        Assert.True(large > size * 1.05f && thing.m_currentScale < large * 0.95f, $"from {size} to {large} and to {thing.m_currentScale}");
        Drive(m_world, "keyboard LeftAlt up\nkeyboard Escape\nwait 0.3\nclear\nwait 0.5");
    }

    /// <param name="place">In its unit disc.</param>
    private void PressDisc(Vector2 place)
    {
        const float radiiOfWindow = 7, height = 720;
        // The disc's radius is a seventh of the height, about 103 pixels. From a thumb in the
        // middle, (0, 0.5) is 51 pixels up. The thumb has a value only while LeftAlt is held, so
        // the caller presses that first.
        Vector2 way = (place - m_world.Xr.Rig.Right.Thumb!.Value) * height / radiiOfWindow;
        Drive(m_world, FormattableString.Invariant($"mouse {640 + way.X} {300 - way.Y} 0.1\nwait 0.3\nkeyboard MouseLeft 0.6\nwait 0.2"));
    }

    private Vector2 FindPetalForSize()
    {
        HandUIPage page = m_world.FindAll<HandUIPage>().First(each => each is HandUIPageGrabbing or HandUIPageGrabbingTouchpad);
        UIButton3D petal = page.SceneObject.GetAllBelow<UIButton3D>().First(button => button.SceneObject.Name is "Scale" or "Size");
        // The page lies in its own X and Z, so these two give the petal's direction. At (0.03,
        // 0.04) it becomes (0.6, 0.8), a place on the rim.
        Vector3 place = page.Transform.ToLocalPoint(petal.Transform.ToWorldPoint(petal.GetCenterLocalPosition()));
        return Vector2.Normalize(new Vector2(place.X, place.Z));
    }

    private void SaveAndLoad()
    {
        ShowMenu(true);
        Press("Mode", "Create", "Scene", "\"Save scene\"", "Save");
        Run(0.5f);
        // What was cleared before may have been kept in the first places.
        string place = In(m_world, () => FindText(text => char.IsDigit(text[0]) && text.EndsWith("Empty", StringComparison.Ordinal)).GetTextString()[..2]);
        // The place is the first two characters of the label: "07 Empty" gives "07". The quotes
        // keep a name with a space together.
        Press($"\"{place} Empty\"");
        // With the stage empty, a horse that shows up later can only come from the saved scene.
        Drive(m_world, "clear");
        Press("Home", "Inventory", "Scenes");
        Run(1);
        UIText3D slot = In(m_world, () => FindText(text => text == place));
        // Clicks the middle of the slot that holds the label, by its world place.
        Press(Write(slot.SceneObject.Parent!.Transform.Position), "Yes");
        Drive(m_world, "until 5 /Stage/Horse\nwait 1\nclear\nwait 0.5");
    }

    /// <summary>Beside the editor's window, wherever that is.</summary>
    private void DrawTenVoxels()
    {
        // The stroke covers x from 32 to 43 in one row. Ten of the twelve voxels are enough, so
        // its ends may be missed.
        const int first = 32, count = 12, depth = 20;
        ShowMenu(true);
        Press("New", "\"Voxel model\"", "Create");
        Run(1);
        VoxelVolume volume = m_world.Find<VoxelVolumeController>()!.GetVoxelVolume();
        // The stroke begins soon after a press on the panel.
        Drive(m_world, $"wait 0.3\nmouseclick Point\nmouse {PlaceOf(first)}\nwait 0.25\ndrag {PlaceOf(first + count - 1)}\nwait 0.3");
        Assert.True(Enumerable.Range(first, count).Count(x => volume.GetVoxelExistsAtArrayPosition(x, 0, depth)) >= 10);
        Drive(m_world, "keyboard Escape\nwait 1");

        string PlaceOf(int x) => Write(In(m_world, () => volume.GetVoxelWorldPosition(x, 0, depth)));
    }

    private void GoOnline()
    {
        ShowMenu(true);
        Press("Home", "Multiplayer", "garden");
        Drive(m_world, "type Den\nkeyboard Enter\nwait 1\nkeyboard Enter\nwait 3");
        Assert.True(In(m_world, () => NetManager.Instance.IsOnline));
    }

    /// <summary>
    /// Empty texts are left out before isIt is asked, so it may read the first character. First
    /// throws when no active text fits.
    /// </summary>
    private UIText3D FindText(Predicate<string> isIt) =>
        m_world.FindAll<UIText3D>().First(text => text.SceneObject.IsActiveInHierarchy && text.GetTextString() is { Length: > 0 } words && isIt(words));

    private void ShowMenu(bool isWanted)
    {
        // Tab switches the menu to and fro, so it is pressed only when the menu is not yet as
        // wanted.
        if (In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()) != isWanted)
            Drive(m_world, "keyboard Tab\nwait 0.5");
    }

    private void Press(params ReadOnlySpan<string> targets)
    {
        // Each target may appear only through the click before it, so it is waited for and given
        // time to settle.
        foreach (string target in targets)
            Drive(m_world, $"until 3 {target}\nwait 0.6\nmouseclick {target}");
    }

    /// <summary>
    /// Commas part the numbers and no space may break the word, so the decimal sign has to be a
    /// point in each culture: 0.5,1.4,1.
    /// </summary>
    private static string Write(Vector3 place) => FormattableString.Invariant($"{place.X},{place.Y},{place.Z}");
}
