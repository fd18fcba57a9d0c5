/*
 * Plays one long session, from the first lessons to publishing a scene and fetching it back, three
 * times: with keys, mouse or game controller alone. The steps share one world and build on each
 * other, so their order matters. Do picks the script for the current tool, while Press and PointAt
 * work for all three: FindPlace turns a path or caption into a place, WayTo measures the way
 * there, and Lead takes one step towards it until the pointer has arrived. Count and PlaceOf
 * supply the before and after values that prove a step had an effect.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Input;
using Platform.Physics;
using Platform.Storage;
using Platform.Xr;

namespace Brelun.Tests.Controls;

/// <summary>Who has only the keys, only the mouse or only a game controller does all that the program is for.</summary>
public sealed class OneHandTests : ShelfTest
{
    public enum Tool { Keys, Mouse, Pad }

    /// <summary>The model that is edited.</summary>
    private const string k_grid = "grid";

    private const string k_search = "/UI container/Main menu/Pages/Discover/Search";

    private World m_world = null!;
    private Tool m_tool;

    private SimulatedGamepad Pad => m_world.Desk.Gamepad;

    [Theory]
    [InlineData(Tool.Keys)]
    [InlineData(Tool.Mouse)]
    [InlineData(Tool.Pad)]
    public void One_is_enough(Tool tool)
    {
        m_tool = tool;
        m_world = Start(isFirstStart: true, shipped: new ShippedFiles(ShelfFolder), prepare: world => world.Web.Home = Task.FromResult<Uri?>(Server.Home));
        // As at a desk: the first window stands before the eyes.
        Drive(m_world, "keyboard F5\nuntil 20 No\nwait 0.6");
        Press("Yes");
        Learn();
        Drive(m_world, "until 20 /Stage/Horse\nwait 1");
        HideMenu();
        Throw("/Stage/SoccerBall");
        Ride("/Stage/Horse");
        ShowMenu();
        Press("Mode", "Create");
        Write();
        Find();
        Build();
        SaveAndLoad();
        PublishAndFetch();
    }

    /// <summary>Each lesson praises who has done what it tells.</summary>
    private void Learn()
    {
        const string figure = "/Stage/VoxelVolume";
        Drive(m_world, "until 5 \"Take and throw\"\nwait 2");
        Throw(figure);
        Drive(m_world, "until 2 \"Well done!\"\nuntil 5 \"Change its size\"\nwait 2");
        PointAt(figure);
        // The size changes only while the figure is held, so each tool grips first; the mouse has
        // to reach the \"]\" button on the screen without letting go.
        Do("keyboard Enter down\nwait 0.5\nkeyboard RightBracket 0.5\nkeyboard Enter up", 
            () => Drive(m_world, "keyboard MouseLeft down\nwait 1\nmouse \"]\" 0.4\nwait 1\nkeyboard MouseLeft up"), "stick left 0 1\npad B 1\nstick left 0 0");
        Drive(m_world, "until 2 \"Well done!\"");
        Drive(m_world, "until 5 \"Remove a thing\"\nwait 2");
        // The figure must lie still before it is pointed at, or the aim found for it would no
        // longer fit.
        Assert.True(In(m_world, () => m_world.FindObject(figure)!.Get<RigidBody>()!.IsSleeping), "What was made larger doesn't come to rest");
        PointAt(figure);
        OpenMenu();
        Press("Remove");
        Drive(m_world, "until 2 \"Well done!\"");
    }

    private void HideMenu() => Do("keyboard Tab", () => Press("Hide"), "pad Start");

    private void ShowMenu()
    {
        // HideMenu sends the same key and button, so sending them while the menu is open would
        // close it.
        if (!In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()))
            Do("keyboard Tab", () => Press("Menu"), "pad Start");
    }

    private void Throw(string thing)
    {
        Vector3 before = PlaceOf(thing);
        PointAt(thing);
        switch (m_tool)
        {
            case Tool.Keys:
                // Enter is let go while Q is still down, so the thing leaves the hand in the
                // middle of the turn.
                Drive(m_world, "keyboard Enter down\nwait 0.5\nkeyboard Q down\nwait 0.25\nkeyboard Enter up\nkeyboard Q up");
                break;
            case Tool.Mouse:
                Drive(m_world, "keyboard MouseLeft down\nwait 0.5\nmouse 900 500 0.2\nkeyboard MouseLeft up");
                break;
            case Tool.Pad:
                Drive(m_world, "stick left 1 0\npad Y 0.8\nstick left 0 0");
                break;
        }
        Run(2);
        Assert.True(Vector3.Distance(before, PlaceOf(thing)) > 0.1f);
    }

    private void Ride(string thing)
    {
        Vector3 before = PlaceOf(thing);
        PointAt(thing);
        OpenMenu();
        Press("Connect");
        Run(1);
        Do("keyboard W 1\nkeyboard Escape", () =>
        {
            // With the mouse, riding goes by a W button on the screen, held for a second in place
            // of the key.
            PointAt("W");
            Drive(m_world, "keyboard MouseLeft 1");
            Press("Get off");
        }, "stick left 0 1\nwait 1\nstick left 0 0\npad Start");
        Run(2);
        Assert.True(Vector3.Distance(before, PlaceOf(thing)) > 0.1f);
    }

    private void OpenMenu() => Do("keyboard F", () => Drive(m_world, "keyboard MouseRight 0.1"), "pad Back");

    private void Write()
    {
        Press("New", "Text label");
        // Only the keys can type directly; the others pick letters on the screen, and the mouse
        // must unfold that keyboard first.
        Do("type hi", () => Press("Unfold", "h", "i", "Close"), () => Press("h", "i", "Close"));
        Leave();
        Assert.Contains(m_world.FindAll<UIText3D>(), text => "hi".Equals(text.GetTextString(), StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>It is pulled out of its window.</summary>
    private void Find()
    {
        int before = Count;
        ShowMenu();
        // The card is named by its path, as its caption depends on what the search delivers.
        Press("Discover", "3D models", $"{k_search}/Cards/ItemSlots/Slot1/Model card");
        PointAt("/UI container/Import window/Model/Hollow/Model");
        // The controller takes the model with one tap of A and puts it down with another, so the
        // stick moves it with no button held.
        if (m_tool == Tool.Pad)
            Drive(m_world, "pad A 0.1\nwait 0.3\nstick left 1 0\nwait 1.5\npad A 0.1\nstick left 0 0");
        else
            Hold(new Vector2(0.3f, -0.3f), 1);
        Run(3);
        Assert.Equal(before + 1, Count);
        // The keys pull it nearer, not aside: it must not stay before the eyes.
        if (m_tool == Tool.Keys)
            Assert.InRange(Assert.Single(m_world.FindAll<SketchfabNetworkObject>()).Transform.Position.Y, 0, HomeRoom.TableTop.Y + 0.3f);
    }

    private void Build()
    {
        ShowMenu();
        Press("New", "Voxel model", "Create");
        Run(1);
        VoxelVolume volume = m_world.Find<VoxelEditorService>()!.EditedVolume!;
        // The frame must be empty first, or the check after the stroke would prove nothing.
        Assert.False(In(m_world, volume.GetCurrentFrame().HasVoxels));
        PointAt(k_grid);
        Hold(new Vector2(0.1f, 0), 0.5f);
        Assert.True(In(m_world, volume.GetCurrentFrame().HasVoxels));
        Leave();
    }

    private void SaveAndLoad()
    {
        int before = Count;
        ShowMenu();
        // Captions are matched whole: the slot is \"01 Empty\" until the scene is saved in it and
        // is then found as \"01\".
        Press("Scene", "Save scene", "Save", "01 Empty", "Home", "Inventory", "Scenes", "01", "Yes");
        Run(4);
        Assert.Equal(before, Count);
    }

    private void PublishAndFetch()
    {
        Welcome(m_world);
        ShowMenu();
        Press("Scene", "Publish", "/UI container/Main menu/Pages/Publish scene/Publish", "What it is called");
        // The form is filled by typed text whichever tool is being tested.
        Drive(m_world, "type Room\nkey Enter\nwait 0.3\ntype Ours\nkey Enter\nwait 0.3");
        Press("/UI container/Export window/Thing/Form/Publish");
        Drive(m_world, "until 20 \"Open page\"");
        // The code is what follows the last slash of the link; with BRL:A: before it, it is typed
        // in below.
        string code = In(m_world, () => m_world.FindAll<AssetExportWindow>().Single().m_linkField.GetTextString()).Split('/')[^1];
        Leave();
        ShowMenu();
        Press("Home", "Import", "Enter a code", "BRL:A:...");
        Drive(m_world, $"type BRL:A:{code}\nkey Enter\nuntil 5 \"/UI container/import Window\"\nwait 2");
    }

    private int Count => StageOf(m_world).GetItemCount();

    private void Leave() => Do("keyboard Escape\nwait 0.3\nkeyboard Escape", () => Press("Close"), () => Press("Close"));

    /// <summary>Presses, moves on while it is held, and lets go.</summary>
    /// <param name="way">In heights of the picture.</param>
    private void Hold(Vector2 way, float seconds)
    {
        // Only the mouse uses this end point. From (0.5, 0.5), a way of (0.3, -0.3) ends at (0.8,
        // 0.2), which is pixel 1024, 576 because pixel rows count from the top.
        Vector2 end = m_world.Desk.Position + way;
        // The keys heed just the signs of the way, one axis after the other: (0.1, 0) holds Right
        // and then Down.
        Do($"keyboard Enter down\nwait 0.3\nkeyboard {(way.X > 0 ? "Right" : "Left")} {seconds}\nkeyboard {(way.Y > 0 ? "Up" : "Down")} {seconds}\nkeyboard Enter up",
            () => Drive(m_world, FormattableString.Invariant($"drag {end.X * 1280} {(1 - end.Y) * 720} {seconds}")),
            () =>
            {
                Pad.Buttons = GamepadButtons.A;
                Run(0.3f);
                // The tilt is the same for any length of way, so seconds decides how far the
                // controller goes.
                Pad.RightStick = Vector2.Normalize(way) * 0.36f;
                Run(seconds);
                Pad.RightStick = Vector2.Zero;
                Run(0.2f);
                Pad.Buttons = GamepadButtons.None;
            });
    }

    private void Do(string keys, Action mouse, string pad) => Do(keys, mouse, () => Drive(m_world, pad));

    /// <summary>
    /// The closing half second lets the scene react before the caller looks at it.
    /// </summary>
    private void Do(string keys, Action mouse, Action pad)
    {
        if (m_tool == Tool.Keys)
            Drive(m_world, keys);
        else
            (m_tool == Tool.Mouse ? mouse : pad)();
        Run(0.5f);
    }

    private void Press(params ReadOnlySpan<string> targets)
    {
        foreach (string target in targets)
        {
            PointAt(target);
            // Asked before each press, so the screens passed on the way are examined too, not just
            // the last.
            Assert.Empty(DeviceWords.FindForeign(m_world));
            Drive(m_world, m_tool switch { Tool.Keys => "keyboard Enter 0.1", Tool.Mouse => "keyboard MouseLeft 0.1", _ => "pad A 0.1" });
            Run(0.6f);
        }
    }

    private void PointAt(string target)
    {
        // Windows may still be opening, so up to 400 frames pass before a missing target counts as
        // a failure.
        for (int i = 0; i < 200 && FindPlace(target) is null; i++)
            Step(2);
        Assert.True(FindPlace(target) is not null, $"there is no {target}\n{Drive(m_world, "texts")}");
        Dictionary<Vector2, int> visits = [];
        for (int step = 0; step < 60; step++)
        {
            // The place is looked up afresh at each step, because the target or the view may have
            // moved since the last one.
            Vector2 way = In(m_world, () => WayTo(FindPlace(target)!.Value));
            if (way.Length() < 0.01f)
                break;
            // Counts how often the pointer has stood at exactly this position; Lead uses it to get
            // the keys out of a back and forth.
            int visit = visits[m_world.Desk.Position] = visits.GetValueOrDefault(m_world.Desk.Position) + 1;
            Lead(way, visit);
        }
        // Lead leaves the stick tilted, so it must be centred here or the view would go on
        // turning.
        Pad.RightStick = Vector2.Zero;
        Run(0.4f);
        // Looser than the 0.01 that ends the loop, as the view may drift a little while it
        // settles.
        Assert.True(In(m_world, () => WayTo(FindPlace(target)!.Value)).Length() < 0.03f, $"no way to {target}\n{Drive(m_world, "texts")}");
    }

    /// <param name="visit">Who comes to the same place again takes another arrow.</param>
    private void Lead(Vector2 way, int visit)
    {
        switch (m_tool)
        {
            // The sum is the target's distance from the middle of the picture. At an aspect of
            // 1.78 the side edge lies at 0.89, so beyond 0.8 the view is turned instead of moving
            // the pointer.
            case Tool.Keys when MathF.Abs((m_world.Desk.Position.X - 0.5f) * In(m_world, () => GameCamera.main).Aspect + way.X) > 0.8f:
                Drive(m_world, $"keyboard {(way.X > 0 ? "E" : "Q")} 0.1");
                break;
            case Tool.Keys:
                // Odd visits take the longer axis, even ones the shorter: for (0.3, -0.1) the
                // first visit gives Right, the second Down.
                string arrow = MathF.Abs(way.X) > MathF.Abs(way.Y) == (visit % 2 == 1) ? way.X > 0 ? "Right" : "Left" : way.Y > 0 ? "Up" : "Down";
                Drive(m_world, $"keyboard {arrow}\nframes 3");
                break;
            case Tool.Mouse:
                Vector2 picture = new(In(m_world, () => GameCamera.main).Aspect, 1);
                // Position is a share of the picture, so the way is divided by the aspect again,
                // while Way stays in heights.
                m_world.Desk.Send(new DeskEvent(DeskEventKind.Move) { Position = m_world.Desk.Position + way / picture, Way = way });
                Step(2);
                break;
            case Tool.Pad:
                // Full tilt far off, a light one within 0.1 so as not to overshoot. The way is
                // never zero here, since PointAt stops below 0.01.
                Pad.RightStick = way.Length() > 0.1f ? Vector2.Normalize(way) : Vector2.Normalize(way) * 0.35f;
                Step();
                break;
        }
    }

    /// <summary>In heights of the picture.</summary>
    private Vector2 WayTo(Vector3 place)
    {
        Vector3 seen = GameCamera.main.ToViewport(place);
        // The controller aims with the middle of the picture and turns the view, so its way starts
        // there and not at the pointer.
        Vector2 from = m_tool == Tool.Pad ? new Vector2(0.5f) : m_world.Desk.Position;
        return (new Vector2(seen.X, seen.Y) - from) * new Vector2(GameCamera.main.Aspect, 1);
    }

    private Vector3 PlaceOf(string thing) => In(m_world, () => m_world.FindObject(thing)!.Transform.Position);

    /// <summary>Of a thing or button, by its path or caption.</summary>
    private Vector3? FindPlace(string target) => In<Vector3?>(m_world, () =>
    {
        if (target == k_grid)
            return m_world.Find<VoxelEditorService>()!.EditedVolume!.SceneObject.GetAbove<Interactible>()!.GetBeacon()!.WorldBounds.Center;
        // An inactive object counts as not there, which keeps PointAt waiting. Things are met at
        // their beacon, widgets at the middle of their model.
        if (target.StartsWith('/'))
            return m_world.FindObject(target) is not { IsActiveInHierarchy: true } found ? null
                : found.Get<Interactible>()?.GetBeacon()?.WorldBounds.Center ?? found.GetBelow<UI3DModel>()?.GetCenterWorldPosition();
        // A text with the right caption but neither a card key nor a widget above it is passed
        // over, and the search goes on.
        foreach (UIText3D text in m_world.FindAll<UIText3D>())
            if ($"{text.GetTextString()}".Replace("<br>", " ") == target)
            {
                if (text.SceneObject.GetAbove<CardKey>() is { } card)
                    return card.Transform.Position;
                if (text.SceneObject.GetAbove<UIElement3D>()?.SceneObject.GetBelow<UI3DModel>() is { } model)
                    return model.GetCenterWorldPosition();
            }
        // Last resort: the target may be the name of a widget's object; null if that fails too.
        return m_world.FindAll<UIElement3D>().Find(element => element.SceneObject.Name == target)?.SceneObject.GetBelow<UI3DModel>()?.GetCenterWorldPosition();
    });
}
