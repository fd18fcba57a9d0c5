/*
 * Builds one Tooltip for each topic from the shipped entries and finds it by its id. Errors in the
 * data are logged and don't stop the start: a topic without an entry stays null, which GetTooltip
 * passes on and ResetTooltips skips.
 */
using Platform.Storage;

namespace Brelun.Core;

/// <summary>All topics of the device's help.</summary>
public sealed class TooltipManager
{
    private readonly Tooltip?[] m_toolTips = new Tooltip?[(int)TooltipID.COUNT];

    public TooltipManager(DeviceTooltipData database, Preferences preferences)
    {
        foreach (TooltipEntry entry in database.m_tooltipEntries)
        {
            int id = (int)entry.m_tooltipID;
            // COUNT is itself no topic: with 18 topics the ids end at 17.
            if (id >= m_toolTips.Length)
            {
                Log.Error($"Found tooltip id in database that is over the maximum allowed {id}");
                continue;
            }
            // The later of two entries wins; both would use the same preference key.
            if (m_toolTips[id] is not null)
                Log.Error($"Duplicate tooltip entry in DeviceTooltipData {entry.m_tooltipID}");
            m_toolTips[id] = new Tooltip(entry, preferences);
        }
        for (int id = 0; id < m_toolTips.Length; id++)
            if (m_toolTips[id] is null)
                Log.Error($"Tooltip entry in DeviceTooltipData is missing{(TooltipID)id}");
    }

    /// <summary>Finds a help text. Null when the device has none on this.</summary>
    public Tooltip? GetTooltip(TooltipID id) => m_toolTips[(int)id];

    public void ResetTooltips()
    {
        foreach (Tooltip? tooltip in m_toolTips)
            tooltip?.Reset();
    }
}
