/*
 * Takes one published asset from its details to a placed object, a saved slot or a loaded scene.
 * Show starts with the small preview, which gives picture, type and author; Download then fetches
 * the data, which is read in the background and kept before ShowAsReady offers it. From there the
 * user pulls an object out, saves it through the options, or confirms that a scene replaces the
 * room. Answers come late, so they are checked against m_currentRemoteAsset and m_currentState,
 * which Clear resets.
 */
using Brelun.Content.Cloud;
using Brelun.Keeping;
using Brelun.Physics;
using Platform.Text;
using Platform.Web;
using static Brelun.Core.RemoteAssetDetails;
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Menus;

/// <summary>
/// A published thing: what it is, its download, and the way into the room. Wherever it is shown, its right button means no.
/// </summary>
public sealed partial class AssetBody : Component, I_UiLayout<AssetBody>, UIButtonWithDeployablePreview.I_DeploymentCompleteCallback
{
    private const int k_longestDescription = 160;

    private static readonly Vector3 s_beforeCase = new(0, 0, -0.03f);

    /// <summary>
    /// Also marks which asset a late answer belongs to, see IsAwaited.
    /// </summary>
    private RemoteAssetDetails? m_currentRemoteAsset;
    private VoxelPreview? m_downloadedPreview;
    private DataSave? m_loadedAsset;
    /// <summary>
    /// The preview and the data take turns in this field; null when nothing is being transferred.
    /// </summary>
    private WebTransfer? m_transfer;
    private string? m_sourceModel;
    /// <summary>
    /// Limits the placement event to one for each asset shown, however often it is taken.
    /// </summary>
    private bool m_sentAnalytics;

    /// <summary>A scene waits for the answer whether it may replace the present one.</summary>
    private bool m_isAsking;

    public enum ImportState { INITIAL = 0, EXPANDED = 1, DOWNLOADING = 2, DOWNLOAD_COMPLETE = 3, DEPLOYING = 4, ERROR = 5 }

    public ImportState m_currentState { get; private set; }

    /// <summary>Called when the user is done with it. Null where only the one who shows it can close it.</summary>
    internal Action? Closed { get; set; }

    internal Action<VoxelPreview>? PreviewLoaded { get; set; }

    /// <summary>It goes once it was placed or saved. Else it can be taken again.</summary>
    internal bool IsDoneWhenTaken { get; set; }

    /// <summary>Name of the thing, with a warning where one is due.</summary>
    internal string Title => (m_downloadedPreview is { m_restricted: true } ? "Adult content: " : "") + m_currentRemoteAsset!.title.AsLetters();

    /// <summary>
    /// Names the host only if the asset has a Home that is not this machine. Without a Home the
    /// prefix is empty.
    /// </summary>
    private string Description => (m_currentRemoteAsset!.Home is { IsLoopback: false } friends ? $"From {friends.Host}: " : "")
        + (m_currentRemoteAsset.description is { Length: > 0 } words ? words : "No description provided.");

    /// <summary>
    /// Final only after the preview has come, as TakePreview overwrites the type. False while no
    /// asset is shown.
    /// </summary>
    private bool IsScene => m_currentRemoteAsset?.assetType == RemoteAssetType.ROOM_SCENE;

    protected override void OnCreated() => m_crystalButton.PulledTooEarly = DownloadForPull;
    protected override void OnDestroyed() => Clear();

    protected override void OnFrame()
    {
        // The preview uses the same transfer field, but in another state, so it moves no progress
        // bar.
        if (m_currentState == ImportState.DOWNLOADING && m_transfer is { } transfer)
            ShowProgress(transfer.DownloadProgress);
    }

    public void Show(RemoteAssetDetails asset)
    {
        // Stops the transfer of the asset shown before and drops its data, so nothing of it mixes
        // with the new one.
        Clear();
        m_currentRemoteAsset = asset;
        m_wholeText.SetPlainText($"{asset.title}\n\n{GameUtils.Shorten(Description, k_longestDescription)}");
        m_authorText.SetText($"Published by {asset.ownerName?.AsLetters() ?? "somebody"}");
        m_sourceButton.SetActive(false);
        // Comes before the checks, as ShowError has to replace these looks and not be replaced by
        // them.
        ShowAsFound();
        if (asset.status != RemoteAssetCodeStatus.OK)
            ShowError("Invalid code?<br>no internet?");
        else if (CloudManager.Instance.BuildAssetDownloadRequest(asset.data1, out string url))
            m_transfer = World.Web.Send(this, new WebRequest(url) { Home = asset.Home }, TakePreview);
        else
            ShowError("Could not download asset");
    }

