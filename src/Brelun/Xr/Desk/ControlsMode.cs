using Platform.Xr;

namespace Brelun.Xr;

/// <summary>What the mouse drives now and what the hands keep hold of.</summary>
internal readonly record struct ControlsMode(string Hand, string Way, HandButtons? LeftKeeps, HandButtons? RightKeeps)
{
    /// <summary>As the line at the window's edge says it.</summary>
    internal string Describe() => $"{Hand} {Way}{Keeps("left", LeftKeeps)}{Keeps("right", RightKeeps)}   F1 keys";

    private static string Keeps(string hand, HandButtons? buttons) => buttons switch
    {
        null => "",
        HandButtons.None => $", {hand} one stays",
        _ => $", {hand} one keeps {buttons.ToString()!.ToLowerInvariant()}",
    };
}
