using Platform.Storage;

namespace Brelun.Tests.Core;

public sealed class GameSettingsTests : WorldTest
{
    private readonly MemoryFiles m_files = new();
    private readonly DeviceConfiguration m_device = new()
    {
        defaultApplicationMode = DeviceConfiguration.ApplicationMode.TABLE,
        tooltipDatabase = new DeviceTooltipData
        {
            m_tooltipEntries = [.. Enumerable.Range(0, (int)TooltipID.COUNT).Select(id => new TooltipEntry((TooltipID)id, $"Topic {id}"))],
        },
    };

    private GameSettings Start()
    {
        World world = AddWorld(new WorldOptions { Data = new DataFolder("/data", m_files) });
        using World.Visit visit = world.Enter();
        TestDevice.Add(world, m_device);
        return world.CreateObject("Settings").Add<GameSettings>();
    }

    [Theory]
    // stored: snapping, play mode, hands, grab toggle; overrides: play mode, no hands; device: toggle in play mode, forced -> snapping, hands, toggle
    [InlineData(true, false, true, true, false, false, false, false, true, false, true)]
    [InlineData(true, true, true, true, false, false, false, false, false, true, false)]
    [InlineData(true, false, true, true, true, false, false, false, false, true, false)]
    [InlineData(true, true, true, true, false, true, true, false, false, false, true)]
    [InlineData(false, true, false, true, false, false, false, true, false, false, true)]
    [InlineData(false, false, true, false, false, false, true, false, false, false, false)]
    [InlineData(false, false, true, false, false, false, false, true, false, false, true)]
    public void What_holds_follows_from_choice_mode_override_and_device(
        bool snaps, bool plays, bool hands, bool toggles, bool overridesPlay, bool overridesHands, bool togglesInPlay, bool forces,
        bool snappingHolds, bool handsHold, bool toggleHolds)
    {
        m_device.allowGrabToggleInPlayMode = togglesInPlay;
        m_device.grabToggleIsForced = forces;
        GameSettings settings = Start();
        using World.Visit visit = World.Enter();
        settings.SetSnappingEnabled(snaps);
        settings.SetEnablePlayMode(plays);
        settings.SetUsePhysicsHands(hands);
        settings.SetEnableSelectGrabToggle(toggles);
        settings.SetEnablePlaymodeOverride(overridesPlay);
        settings.SetDisablePhysicsHandOverride(overridesHands);

        Assert.Equal((snappingHolds, handsHold, toggleHolds),
            (settings.GetSnappingEnabled(), settings.GetUsePhysicsHands(), settings.GetSelectGrabToggleEnabled()));
    }

    [Fact]
    public void A_first_start_has_the_defaults_of_program_and_device()
    {
        GameSettings settings = Start();
        using World.Visit visit = World.Enter();
        Assert.True(settings.GetPlayModeEnabled() && settings.GetAssistantVisible() && settings.GetUsePhysicsHands());
        Assert.True(settings.GetPreferenceMapAtStart() && settings.GetPreferenceTutorialAtStart());
        Assert.False(settings.GetSnappingEnabled() || settings.GetPreferenceAcceptedYoutube() || settings.GetPreferenceQuickModeSwitch()
            || settings.GetVoxelBrushSnapMode());
        Assert.Equal(DeviceConfiguration.ApplicationMode.TABLE, settings.GetApplicationMode());
        Assert.Equal(GameSettings.TextureQuality.HALF, settings.GetTextureQuality());
    }

    [Fact]
    public void Choices_outlast_the_program_and_overrides_do_not()
    {
        GameSettings settings = Start();
        using (World.Enter())
        {
            settings.SetEnablePlayMode(false);
            settings.SetTextureQuality(GameSettings.TextureQuality.QUARTER);
            settings.SetCustomPreference("GamePref_RDH", "cats");
            settings.GetTooltip(TooltipID.EXPORT)!.MarkAsSeen();
            settings.SetEnablePlaymodeOverride(true);
        }
        Step();

        GameSettings next = Start();
        using World.Visit visit = next.World.Enter();
        Assert.False(next.GetPlayModeEnabled());
        Assert.Equal(GameSettings.TextureQuality.QUARTER, next.GetTextureQuality());
        Assert.Equal("cats", next.GetCustomPreference("GamePref_RDH", ""));
        Assert.True(next.GetTooltip(TooltipID.EXPORT) is { } tooltip && tooltip.HasBeenSeen() && !tooltip.IsMarkedAsDontShowAgain());
    }

    [Fact]
    public void A_reset_offers_everything_again_and_leaves_the_options()
    {
        GameSettings settings = Start();
        using World.Visit visit = World.Enter();
        var told = new List<string>();
        settings.SetEnablePlayMode(false);
        settings.SetPreferenceTutorialAtStart(false);
        settings.SetPreferenceQuickModeSwitch(true);
        settings.SetAssistantVisible(false);
        settings.GetTooltip(TooltipID.MODE)!.MarkAsDontShowAgain();
        settings.AddOnQuickModeSwitchChangedListener(() => told.Add("quick"));
        settings.AddOnPreferencesResetListener(() => told.Add("reset"));

        settings.ResetPreferences();

        Assert.Equal(["quick", "reset"], told);
        Assert.True(settings.GetPreferenceTutorialAtStart() && settings.GetAssistantVisible());
        Assert.False(settings.GetPreferenceQuickModeSwitch() || settings.GetPlayModeEnabled() || settings.GetTooltip(TooltipID.MODE)!.IsMarkedAsDontShowAgain());
    }

    [Fact]
    public void Play_mode_tells_its_own_listeners_before_those_of_the_hands()
    {
        GameSettings settings = Start();
        using World.Visit visit = World.Enter();
        var told = new List<string>();
        settings.AddOnPhysicsHandsChangedListener(() => told.Add("hands"));
        settings.AddOnPlaymodeChangedListener(() => told.Add("play"));
        settings.SetEnablePlaymodeOverride(true);
        Assert.Equal(["play", "hands"], told);
    }
}
