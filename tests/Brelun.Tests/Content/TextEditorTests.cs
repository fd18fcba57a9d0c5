using Brelun.Content;
using Brelun.Controls;
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using static Brelun.Services.ServiceManager;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Tests.Content;

public sealed class TextEditorTests : RoomTest
{
    private static TextEditorService ServiceOf(World world) => In(world, () => (TextEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.TEXT_EDIT)!);

    private TextNetworkObject BeginNewText(World world)
    {
        In(world, () => ServiceManager.Instance.DisplayCreateNewServiceItemInterface((int)SERVICE_IDS.TEXT_EDIT, null, Vector3.Zero, Vector3.One, Quaternion.Identity));
        Run(0.3f);
        return world.Find<TextNetworkObject>()!;
    }

    private void Edit(World world, TextNetworkObject text)
    {
        In(world, () => ServiceManager.Instance.StartEditingItem(SeenBy(world, text)!.SceneObject, isNewItem: false, (int)SERVICE_IDS.TEXT_EDIT));
        Run(0.2f);
    }

    private void StopEditing(World world)
    {
        In(world, ServiceOf(world).QuitServiceRequest);
        Run(0.3f);
    }

    [Fact]
    public void A_new_text_grows_for_everybody_letter_by_letter()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        TextEditorService service = ServiceOf(a);
        Assert.Equal((25, 10, 3), (service.GetSize(), service.GetDepth(), service.GetMaterial()));
        foreach (string letter in (string[])["H", "i", "ü"])
        {
            In(a, () => a.Text.Type(letter));
            Run(0.1f);
            Assert.Equal(text.GetText(), SeenBy(b, text)!.GetText());
        }
        Assert.Equal("Hiü", text.GetText());
        Assert.InRange(text.GetTextBounds().Size.X, 0.03f, 0.08f);
        float width = SeenBy(b, text)!.GetTextBounds().Size.X;
        In(a, () => service.SetFont(2));
        Run(0.1f);
        Assert.Equal(2, SeenBy(b, text)!.GetFontId());
        Assert.NotEqual(width, SeenBy(b, text)!.GetTextBounds().Size.X, 1e-4f);