    /// <summary>Shows nothing any more, and waits for nothing.</summary>
    public void Clear()
    {
        // Must come before the fields are emptied, or the transfer could no longer be reached.
        m_transfer?.Cancel();
        m_crystalButton.Get<OptionsLender>()?.Withdraw();
        m_crystalButton.SetCanBeTaken(null);
        m_crystalButton.Clear();
        (m_transfer, m_currentRemoteAsset, m_downloadedPreview, m_loadedAsset, m_sourceModel) = (null, null, null, null, null);
        (m_sentAnalytics, m_isAsking, m_currentState) = (false, false, ImportState.INITIAL);
    }

    private void TakePreview(WebTransfer answer)
    {
        m_transfer = null;
        if (!answer.HasSucceeded)
            ShowError($"Download failed, Code: {answer.Error}");
        else if (FileStorageManager.Deserialize<VoxelPreview>(answer.Bytes) is not { } preview)
            ShowError("Corrupt data found");
        else
        {
            m_downloadedPreview = preview;
            // The order matters: Title reads the stored preview for its warning, and IsScene below
            // reads the type set here.
            m_currentRemoteAsset!.assetType = (RemoteAssetType)preview.objectType;
            m_title.SetText(Title);
            m_crystalButton.LoadPreview(preview);
            m_crystalButton.m_case.SetIsScene(IsScene);
            ParseCSVAuthors(preview.m_authorsCsvList);
            PreviewLoaded?.Invoke(preview);
        }
    }

    private void ParseCSVAuthors(string? authors)
    {
        // Takes the first author entry from Sketchfab with an id that is not empty. No list or no
        // such entry gives null, which hides the button.
        m_sourceModel = ObjectAuthor.FromCSVList(authors)?.Select(static text => new ObjectAuthor(text))
            .FirstOrDefault(static author => author is { m_contentSource: ObjectAuthor.Source_Type.SKETCHFAB, m_authorID.Length: > 0 })?.m_authorID;
        m_sourceButton.SetActive(m_sourceModel is not null);
    }

    /// <summary>Opens the web page of the model that the thing was made from. Its id came with the thing, from somebody else.</summary>
    private void OpenSourceModel() => GameUtils.OpenURL($"{World.Web.WithHost(ServiceAddresses.Current.Library)}/3d-models/{Uri.EscapeDataString(m_sourceModel!)}");

    private void ShowOptions() => m_crystalButton.Get<OptionsLender>()?.ShowHere(s_beforeCase);

    private void NoPressed()
    {
        // As "Cancel" it only takes back the scene question and keeps the download; otherwise it
        // closes.
        if (m_isAsking)
            ShowAsReady();
        else
            Closed?.Invoke();
    }

    /// <summary>Closes the message of an error. While there is none, it stops the download.</summary>
    private void ErrorAcceptPressed()
    {
        if (m_currentState == ImportState.ERROR)
        {
            Closed?.Invoke();
            return;
        }
        m_transfer?.Cancel();
        m_transfer = null;
        // Leaving DOWNLOADING also discards data that has arrived but is still being read, because
        // IsAwaited then turns false.
        ShowAsFound();
    }

    /// <summary>Whoever pulls at the thing wants to have it, and is told when it can be taken.</summary>
    internal void DownloadForPull()
    {
        // Further pulls during the download, or after an error, start nothing.
        if (m_currentState == ImportState.EXPANDED)
            Download();
    }

    private void Download()
    {
        // The second address holds the thing itself; the first gave only the preview.
        if (!CloudManager.Instance.BuildAssetDownloadRequest(m_currentRemoteAsset!.data2, out string url))
        {
            ShowError("Download error, no internet?");
            return;
        }
        // Set before sending, since OnFrame and IsAwaited both depend on it.
        m_currentState = ImportState.DOWNLOADING;
        m_title.SetText($"Downloading:<br>{Title}");
        ShowWords(m_progressContent);
        ShowProgress(0);
        ShowSingle(Icons.Close, "Stop");
        m_transfer = World.Web.Send(this, new WebRequest(url) { Home = m_currentRemoteAsset.Home }, TakeData);
    }

    private void TakeData(WebTransfer answer)
    {
        m_transfer = null;
        if (!answer.HasSucceeded)
        {
            ShowError($"Download failed, Code: {answer.Code}");
            return;
        }
        ShowProgress(1);
        // Held for the steps below: by the time they end, the field may point to another asset.
        RemoteAssetDetails asset = m_currentRemoteAsset!;
        // First the bytes are read in the background, then KeepAll deals with the files in the
        // save, and only its last callback makes the asset ready. IsAwaited goes along so that
        // KeepAll can ask whether the result is still wanted.
        World.Background.Run(this, () => DataSave.ReadForeign(answer.Bytes), save => SharedFiles.Instance.KeepAll(save, asset.Home, IsAwaited, () =>
        {
            m_loadedAsset = save;
            ShowAsReady();
        }), _ =>
        {
            // A failure that nobody waits for must not put an error over what is shown now.
            if (IsAwaited())
                ShowError("Load failed, corrupt file?");
        });

        // Both halves are needed. If A is left while being read and B starts to download, the
        // state is DOWNLOADING again, and only the comparison of assets keeps A out.
        bool IsAwaited() => asset == m_currentRemoteAsset && m_currentState == ImportState.DOWNLOADING;
    }

