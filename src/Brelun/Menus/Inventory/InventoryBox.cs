/*
 * Shows one box of an inventory as a round toggle that opens into a page of slots. ConfigureWith
 * comes first, since it stores the data, storage, callbacks and save request that the rest reads.
 * A click ends in OnBoxStateChanged, which builds or destroys the page and tells the
 * I_BoxStateCallback. The thumbnail has its own path: LoadThumbnail borrows a preview from the
 * pool, PersistenceLoadOperationComplete fills it when the disk has answered, and OnDestroyed
 * gives it back. A null m_save means loading, which decides the theme, the title and whether empty
 * slots are listed.
 */
using Platform.Text;

namespace Brelun.Menus;

/// <summary>A box of an inventory, with the thumbnail of its first slot. Switched on it shows all its slots around itself.</summary>
public sealed class InventoryBox : UIToggle3D, I_PersistenceAsyncCallback
{
    private const int k_loadModeThemeIndex = 0;
    private const int k_saveModeThemeIndex = 1;
    private const float k_radius = 0.021f;

    /// <summary>Width of the box's name: also folders of the user's own are boxes.</summary>
    private const float k_nameWidth = 0.031f;

    /// <summary>Letters of a name that the title has room for, in any alphabet.</summary>
    private const int k_longestInTitle = 7;

    private const float k_thumbnailScale = 0.15f;

    private static readonly Vector3 s_thumbnailPlace = new(0, 0.004f, -0.016f);

    /// <summary>Where the letter of the box stands when there is a thumbnail above it.</summary>
    private static readonly Vector3 s_letterPlace = new(0, -0.0145f, 0);

    private InventoryStorage m_storage = null!;
    private I_BoxStateCallback? m_stateCallbacks;
    private InventorySaveRequest? m_save;
    private UIWindow3D m_myFakeWindow = null!;
    private InventoryBoxContentsPage? m_currentSaveLoadPage;
    /// <summary>
    /// Borrowed from the pool, so it has to be returned there. Null when the box has no content or
    /// its first slot has no preview file.
    /// </summary>
    private VoxelPreviewController? m_voxelPreview;
    /// <summary>
    /// Set by OpenAsOnly and not reset: from then on a click can't close the box.
    /// </summary>
    private bool m_isOnly;

    [Authored] public Template m_contentsPagePrefab = OptionsMenuPage.MakeTemplate<InventoryBoxContentsPage>("Slots");
    [Authored] public Template m_slotButtonPrefab = null!;

    internal InventoryStorage.InventoryBox Data { get; private set; }
    internal bool IsNew => !m_storage.BoxHasContents(Data.boxId);
    internal bool HasRoom => m_storage.HasRoom(Data.boxId);

    /// <summary>The button in the middle of the boxes.</summary>
    internal static Template MakeBackButton() => Ui.RingButtonOf<UIButton3D>("Back", (back, shape) =>
    {
        MakeDisc(shape);
        back.m_iconContainer!.World.Instantiate(IconTemplate.Make("Back", Icons.Back), back.m_iconContainer);
    });

    /// <typeparam name="T">The buttons of its slots.</typeparam>
    internal static Template MakeTemplate<T>(string name) where T : InventoryButtonSaveLoad, new()
    {
        // Made outside the builder so that the box's template can keep it; ShowContents gives it
        // to the slots as their button.
        Template slot = Ui.RingButtonOf<T>($"{name} slot");
        return Ui.RingButtonOf<InventoryBox>(name, (box, shape) =>
        {
            MakeDisc(shape);
            (box.m_myText!.m_lineWidth, box.m_myText.m_mostLines) = (k_nameWidth, 2);
            box.m_slotButtonPrefab = slot;
        });
    }

    internal void ConfigureWith(InventoryStorage.InventoryBox data, InventoryStorage storage, I_BoxStateCallback stateCallbacks, InventorySaveRequest? save)
    {
        (Data, m_storage, m_stateCallbacks, m_save) = (data, storage, stateCallbacks, save);
        SetButtonText(data.displayName);
        AddOnClickListener(OnBoxStateChanged);
        // Theme reads m_save, so this has to follow the assignment above.
        ApplyTheme(Theme);
        if (storage.GetFirstContentFromBox(data.boxId) is { } slot)
            LoadThumbnail(storage.GetContentFilename(data.boxId, slot)!);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        // A null m_save passes this test too, so boxes can be opened for loading. Only a save that
        // is too new swallows the click, before the toggle changes.
        if (m_save is not { IsTooNew: true })
            base.OnPointerClick(eventData);
    }

    public void OnBoxStateChanged()
    {
        if (!m_stateCallbacks.IsAlive())
            return;
        if (IsToggled() || m_isOnly)
        {
            // An only box may be switched off here, by a click or because it was not opened yet.
            // It is switched on without callbacks, so that this method isn't entered a second
            // time.
            SetToggleState(true, performCallbacks: false);
            // A click on an only box that is open already ends here and keeps its page, instead of
            // building another.
            if (m_currentSaveLoadPage.IsAlive())
                return;
            // Before the callback: InventoryBoxSelectPage answers OnBoxOpen by reading the page's
            // title and looking for the slots below this box.
            ShowContents();
            m_stateCallbacks.OnBoxOpen(Data.boxId);
        }
        else
        {
            m_stateCallbacks.OnBoxClose(Data.boxId);
            HideContents();
        }
        ShowThumbnail();
    }

    /// <summary>Opens the box for good: there is nothing else to choose.</summary>
    internal void OpenAsOnly()
    {
        m_isOnly = true;
        OnBoxStateChanged();
    }

    public void MoveTo(Vector3 localPosition) => Transform.LocalPosition = localPosition;

