using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Keys that belong together, with the title under which the cards show them.</summary>
public sealed class KeyGroup(string title, params KeyUse[] uses)
{
    public string Title { get; } = title;
    public KeyUse[] Uses { get; } = uses;

    /// <summary>Buttons of a game controller for which the keys stand. A toy registers them with its <see cref="InputSocket"/>.</summary>
    public GamepadButtons Buttons => Uses.Aggregate(GamepadButtons.None, static (all, use) => all | use.Buttons);

    /// <summary>The icon beside the title.</summary>
    public string Icon { get; init; } = "";

    /// <summary>The line below the title: what is special just now.</summary>
    public string Note { get; init; } = "";

    /// <summary>What Esc does, on a toy.</summary>
    public string WayOut { get; init; } = "Get out";

    /// <summary>Ends what Esc ends first, such as a begun shape. Answers whether there was anything to end.</summary>
    public Func<bool>? GiveUp { get; init; }
}