    internal void PreviewPressed()
    {
        // IsMaster stands last because it shows a message, which would be out of place if the
        // press meant nothing anyway.
        if (m_currentState != ImportState.DOWNLOAD_COMPLETE || !IsScene || m_isAsking || !IsMaster())
            return;
        m_isAsking = true;
        m_title.SetText("Confirm<br>load Scene");
        m_description.SetText("Are you sure?<br>your current Scene<br>will be replaced");
        ShowButtons(m_yesButton, "Cancel");
    }

    private void LoadScene()
    {
        // Asked again, since the role may have passed to somebody else while the question was
        // open.
        if (!IsMaster() || GameManager.Instance.GetStage() is not { } stage)
            return;
        // Taken out before Closed, whose handler may clear this body and with it the field.
        DataSave save = m_loadedAsset!;
        Closed?.Invoke();
        // The stage is looked at again when Replace runs the action, as it may be gone by then.
        KeptScenes.Instance.Replace(() => stage.OrNull()?.LoadStageFromDataSave(save, loadFast: false));
    }

    /// <summary>
    /// Not a mere question: it tells the user when the answer is no.
    /// </summary>
    private static bool IsMaster()
    {
        if (!NetManager.Instance.IsMasterClient)
            FloatingTextManager.Instance.Display("You are not the room master<br>Become it in the menu: Scene, Clear scene");
        return NetManager.Instance.IsMasterClient;
    }

    /// <summary>
    /// Called when the pulled thing begins to be placed. It hands back no extra action and leaves
    /// DEPLOYING to DeploymentComplete or DeploymentCancelled.
    /// </summary>
    public void DeploymentStarted(out Action<Vector3, Quaternion>? action)
    {
        action = null;
        m_currentState = ImportState.DEPLOYING;
        m_title.SetText("Deploying");
        m_description.SetText("Where would you like<br>to place it?");
        if (m_sentAnalytics)
            return;
        m_sentAnalytics = true;
        GameManager.Instance.Analytics_SendCustomEvent("import_brl", new Dictionary<string, object>());
    }

    public void DeploymentComplete(Vector3 stagePosition, Quaternion stageRotation)
    {
        // Null without a stage, without loaded data, or when Spawn gives nothing; all three end in
        // the same message.
        SceneObject? placed = GameManager.Instance.GetStage() is { } stage && m_loadedAsset is { } save
            ? ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, stagePosition, stageRotation, stage.GetNetworkViewId())
            : null;
        // Runs for success and failure alike, so a failed attempt can be repeated. It stands
        // before Closed, which may clear the asset.
        ShowAsReady();
        if (placed is null)
        {
            FloatingTextManager.Instance.Display("Failed to spawn item");
            return;
        }
        GameUtils.HandleNewItemSpawnLogic(placed);
        if (IsDoneWhenTaken)
            Closed?.Invoke();
    }

    public void DeploymentCancelled() => ShowAsReady();

    private void AddOptions(MenuPage menu) =>
        menu.childPages.Add(new MenuPage { title = "Save", iconPrefab = UIManager.Instance.m_saveIconPrefab, onClickAction = ShowSavePage });

    private void ShowSavePage()
    {
        string? id = InventoryManager.GetInventoryIdFromAssetType(m_currentRemoteAsset!.assetType);
        // A type without an inventory has nowhere to be saved, so nothing opens.
        if (InventoryManager.Instance.GetInventoryController(id) is not { } inventory)
            return;
        OptionsLender lender = m_crystalButton.Get<OptionsLender>()!;
        var source = new InventorySaveDataSource(m_downloadedPreview!, m_loadedAsset!);
        UIWindow3D menu = lender.Menu!;
        // Remembered so that going back from the save page returns to the options.
        I_UIPage? options = menu.GetCurrentActivePage();
        menu.ShowPage(inventory.GetSavePage(menu, () => menu.ShowPage(options), () =>
        {
            // Once saved, the menu is closed first, while the lender taken above is still at hand.
            lender.Close();
            if (IsDoneWhenTaken)
                Closed?.Invoke();
        }, source, BPNode.None));
    }
}