    /// <param name="scale">Of the menu that it is a part of.</param>
    internal void SetScale(float scale)
    {
        // Counts from k_radius and not from the present radius, so repeated calls don't add up: a
        // scale of 2 gives 0.042, and 1 after it gives 0.021 again.
        var disc = (UIButton3DModelArc)m_myModel!;
        disc.outerRadius = k_radius * scale;
        disc.UpdateData();
    }

    /// <summary>
    /// Null while the box is closed.
    /// </summary>
    public string? GetBoxTitle() => m_currentSaveLoadPage.OrNull()?.GetTitle();

    public void ShowContents()
    {
        var menu = new OptionsMenuGenerator.MenuPage
        {
            title = $"{(m_save is null ? "Box" : "Save into box")} {GameUtils.Shorten(Data.boxId, k_longestInTitle)}",
            pagePrefab = m_contentsPagePrefab,
        };
        // Empty slots are listed only to save, as there is nothing to take out of them. The slot's
        // id travels as metadata2, by which the page later finds and configures its buttons.
        foreach (InventoryStorage.BoxContent slot in m_storage.GetBoxContents(Data.boxId, includeEmptySlots: m_save is not null))
            menu.childPages.Add(new OptionsMenuGenerator.MenuPage
            {
                title = slot.contentName,
                buttonPrefab = m_slotButtonPrefab,
                metadata1 = Data.boxId,
                metadata2 = slot.contentId,
            });
        SceneObject page = OptionsMenuGenerator.Instance.GenerateUIPagesFromData(menu, m_myFakeWindow.SceneObject, null, Theme);
        m_currentSaveLoadPage = page.Get<InventoryBoxContentsPage>()!;
        // Only now are there buttons below the page for it to configure.
        m_currentSaveLoadPage.ConfigureWith(m_storage, Data.boxId, m_save);
        m_myFakeWindow.ShowPage(m_currentSaveLoadPage);
    }

    public void HideContents()
    {
        if (m_currentSaveLoadPage.OrNull() is not { } page)
            return;
        // Borrowed previews go back to the pool first, or they would be destroyed with the page.
        // Inactive slots count too, because a deleted slot is only hidden.
        foreach (ButtonWithVoxelPreview slot in page.SceneObject.GetAllBelow<ButtonWithVoxelPreview>(inactiveToo: true))
            slot.ReturnVoxelPreview();
        page.SceneObject.DestroyNow();
        m_currentSaveLoadPage = null;
    }

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        // The preview may have gone while the disk was read.
        if (m_voxelPreview.OrNull() is not { } thumbnail)
            return;
        // Null fails this test as well, so a load without a result is logged like one of the wrong
        // type.
        if (result is not VoxelPreview preview)
        {
            Log.Error($"corrupt file async: {filename}");
            return;
        }
        thumbnail.LoadPreview(preview);
        thumbnail.m_isSpinning = !thumbnail.IsFlat;
        // The box may have been opened during the load: this hides the new thumbnail again in that
        // case.
        ShowThumbnail();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myFakeWindow = World.CreateObject("Window", SceneObject).Add<UIWindow3D>();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // A load that is still running must not call a destroyed box. The managers may be gone
        // before the box when the world closes, hence OrNull.
        PersistenceManager.Instance.OrNull()?.ForgetCallback(this);
        if (m_voxelPreview is not null)
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_voxelPreview);
    }

    private WindowTheme Theme => WindowThemeManager.Instance.GetWindowTheme(m_save is null ? k_loadModeThemeIndex : k_saveModeThemeIndex);

    /// <summary>Shows the thumbnail. An open box has only its letter, in the middle.</summary>
    private void ShowThumbnail()
    {
        m_voxelPreview.OrNull()?.SceneObject.SetActive(!IsToggled());
        (m_myText!.m_size, m_myText.m_font) = IsToggled() ? (UiStyle.k_titleText, Fonts.Round) : (UiStyle.k_tightText, Fonts.Plain);
        // Three cases: closed with a thumbnail, the name has one line below it; closed without
        // one, it has two lines in the middle; open, the box's id stands in the middle.
        bool isBelowThumbnail = m_voxelPreview.IsAlive() && !IsToggled();
        m_myText.m_mostLines = isBelowThumbnail ? 1 : 2;
        SetButtonText(IsToggled() ? Data.boxId : Data.displayName);
        m_myText.Rebuild();
        m_myText.Transform.LocalPosition = isBelowThumbnail ? s_letterPlace : Vector3.Zero;
    }

    private void LoadThumbnail(string filename)
    {
        // Nothing is borrowed without a file, so the name keeps the middle of the box.
        if (!PersistenceManager.Instance.PreviewFileExists(filename))
            return;
        m_voxelPreview = PoolManager.Instance.BorrowVoxelPreview(m_iconContainer!);
        m_voxelPreview.Transform.SetLocalPose(s_thumbnailPlace, Quaternion.Identity);
        m_voxelPreview.Transform.LocalScale = new Vector3(k_thumbnailScale);
        // The container is flattened and not the preview, so the depth stays small whichever way
        // the voxels turn inside it.
        m_iconContainer!.Transform.LocalScale = new Vector3(1, 1, ButtonWithVoxelPreview.k_flatness);
        PersistenceManager.Instance.LoadPreviewFromDiskAsync(filename, this, null);
    }

    /// <summary>
    /// An inner radius of 0 closes the ring to a full disc.
    /// </summary>
    private static void MakeDisc(UIButton3DModelArc shape) => (shape.segments, shape.innerRadius, shape.outerRadius) = (1, 0, k_radius);

    public interface I_BoxStateCallback
    {
        void OnBoxOpen(string boxId);
        void OnBoxClose(string boxId);
    }
}