        Drive(a, """
            click "Side colour"
            wait 0.2
            click "Side colour"
            wait 0.2
            """);
        StopEditing(a);
        Assert.True(SeenBy(b, text).IsAlive());
    }

    [Fact]
    public void A_text_takes_as_many_letters_as_everybody_can_see_and_says_so()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        var field = In(world, () => world.Find<TextEditorControlPanel>()!.SceneObject.GetBelow<UIInputTextField>()!);
        In(world, () => field.SetTextString(new string(' ', 4998)));
        Drive(world, "type \"abcd\"\nwait 0.2");
        Assert.Equal(new string(' ', 4998) + "ab", text.GetText());
        Assert.Contains("It holds up to 5,000 letters", Drive(world, "texts"));
        In(world, () => text.SetText(new string('x', 6000)));
        Assert.Equal(5000, text.GetText().Length);
        In(world, () => text.SetText("x"));
    }

    [Fact]
    public void The_first_letter_stands_beside_the_window_wherever_that_was_moved()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        Transform panel = world.Find<TextEditorControlPanel>()!.Transform;
        var way = new Vector3(0.1f, 0.04f, -0.05f);
        Vector3 before = text.Transform.Position;
        panel.Position += way;
        In(world, () => world.Text.Type("A"));
        Run(0.2f);
        Assert.True(Vector3.Distance(before + way, text.Transform.Position) < 0.01f, $"{before} went to {text.Transform.Position}");
    }

    /// <summary>A text that grows steps aside, for everybody alike, but only while it is new and nobody has put it anywhere.</summary>
    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    public void A_new_text_makes_room_for_its_next_words_until_somebody_moves_it(bool isMoved, bool isOld, bool stepsAside)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        In(a, () => a.Text.Type("Hello"));
        Run(0.5f);
        if (isMoved)
            In(a, () => text.GetInteractible()!.LocalTranslateTo(text.Transform.LocalPosition + new Vector3(0, 0.05f, 0)));
        Run(0.5f);
        if (isOld)
        {
            StopEditing(a);
            Edit(a, text);
        }
        Vector3 before = text.Transform.Position;
        In(a, a.Find<TextEditorControlPanel>()!.BeginTyping);
        In(a, () => a.Text.Type(" everybody here, we meet at the lake and swim until it is dark"));
        Run(0.5f);
        Vector3 after = text.Transform.Position;
        Assert.Equal(stepsAside, Vector3.Distance(before, after) > 0.02f);
        Assert.Equal(after, SeenBy(b, text)!.Transform.Position, (x, y) => Vector3.Distance(x, y) < 0.001f);
        StopEditing(a);
        Assert.Equal(after, text.Transform.Position);
    }

    [Fact]
    public void A_text_that_gets_smaller_again_comes_back()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        In(world, () => world.Text.Type("Hello everybody"));
        float[] distances = [.. new[] { 25, 150, 25 }.Select(size => In(world, () =>
        {
            ServiceOf(world).SetSize(size);
            return GameCamera.main.Transform.ToLocalPoint(text.Transform.Position).Z;
        }))];
        Assert.True(distances[1] > 1.5f * distances[0], string.Join(' ', distances));
        Assert.Equal(distances[0], distances[2], 0.02f);
    }

    [Fact]
    public void A_text_that_is_too_large_for_the_room_stays_before_its_wall()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        In(world, () => ServiceOf(world).SetText(string.Concat(Enumerable.Repeat("Long texts are tall. ", 230))));
        Assert.InRange(text.GetTextBounds().Size.Y, 3, 10);
        Assert.True(In(world, () => SightLine.IsClear(world, GameCamera.main.Transform.Position, text.Transform.Position,
            static hides => hides.SceneObject.GetAbove<HomeRoom>() is not null)));
    }

    [Fact]
    public void Texts_that_are_written_one_after_the_other_stand_apart()
    {
        World world = Start();
        foreach (string word in (string[])["First", "Second", "Third"])
        {
            BeginNewText(world);
            In(world, () => world.Text.Type(word));
            Run(0.2f);
            StopEditing(world);
        }
        float[] heights = [.. world.FindAll<TextNetworkObject>().Select(text => text.Transform.Position.Y).Order()];
        Assert.Equal(3, heights.Length);
        Assert.All(heights.Zip(heights.Skip(1)), pair => Assert.True(pair.Second - pair.First > 0.03f, string.Join(' ', heights)));
    }

    [Fact]
    public void A_paragraph_stands_in_lines_within_the_picture_and_is_the_same_for_others()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        foreach (string sentence in Enumerable.Repeat("On Saturday we meet at the lake. ", 8))
        {
            In(a, () => a.Text.Type(sentence));
            Run(0.1f);
        }
        Bounds bounds = text.GetTextBounds();
        Assert.All((Vector3[])[bounds.Min, bounds.Max], corner =>
            Assert.True(In(a, () => GameUtils.IsInCameraView(text.Transform.ToWorldPoint(corner), GameCamera.main, 0))));
        Run(0.5f);
        Assert.Equal(bounds, SeenBy(b, text)!.GetTextBounds());
    }

    [Fact]
    public void In_a_narrow_view_new_texts_cover_no_window()
    {
        World world = Start();
        Platform.Graphics.Camera eye = In(world, () => GameCamera.main);
        eye.Aspect = 0.6f;
        Drive(world, "mouse 640 300\nwait 0.6");
        foreach (string word in (string[])["First", "Second"])
        {
            TextNetworkObject text = BeginNewText(world);
            In(world, () => world.Text.Type(word));
            Run(0.2f);
            Vector3 start = eye.Transform.Position, seen = eye.Transform.ToLocalPoint(text.Transform.Position);
            Assert.InRange(MathF.Abs(seen.X) + 0.1f, 0, eye.HalfHeight * eye.Aspect * seen.Z);
            Assert.False(world.Physics.Raycast(new Ray(start, Vector3.Normalize(text.Transform.Position - start)), 5, out _, 1 << Layers.UI_BACKGROUND, triggers: true));
            StopEditing(world);
        }
    }

    /// <summary>The last figure often stands there.</summary>
    [Fact]
    public void A_new_text_stands_before_what_fills_its_place()
    {
        World world = Start();
        Vector3 place = BeginNewText(world).Transform.Position;
        StopEditing(world);
        SceneObject block = In(world, () => world.CreateObject("Block"));
        (block.Transform.Position, block.Layer) = (place, Layers.DynamicObj);
        var solid = block.Add<BoxCollider>(box => box.Size = new Vector3(0.3f, 0.6f, 0.3f));
        TextNetworkObject text = BeginNewText(world);
        In(world, () => world.Text.Type("Hello"));
        Run(0.2f);
        Vector3 eye = In(world, () => GameCamera.main.Transform.Position), way = text.Transform.Position - eye;
        Assert.False(solid.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length() + 0.01f, out _));
        Assert.True(Vector3.Distance(solid.ClosestPoint(text.Transform.Position), text.Transform.Position) > 0.005f);
    }

    [Theory]
    [InlineData(-0.4f)]
    [InlineData(-0.2f)]
    [InlineData(0.4f)]
    public void The_window_opens_where_the_text_stays_in_sight(float x)
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        In(world, () => world.Text.Type("Look"));
        StopEditing(world);
        Transform eye = In(world, () => GameCamera.main.Transform);
        In(world, () => text.GetInteractible()!.LocalTranslateTo(GameUtils.WorldToStagePoint(eye.ToWorldPoint(new Vector3(x, 0.15f, 1.2f)))));
        In(world, () => ServiceManager.Instance.StartEditingItem(text.SceneObject, isNewItem: false, (int)SERVICE_IDS.TEXT_EDIT));
        Run(0.2f);
        Assert.NotNull(world.Find<TextEditorControlPanel>());
        Bounds letters = In(world, text.GetTextBounds);
        foreach (float end in (ReadOnlySpan<float>)[letters.Min.X, letters.Max.X])
        {
            Vector3 way = text.Transform.ToWorldPoint(letters.Center with { X = end }) - eye.Position;
            Assert.False(world.Physics.Raycast(new Ray(eye.Position, Vector3.Normalize(way)), way.Length(), out _, 1 << Layers.UI_BACKGROUND), $"{end} is hidden");
        }
    }

    [Fact]
    public void On_the_table_it_grows_upwards_and_shrinks_downwards()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        In(world, () => world.Text.Type("Look"));
        Vector3 table = In(world, () => world.Find<HomeRoom>()!.GetTableCenterPosition());
        In(world, () => text.GetInteractible()!.LocalTranslateTo(GameUtils.WorldToStagePoint(table with { Y = table.Y + 0.001f + text.Transform.Position.Y - Foot() })));
        foreach (string words in (string[])["Look<br>here<br>at once", "", "Look"])
        {
            In(world, () => ServiceOf(world).SetText(words));
            In(world, () => ServiceOf(world).SetSize(60));
            In(world, () => ServiceOf(world).SetSize(20));
            Run(0.1f);
            if (words.Length > 0)
                Assert.InRange(Foot(), table.Y, table.Y + 0.003f);
        }

        float Foot() => text.SceneObject.GetAllBelow<MeshRenderer>().Min(static part => part.WorldBounds.Min.Y);
    }

    [Fact]
    public void A_text_left_empty_vanishes_for_everybody()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        Assert.NotNull(SeenBy(b, text));
        StopEditing(a);
        Assert.All((World[])[a, b], world => Assert.Null(world.Find<TextNetworkObject>()));
    }

    [Fact]
    public void While_it_is_edited_it_stands_still_in_a_box()
    {
        World world = Start();
        TextNetworkObject text = BeginNewText(world);
        In(world, () => world.Text.Type("Exact"));
        In(world, () => ServiceOf(world).ChangeCollisionMode(Mode.MeshColliderConvex));
        StopEditing(world);
        Assert.Equal(Mode.MeshColliderConvex, text.GetCollisionMode());
        In(world, () => text.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
        Run(0.1f);

        In(world, () => ServiceManager.Instance.StartEditingItem(text.SceneObject, isNewItem: false, (int)SERVICE_IDS.TEXT_EDIT));
        Run(0.1f);
        // The box is on this peer's model alone.
        Assert.True(HasBox());
        Assert.Equal(Mode.MeshColliderConvex, text.GetCollisionMode());
        In(world, () => ServiceOf(world).ChangeCollisionMode(Mode.BasicSphere));
        Run(0.1f);
        Assert.True(HasBox());
        In(world, () => ServiceOf(world).ChangeCollisionMode(Mode.MeshColliderConvex));
        float height = text.Transform.Position.Y;
        Run(6);
        Assert.Equal(height, text.Transform.Position.Y, 1e-3f);
        StopEditing(world);
        Assert.False(HasBox());
        Run(6);
        Assert.True(text.Transform.Position.Y < height - 0.1f);

        bool HasBox() => text.SceneObject.FindChild("Model")!.Get<BoxCollider>() is not null;
    }

    [Theory]
    [InlineData("")]
    [InlineData("Bye")]
    public void Whoever_disappears_while_writing_leaves_no_text_that_hangs_in_the_air_or_cant_be_seen(string words)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        In(a, () => a.Text.Type(words));
        if (words.Length > 0)
        {
            StopEditing(a);
            In(a, () => text.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
            Edit(a, text);
        }
        Run(0.5f);
        TextNetworkObject seen = SeenBy(b, text)!;
        float height = seen.Transform.Position.Y;
        Asleep.Add(a);
        Relay.Cut(a.Room);
        Run(6);
        Assert.Equal(words.Length > 0, seen.IsAlive());
        if (words.Length > 0)
            Assert.True(seen.Transform.Position.Y < height - 0.1f);
    }

    /// <summary>Two editors would each give back the box that the other one's editing gave it.</summary>
    [Fact]
    public void One_person_at_a_time_edits_a_text()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        In(a, () => a.Text.Type("Mine"));
        Run(0.2f);
        Edit(b, text);
        Assert.False(In(b, () => ServiceOf(b).SceneObject.IsActive));
        StopEditing(a);
        Edit(b, text);
        Assert.True(In(b, () => ServiceOf(b).SceneObject.IsActive));
    }

    [Fact]
    public void Who_goes_on_to_another_text_gives_the_one_before_back()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject first = BeginNewText(a);
        In(a, () => a.Text.Type("First"));
        StopEditing(a);
        BeginNewText(a);
        TextNetworkObject second = a.FindAll<TextNetworkObject>().Single(text => text != first);
        In(a, () => a.Text.Type("Second"));
        In(a, () => ServiceOf(a).ChangeCollisionMode(Mode.MeshColliderConvex));
        Edit(a, first);
        Assert.Equal(Mode.MeshColliderConvex, second.GetCollisionMode());
        Edit(b, second);
        Assert.True(In(b, () => ServiceOf(b).SceneObject.IsActive));
    }

    [Fact]
    public void Editing_ends_when_somebody_else_takes_the_text_away()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = BeginNewText(a);
        In(a, () => a.Text.Type("Mine"));
        Run(0.2f);
        In(b, () => SeenBy(b, text)!.GetInteractible()!.DespawnRequest());
        Run(0.5f);
        Assert.False(In(a, () => ServiceOf(a).SceneObject.IsActive));
        Assert.True(In(a, () => a.Find<BeaconTrackerEdit>()!.SceneObject.IsActive));
    }
}
