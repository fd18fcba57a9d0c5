using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.UI;
using Brelun.Xr;
using Cloud;
using Platform;
using Platform.Graphics;
using Platform.Maths;
using Platform.Storage;
using static Brelun.Menus.AssetExportWindow;

namespace Brelun.Tests.Menus;

public sealed class PublishingTests : CloudTest
{
    private const string k_graphQL = "POST /cloud/v1/graphql";

    private World LogIn(string user)
    {
        World world = StartWithCloud();
        Welcome(world, user);
        Step(4);
        return world;
    }

    [Fact]
    public void A_scene_arrives_whole_where_only_its_code_is_known()
    {
        World ann = LogIn("ann"), ben = LogIn("ben");
        byte[] picture = PictureFile.ToPng(2, 1, [255, 0, 0, 255, 0, 0, 255, 255]);
        string address = $"/files/{ContentFiles.NameOf(picture, "png")}";
        // Only Ann has the file: it was dropped while other services were in use.
        ann.Data.Write(ContentFiles.PlaceOf(ContentFiles.NameIn(address)!), picture);
        SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.UnitX);
        In(ann, () => ItemManager.Instance.Spawn((int)InternalItems.ImageObject, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!
            .Get<ImageNetworkObject>()!.InitializeWith(address));
        Run(1);
        string code = Publish(ann, StageOf(ann), "Grüße");

        In(ben, () => UIManager.Instance.GetMainMenu()!.ShowMainMenuPage(UIManager.Instance.GetMainMenu()!.m_scanPage));
        Run(1.2f);
        In(ben, () => QRCodeTrackingManager.Instance.Desktop!.Enter(code));
        Run(1);
        QRCodeImportWindow found = Assert.Single(ben.FindAll<QRCodeImportWindow>());
        Assert.Equal("Grüße", found.m_smallTitle.m_myText!.GetTextString());
        Assert.Single(ben.FindAll<CodePoster>());
        In(ben, found.ExpandView);
        Drive(ben, "click Download\nwait 1");
        Assert.Empty(ben.FindAll<CodePoster>());
        Assert.Equal(AssetBody.ImportState.DOWNLOAD_COMPLETE, found.GetCurrentState());
        In(ben, () => QRCodeTrackingManager.Instance.Desktop!.Enter(code));
        Run(1);
        QRCodeImportWindow again = Assert.Single(ben.FindAll<QRCodeImportWindow>(), window => window != found);
        Run(2);
        List<Rect> areas = In(ben, () => WindowsInView.FindAreas([UIWindowBody.GroundOf(again.SceneObject)!, UIWindowBody.GroundOf(found.SceneObject)!]));
        Assert.False(areas[0].Touches(areas[1]));
        In(ben, again.ExpandView);
        Assert.True(In(ben, () => ben.Service<WaysOut>().LeaveNewest(WayOutOf.Window)));
        Run(0.1f);
        Assert.Same(found, Assert.Single(ben.FindAll<QRCodeImportWindow>()));
        In(ben, () => StageOf(ben).State = StageOf(ben).State with { Unsaved = Stage.WORK.CHANGED });
        In(ben, () => found.SceneObject.GetBelow<AssetBody>()!.PreviewPressed());
        Assert.Contains("What stood here waits in the menu", Drive(ben, "wait 0.2\nclick Yes\nwait 1\ntexts"));
        Run(3);
        Assert.Empty(ben.FindAll<QRCodeImportWindow>());
        Assert.Equal(2, In(ben, () => StageOf(ben).GetItemCount()));
        Assert.True(Assert.Single(ben.FindAll<ImageNetworkObject>()).ModelIsReady);
    }

