namespace Brelun.Manipulation;

/// <summary>Shows the thing that the hand points at, small and turning, and opens its menu. Only for things that have one.</summary>
public sealed class HandUIPageSelecting : HandUIPage
{
    /// <summary>Seconds that a thing is pointed at before it is scanned: a hand that sweeps over things scans none of them.</summary>
    private const float k_timeToScan = 0.75f;

    /// <summary>Letters of a thing's name.</summary>
    private const int k_mostOfName = 20;

    private static readonly Vector3 s_previewScale = new(0.15f);

    [Authored(optional: true)] public VoxelPreviewScanIcon? m_previewIcon;

    private Beacon? m_focusedBeacon;

    public override void SetActive(bool value)
    {
        base.SetActive(value);
        m_focusedBeacon = null;
        Cancel(ScanTarget);
        m_previewIcon.OrNull()?.GetVoxelPreview()?.SceneObject.SetActive(false);
        if (!value || GetBodyPart() is not { } hand)
            return;
        m_focusedBeacon = BeaconTrackerManager.Instance.GetTargetBeacon(hand.m_bodyPartNode);
        if (!m_focusedBeacon.IsAlive())
            Log.Error("Selecting hand ui triggered but we aren't targetting a beacon");
        else
            SetTitle(TitleFor(m_focusedBeacon, GetParentHandUIWindow()));
        if (!m_focusedBeacon.IsAlive() || m_focusedBeacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.CONTEXT_DISABLED)
            || MainMenuManager.Instance.OrNull()?.IsContextAvailable(m_focusedBeacon) != true)
            HideOurselves();
        else
            After(k_timeToScan, ScanTarget);
    }

    /// <summary>What the menu of a thing is for. While that of another one is open, it says whose.</summary>
    internal static string TitleFor(Beacon thing, HandUIWindow? hand)
    {
        string deeds = thing.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_PLUGGABLE) ? $"{GameUtils.DeedWith(thing.GetOwner())}, options" : "Options";
        return hand?.HasContextMenu == true ? $"{GameUtils.Shorten(GameUtils.NameOf(thing.GetOwner()), k_mostOfName)}: {deeds.ToLowerInvariant()}" : deeds;
    }

    public void OptionsButtonPressed() => GetEditModeWindow()?.ShowBeaconContextMenuPressed();

    public void HideOurselves()
    {
        GetParentHandUIWindow()?.ShowPage(null);
        m_focusedBeacon = null;
    }

    public void ScanTarget()
    {
        if (GetBodyPart()?.GetHandUI() is { IsHidden: true })
        {
            After(k_timeToScan, ScanTarget);
            return;
        }
        if (m_focusedBeacon.OrNull()?.GetOwner() is not { } target || m_previewIcon.OrNull()?.GetVoxelPreview() is not { } preview)
            return;
        preview.m_finalScale = s_previewScale;
        if (!preview.Scan(target, serializeVolumeToo: false, onCompleteCallback: null))
            return;
        preview.m_isSpinning = true;
        preview.ForceCompleteScan();
        preview.FaceUser();
        preview.SceneObject.SetActive(true);
    }
}
