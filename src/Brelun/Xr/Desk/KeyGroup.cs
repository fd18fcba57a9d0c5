namespace Brelun.Xr;

/// <summary>Keys that belong together, with the title under which the cards show them.</summary>
public sealed class KeyGroup(string title, params KeyUse[] uses)
{
    public string Title { get; } = title;
    public IReadOnlyList<KeyUse> Uses { get; } = uses;

    /// <summary>What Esc ends, such as a begun shape. Answers whether there was anything to end.</summary>
    public Func<bool>? GiveUp { get; init; }
}