    [Fact]
    public void Who_types_at_once_names_what_is_published_wherever_the_mouse_is()
    {
        World ann = LogIn("ann");
        In(ann, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(ann, "mouse 640 300\nspawn SoccerCar 0 0.95 1\nwait 1\nmouse /Stage/SoccerCar\nwait 0.7");
        Drive(ann, "keyboard F\nuntil 1 Publish\nwait 0.3\nmouseclick Publish\nwait 0.7");
        Assert.Contains("What it is called", Drive(ann, "texts"));
        Vector3 stand = ann.Xr.Rig.Head.Position;
        Drive(ann, "keyboard W 0.3\ntype Wagon");
        Assert.Equal(("Wagon", stand), (Assert.Single(ann.FindAll<AssetExportWindow>()).m_titleInput.GetTextString(), ann.Xr.Rig.Head.Position));
        Drive(ann, "keyboard Escape\nkeyboard W 0.3");
        Assert.NotEqual(stand, ann.Xr.Rig.Head.Position);
    }

    [Fact]
    public void A_question_stops_neither_the_typing_nor_the_upload()
    {
        World ann = LogIn("ann");
        AssetExportWindow window = OpenFor(ann, SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.Zero), "Car");
        Ask();
        Drive(ann, "wait 0.5\nclick Yes\nwait 0.2");
        Assert.Equal((true, "Car"), (window.SceneObject.IsActive, window.m_titleInput.GetTextString()));
        In(ann, window.PublishButtonPressed);
        Ask();
        Drive(ann, "wait 2\nclick Yes\nwait 0.2");
        Assert.Equal((true, ExportState.COMPLETE), (window.SceneObject.IsActive, window.m_currentState));

        void Ask() => In(ann, () => PlayerManager.Instance.GetLocalPlayer()!.ShowTwoButtonModalDialog("Well?", "", "Yes", "No", null, null, null, null));
    }

    /// <summary>The files would stay with the program's own services.</summary>
    [Fact]
    public void A_scene_with_dropped_files_isnt_published_where_nobody_finds_them()
    {
        using var cloud = CloudServer.Start(new CloudOptions());
        World ann = Start(prepare: world => world.SetService(new ServiceAddresses { Cloud = $"{cloud.Home}cloud" }));
        ann.Web.Home = Task.FromResult<Uri?>(Server.Home);
        ann.Web.Know($"{cloud.Home}");
        In(ann, () => CloudManager.Instance.HandleNewRefreshToken(cloud.Welcome("ann@brelun.example")));
        Step(4);
        byte[] picture = PictureFile.ToPng(1, 1, [255, 0, 0, 255]);
        In(ann, () => SharedFiles.Instance.Share($"/files/{ContentFiles.NameOf(picture, "png")}", picture));
        In(ann, () => ItemManager.Instance.Spawn((int)InternalItems.ImageObject, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!
            .Get<ImageNetworkObject>()!.InitializeWith($"/files/{ContentFiles.NameOf(picture, "png")}"));
        Run(1);
        AssetExportWindow window = OpenFor(ann, StageOf(ann), "Table");
        In(ann, window.PublishButtonPressed);
        Run(2);
        Assert.Equal("Error exporting: some of its<br>pictures or models can't be sent", window.m_errorText.GetTextString());
    }

    [Theory]
    [InlineData(k_graphQL, 500, "Internal error")]
    [InlineData("POST /cloud/v1/asset", 500, "Internal: unexpected status<br>NETWORK_ERROR")]
    [InlineData("GET /cloud/v1/share", 500, "Error exporting: Publish Failed")]
    public void A_failure_is_told_and_the_form_keeps_what_was_typed(string route, int code, string told)
    {
        World ann = LogIn("ann");
        AssetExportWindow window = OpenFor(ann, SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.Zero), "Car");
        Script.Answer(route, code);
        In(ann, window.PublishButtonPressed);
        Run(2);
        Assert.Equal((ExportState.ERROR, told), (window.m_currentState, window.m_errorText.GetTextString()));
        Assert.DoesNotContain(Script.Received, request => request.Text.Contains("publishAsset"));

        Drive(ann, "click Back\nwait 0.2");
        Assert.Equal("Car", window.m_titleInput.GetTextString());
        In(ann, window.PublishButtonPressed);
        Run(2);
        Assert.Equal(ExportState.COMPLETE, window.m_currentState);
    }

    [Fact]
    public void What_cannot_be_saved_says_so_in_place_of_waiting()
    {
        World ann = LogIn("ann");
        Probe thing = Spawn(ann);
        In(ann, () => thing.SceneObject.Add<Unsavable>());
        AssetExportWindow window = OpenFor(ann, thing, "Thing");
        Log.Expect("A task in the background failed");
        // Nor can the copy of the scene that is made meanwhile.
        Log.Allow("Couldn't save kept/now/scene");
        In(ann, window.PublishButtonPressed);
        Run(2);
        Assert.Equal((ExportState.ERROR, "Error exporting: part of it<br>can't be saved"), (window.m_currentState, window.m_errorText.GetTextString()));
    }

