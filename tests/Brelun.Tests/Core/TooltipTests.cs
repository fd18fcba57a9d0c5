using Platform.Storage;

namespace Brelun.Tests.Core;

public sealed class TooltipTests : WorldTest
{
    private Preferences Preferences => World.Data.Preferences;

    [Fact]
    public void What_was_seen_is_remembered()
    {
        using World.Visit visit = World.Enter();
        Preferences.Set("T_EXPORT", "1:0");
        Preferences.Set("T_MODE", "1");
        TooltipManager tooltips = Make();
        Tooltip export = tooltips.GetTooltip(TooltipID.EXPORT)!;
        Assert.True(export.HasBeenSeen());
        Assert.False(export.IsMarkedAsDontShowAgain());
        Assert.False(tooltips.GetTooltip(TooltipID.MODE)!.HasBeenSeen());

        export.MarkAsDontShowAgain();
        Assert.Equal("1:1", Preferences.Get("T_EXPORT", ""));
        bool isTold = false;
        export.AddOnResetListener(() => isTold = true);
        tooltips.ResetTooltips();
        Assert.Equal("0:0", Preferences.Get("T_EXPORT", ""));
        Assert.True(isTold);
    }

    [Fact]
    public void Faults_of_the_help_texts_are_reported()
    {
        using World.Visit visit = World.Enter();
        Log.Expect("Duplicate tooltip entry in DeviceTooltipData EXPORT");
        Log.Expect("Tooltip entry in DeviceTooltipData is missingCOLLIDER");
        TooltipManager tooltips = Make(without: TooltipID.COLLIDER, new TooltipEntry(TooltipID.EXPORT, "Second"));
        Assert.Null(tooltips.GetTooltip(TooltipID.COLLIDER));
        Assert.Equal("Second", tooltips.GetTooltip(TooltipID.EXPORT)!.GetTitle());
    }

    private TooltipManager Make(TooltipID without = TooltipID.COUNT, params TooltipEntry[] more)
    {
        IEnumerable<TooltipEntry> entries = Enumerable.Range(0, (int)TooltipID.COUNT).Select(id => new TooltipEntry((TooltipID)id, "Title"));
        return new TooltipManager(new DeviceTooltipData { m_tooltipEntries = [.. entries.Where(entry => entry.m_tooltipID != without), .. more] }, Preferences);
    }
}
