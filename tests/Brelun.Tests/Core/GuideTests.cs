using System.Reflection;
using Brelun.UI;

namespace Brelun.Tests.Core;

/// <summary>What users are told, in the words of whatever they have in the hands.</summary>
public sealed class GuideTests : RoomTest
{
    /// <summary>What is told of each device stands in one place, where its words can be compared.</summary>
    [Fact]
    public void Nobody_reads_of_a_device_that_is_not_in_the_hands()
    {
        World world = Start();
        IEnumerable<HowTo> told = typeof(Guide).GetFields(BindingFlags.Static | BindingFlags.NonPublic).SelectMany(static field =>
            field.GetValue(null) switch { HowTo how => [how], HowTo[] all => all, _ => Array.Empty<HowTo>() })
            .Concat(DesktopHelp.Topics.m_tooltipEntries.Select(static topic => topic.m_tooltipText!));
        foreach ((bool hasGamepad, bool hasNoMouse) in ((bool, bool)[])[(true, false), (false, true), (false, false)])
        {
            (world.Desk.HasGamepad, world.Desk.HasNoMouse) = (hasGamepad, hasNoMouse);
            Assert.DoesNotContain(In(world, () => told.Select(how => how.In(world)).ToArray()), words => DeviceWords.NamesOther(words, world) || words.Contains('{'));
        }
    }

    [Fact]
    public void A_shown_text_follows_the_device_until_something_else_is_written_there()
    {
        World world = Start();
        UIText3D text = In(world, () => world.CreateObject("Text").Add<UIText3D>());
        In(world, () => text.Tell(Guide.Draw));
        Step();
        Assert.Contains("mouse", text.m_text);
        world.Desk.HasGamepad = true;
        Step();
        Assert.Contains("Hold A", text.m_text);
        In(world, () => text.SetText("Well done!"));
        world.Desk.HasGamepad = false;
        Step();
        Assert.Equal("Well done!", text.m_text);
    }

    /// <summary>On a German keyboard the key beside P is Ü.</summary>
    [Fact]
    public void Keys_are_named_by_what_stands_on_them()
    {
        World world = Start();
        world.Desk.Printed[Platform.Input.Key.LeftBracket] = "Ü";
        Assert.Contains("Ü", In(world, () => Guide.Resize.In(world)));
    }
}
