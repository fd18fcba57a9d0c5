/*
 * Refreshes the readings of the room's traffic at most once per k_timeBetweenReadings, and hands
 * presses on to the log console and the game manager.
 */
using System.Globalization;

namespace Brelun.Manipulation;

/// <summary>Shows what goes over the network, and the log.</summary>
public sealed partial class DeveloperConsole : UIWindow3D
{
    private const float k_timeBetweenReadings = 0.25f;

    private readonly Cooldown m_readingCooldown = new();

    public void OnStackTraceToggled() => m_logger.ShowStackTrace(m_stackTraceToggle.IsToggled());
    public void OnHidePressed() => GameManager.Instance.HideDeveloperConsole();

    protected override void OnFrame()
    {
        if (m_readingCooldown.IsOnCooldown())
            return;
        m_readingCooldown.StartCooldown(k_timeBetweenReadings);
        RoomTraffic traffic = World.Room.Traffic;
        // At least 1, so that the first second does not divide by zero. The rates are whole
        // numbers: 45 messages in 10 seconds show as 4.
        long seconds = Math.Max(1, (long)traffic.Elapsed.TotalSeconds);
        // 1536 bytes show as 1.5, with a point in every culture.
        m_inText.SetText(string.Create(CultureInfo.InvariantCulture, $"In {traffic.BytesIn / 1024f:0.##}"));
        m_outText.SetText(string.Create(CultureInfo.InvariantCulture, $"Out {traffic.BytesOut / 1024f:0.##}"));
        m_msgText.SetText($"Out: {traffic.MessagesOut / seconds} In: {traffic.MessagesIn / seconds}");
        m_msgResends.SetText($"Res: {traffic.Resends}");
    }
}