    private sealed class Unsavable : Component, I_SaveHook
    {
        public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository) => persistence.SaveData("Price", 1.5m);
    }

    [Fact]
    public void Where_no_browser_opens_the_address_is_told_and_can_be_copied()
    {
        World world = LogIn("ann");
        world.SetService<I_Browser>(new NoBrowser());
        In(world, () => GameUtils.OpenURL("https://club.example/share/asset/7"));
        Assert.Contains("https://club.example/share/asset/7", Drive(world, "wait 1\ntexts"));
        Drive(world, "click Copy");
        Assert.Equal("https://club.example/share/asset/7", world.Text.Clipboard.Text);
    }

    private sealed class NoBrowser : I_Browser
    {
        public Task<bool> Open(Uri address) => Task.FromResult(false);
    }

    [Fact]
    public void Late_answers_to_a_closed_window_are_nobodys()
    {
        World ann = LogIn("ann");
        NetworkObject car = SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.Zero), horse = SpawnToy<NetworkObject>(ann, ToysItems.Horse, Vector3.UnitX);
        AssetExportWindow window = OpenFor(ann, car, "Car");
        In(ann, () =>
        {
            window.PublishButtonPressed();
            window.DismissButtonPressed();
        });
        OpenFor(ann, horse, "Horse");
        Run(2);
        Assert.Equal(ExportState.INPUT_FORM, window.m_currentState);
        Assert.DoesNotContain(Script.Received, request => request.Method == "PUT");
        In(ann, window.PublishButtonPressed);
        Run(2);
        Assert.Equal(ExportState.COMPLETE, window.m_currentState);
        Assert.Equal(2, Script.Received.Count(request => request.Method == "PUT"));
    }

    [Fact]
    public void A_slot_is_published_as_it_was_saved()
    {
        World ann = LogIn("ann");
        NetworkObject car = SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.Zero);
        InventoryStorage items = In(ann, () => new InventoryStorage(InventoryManager.m_itemsIdKey));
        Assert.True(In(ann, () => PersistenceManager.Instance.SaveToDisk(items.GetContentFilename("A", "01")!, car.SceneObject, null)));
        In(ann, () => UIManager.Instance.DisplayQRCodeExportWindow(items, "A", "02"));
        Assert.Equal("That save file no longer exists", In(ann, () => PublishWindow.m_errorText.GetTextString()));

        In(ann, () => UIManager.Instance.DisplayQRCodeExportWindow(items, "A", "01"));
        Run(0.5f);
        In(ann, () =>
        {
            PublishWindow.m_titleInput.SetTextString("Car");
            PublishWindow.m_descriptionInput.SetTextString("Saved");
            PublishWindow.PublishButtonPressed();
            // Before the first answer.
            PublishWindow.m_uploadingPage.GetBelow<UIButton3D>()!.OnClickEvents.Run();
        });
        Assert.Equal((ExportState.INPUT_FORM, "Car"), In(ann, () => (PublishWindow.m_currentState, PublishWindow.m_titleInput.GetTextString())));
        In(ann, () => PublishWindow.PublishButtonPressed());
        Run(2);
        Assert.Equal(ExportState.COMPLETE, In(ann, () => PublishWindow.m_currentState));
    }

    [Fact]
    public void Without_a_login_it_leads_to_the_account_and_empty_texts_are_asked_for()
    {
        World nobody = StartWithCloud();
        AssetExportWindow window = OpenFor(nobody, SpawnToy<NetworkObject>(nobody, ToysItems.SoccerCar, Vector3.Zero), "");
        Assert.Equal((ExportState.ERROR, "Login required"), (window.m_currentState, window.m_titleText.GetTextString()));

        World ann = LogIn("ann");
        window = OpenFor(ann, SpawnToy<NetworkObject>(ann, ToysItems.SoccerCar, Vector3.Zero), "Car");
        In(ann, () =>
        {
            window.m_descriptionInput.SetTextString(" ");
            window.PublishButtonPressed();
        });
        Assert.Contains(ann.FindAll<FloatingText>(), text => text.m_myText!.GetTextString() == "Input Description");
        Assert.Equal(ExportState.INPUT_FORM, window.m_currentState);
    }

    [Fact]
    public void Featured_things_are_asked_for_again_after_a_failure()
    {
        World world = LogIn("ann");
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Script.Answer("POST /cloud/v1/featured", 500);
        Open(menu.m_featuredItemsPage);
        Assert.Equal("Couldn't retrieve item", menu.m_featuredItemsPage.m_statusText.m_what.GetTextString());
        Open(menu.m_modePage);
        Open(menu.m_featuredItemsPage);
        Assert.Equal("That's all for today!", menu.m_featuredItemsPage.m_statusText.m_what.GetTextString());

        void Open(UIPage3D page)
        {
            In(world, () =>
            {
                menu.SceneObject.SetActive(true);
                menu.ShowMainMenuPage(page);
            });
            Run(0.3f);
        }
    }
}
