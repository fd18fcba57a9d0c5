/*
 * Works through a list of recommended assets, one at a time, each in its own window at a slot on
 * the page. On opening with internet, the page asks the cloud for a new list of ids or goes on
 * with the ids it still has. FetchNextItem requests the details of the front id,
 * FetchRemoteAssetDetailsComplete decides by their status, and Show takes the id off the list and
 * opens the window. When that window closes, ItemDisplayedIsDismissing starts the next round.
 * Between these callbacks the state lives in m_awaitedId and m_assignedItem.
 */
using Brelun.Content.Cloud;
using static Brelun.Core.RemoteAssetDetails;

namespace Brelun.Menus;

/// <summary>Shows one recommended thing after the other. The list is asked for every few hours.</summary>
public sealed class MainMenuFeaturedItemsPage
    : UIPage3D, I_UiSubPage, I_UiLayout<MainMenuFeaturedItemsPage>, I_FetchFeaturedItemsCallback, I_FetchRemoteAssetDetailsCallback
{
    private const float k_hoursTillNextFetch = 6, k_secondsOfHour = 3600, k_pauseAfterInvalid = 0.01f;

    /// <summary>How far the thing's buttons and words stand above the middle of the page's free part.</summary>
    private const float k_slotHeight = 0.11f;

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public UIMessage m_statusText = null!;
    [Authored] public SceneObject m_centerItemSlot = null!;

    /// <summary>
    /// Ids still to be shown, the next one in front. An id stays here while its details are
    /// fetched, so "Try again" after a network error asks for the same one.
    /// </summary>
    private readonly List<string> m_featuredItemIds = [];
    private ImportWindowFeaturedItemsController? m_assignedItem;

    /// <summary>Id of the thing whose details are on their way; late ones of another are not shown.</summary>
    private string? m_awaitedId;

    /// <summary>
    /// Clock time in seconds from which opening the page asks for a new list. It moves on only
    /// after a list arrived well, so a failed fetch is repeated at the next opening.
    /// </summary>
    private float m_nextRetrieveTime;

    public static void Layout(MainMenuFeaturedItemsPage page, Ui ui) => ui.Stack(() =>
    {
        page.m_statusText = ui.Message();
        ui.Group("Slot", () => page.m_centerItemSlot = ui.Place(k_slotHeight));
    });

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_centerItemSlot.Parent!.SetActive(true);
        if (!CloudManager.Instance.HasInternetConnection())
            m_statusText.Show("No Internet");
        else if (World.Clock.Time >= m_nextRetrieveTime)
            RetrieveFeaturedItems();
        else
            FetchNextItem();
    }

    /// <summary>Lets what was shown come first the next time.</summary>
    protected override void OnDisabled()
    {
        // Details that arrive after closing no longer match the awaited id and are dropped.
        m_awaitedId = null;
        if (m_assignedItem is not { } item)
            return;
        // Emptied before Dismiss: should the closing window report to ItemDisplayedIsDismissing,
        // it is no longer the assigned one and no further item is fetched.
        m_assignedItem = null;
        // Show took the id off the list, so it has to be put back; the check keeps it from
        // standing there twice.
        if (item.GetAssetId() is { } id && !m_featuredItemIds.Contains(id))
            m_featuredItemIds.Insert(0, id);
        item.Dismiss();
    }

    public void BackPressed() => m_mainMenuWindow.m_importSelectPage.ShowSelectOptionPage();

    public void FetchFeaturedItemsComplete(RemoteFeaturedItemsList list)
    {
        if (list.status != RemoteFeaturedItemsList.RequestStatus.OK)
        {
            m_statusText.Show("Couldn't retrieve item<br>No internet ? ", Icons.Refresh, "Try again", RetrieveFeaturedItems);
            return;
        }
        m_featuredItemIds.Clear();
        m_featuredItemIds.AddRange(list.m_featuredItems.Where(static item => item is { compatibleGameVersion: true, assetId: not null })
            .Select(static item => item.assetId!));
        if (list.m_featuredItems.Exists(static item => !item.compatibleGameVersion))
            FloatingTextManager.Instance.Display("Please update your App<br>Some items are incompatible with this version");
        // 6 * 3600 = 21600 seconds from now.
        m_nextRetrieveTime = (float)World.Clock.Time + k_hoursTillNextFetch * k_secondsOfHour;
        FetchNextItem();
    }

    public void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details)
    {
        if (!SceneObject.IsActiveInHierarchy || details.assetId != m_awaitedId)
            return;
        m_awaitedId = null;
        switch (details.status)
        {
            case RemoteAssetCodeStatus.NETWORK_ERROR:
                m_statusText.Show("Couldn't retrieve item<br>No internet ? ", Icons.Refresh, "Try again", FetchNextItem);
                break;
            case RemoteAssetCodeStatus.OUTDATED_VERSION:
                m_statusText.Show("Please update your App<br>These featured items require a newer version");
                break;
            case RemoteAssetCodeStatus.OK:
                Show(details);
                break;
            default:
                Log.Warning($"Invalid featured item found Id: {details.assetId} status {details.status}");
                // FetchNextItem reads the front id without removing it, so an invalid one left
                // here would be requested again and again.
                m_featuredItemIds.Remove(details.assetId!);
                After(k_pauseAfterInvalid, FetchNextItem);
                break;
        }
    }

    internal void ItemDisplayedIsDismissing(ImportWindowFeaturedItemsController item)
    {
        // A window that is no longer the assigned one must not move the list on.
        if (item != m_assignedItem)
            return;
        m_assignedItem = null;
        if (SceneObject.IsActiveInHierarchy)
            FetchNextItem();
    }

    private void RetrieveFeaturedItems()
    {
        m_statusText.Show("Connecting...");
        if (!CloudManager.Instance.PerformCloudRequest(GetFeaturedItemsCloudRequest.CreateRequest(this)))
            m_statusText.Show("Fetch Error");
    }

    private void FetchNextItem()
    {
        if (!SceneObject.IsActiveInHierarchy)
            return;
        if (m_featuredItemIds.Count == 0)
        {
            m_statusText.Show("That's all for today!<br>Come back tomorrow for more");
            return;
        }
        m_awaitedId = m_featuredItemIds[0];
        if (!CloudManager.Instance.PerformCloudRequest(FetchAssetDetailsCloudRequest.CreateRequest(m_awaitedId, 0, this)))
            Log.Warning("Couldn't fetch details?");
    }

    private void Show(RemoteAssetDetails details)
    {
        m_featuredItemIds.Remove(details.assetId!);
        m_statusText.Hide();
        Transform slot = m_centerItemSlot.Transform;
        m_assignedItem = new ImportWindowFeaturedItemsController();
        // The controller learns its page and place before the window is built with it.
        m_assignedItem.SetFeaturedPage(this);
        m_assignedItem.SetTargetTransform(slot);
        UIManager.Instance.InstantiateImportAssetWindow(m_assignedItem, details, slot.Position, slot.Rotation);
    }
}
