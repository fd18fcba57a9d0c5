/*
 * Draws the gallery pictures that need a live thing behind them: the menu, inventory and question
 * around a spawned ball, then the toys. Each subject is opened or spawned, put before the camera
 * far above the room, photographed by Shoot and destroyed, and a frame passes before the next. The
 * caller must have entered the world, and the toys come last because they change its lighting for
 * good.
 */
using System.Numerics;
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Menus;
using Brelun.Physics;
using Brelun.Sharing;
using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;

namespace App;

/// <summary>Menus that are made for what they are about, as the user of a ball finds them.</summary>
internal sealed partial class GalleryCommand
{
    /// <summary>
    /// The right factor acts first: a turn of 215 degrees about the vertical, then a tip of 15
    /// about the X axis.
    /// </summary>
    private static readonly Quaternion s_towardsEyes = Rotation.FromEuler(-15, 0, 0) * Rotation.FromEuler(0, 215, 0);

    private void DrawInUse(string wanted)
    {
        // Spawned whatever is wanted, since the menu and both inventory pictures are about it. It
        // stays near the room's floor, far below the camera.
        SceneObject ball = ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, Vector3.UnitY, Quaternion.Identity, 0)!;
        Step(0.1f);
        DrawInUse("Menu of a thing", wanted, () => EditModeBeaconContextMenuLender.Instance.GetContextWithID(
            ball.Get<Interactible>()!.GetBeacon(), m_world.CreateObject("Hand").Add<Borrower>(), BPNode.RightHand, out _)!);
        DrawInUse("Boxes of an inventory", wanted, () => OpenInventory(ball, isBoxOpen: false));
        DrawInUse("Slots of a box", wanted, () => OpenInventory(ball, isBoxOpen: true));
        DrawInUse("A question", wanted, Ask);
    }

    private void DrawToys(string wanted)
    {
        // No wall keeps the sun from them up here.
        m_world.Service<Lighting>().Opening = null;
        foreach (ToysItems toy in Enum.GetValues<ToysItems>())
        {
            string name = $"Toys - {toy}";
            // Checked before spawning, so a toy without a template is passed over and Spawn's
            // result can be taken as not null.
            if (!name.Contains(wanted, StringComparison.OrdinalIgnoreCase) || m_world.Options.Templates?.Find($"Toys/{toy}") is null)
                continue;
            SceneObject shown = ItemManager.Instance.Spawn((int)toy, ItemType.Toys, s_place + new Vector3(0, 0, k_distance), s_towardsEyes, 0)!;
            // Shoot lets 0.3 seconds pass, in which a loose toy would fall out of the picture.
            shown.Get<PhysicsComponent>()!.SetIsFrozen(true);
            Centre(shown, BoxOf(shown));
            // Centre adds no distance for a toy that fits the view, so its position ends up 0.5 +
            // 0.125 = 0.625 in front of the camera.
            shown.Transform.Position += new Vector3(0, 0, k_distance / 4);
            Shoot(name, BoxOf(shown).Size);
            shown.Destroy();
            Step(k_frameTime);
        }
    }

    /// <summary>
    /// Calls open only once the name matches, so menus that nobody wants are never built.
    /// </summary>
    private void DrawInUse(string name, string wanted, Func<SceneObject> open)
    {
        if (!name.Contains(wanted, StringComparison.OrdinalIgnoreCase))
            return;
        SceneObject shown = open();
        shown.Transform.SetPose(s_place + new Vector3(0, 0, k_distance), Quaternion.Identity);
        Step(2 * k_frameTime);
        // Passing the size rather than the object takes a single picture, not one for each page.
        Shoot(name, BoxOf(shown).Size);
        // Only the context menu has this to do, and before it is destroyed; for the inventory and
        // the question Get finds none.
        shown.Get<EditModeContextMenu>()?.CleanupBeforeDestroy();
        shown.Destroy();
        Step(k_frameTime);
    }

    private SceneObject Ask()
    {
        var dialog = m_world.Instantiate(ModalDialog3D.Template).Get<ModalDialog3D>()!;
        dialog.Display("Quit game", "Are you sure you want to quit?", "Yes", "No", UIManager.Instance.m_confirmIconPrefab,
            UIManager.Instance.m_cancelIconPrefab, null, null);
        // Acts as if the right hand pointed at the left button, so the picture shows it that way.
        dialog.m_leftButton.OnPointerEnter(new BodyPartPointerEventData(BPNode.RightHand));
        return dialog.SceneObject;
    }

    private SceneObject OpenInventory(SceneObject thing, bool isBoxOpen)
    {
        var window = m_world.CreateObject("Inventory").Add<UIWindow3D>();
        window.ShowPage(InventoryManager.Instance.GetInventoryController(InventoryManager.m_itemsIdKey)!
            .GetSavePage(window, null, () => { }, new InventorySaveDataSource(thing.Get<Persistence>()!), BPNode.None));
        // The page is the same for both pictures; only this toggle, with its callbacks, tells the
        // slots from the boxes.
        if (isBoxOpen)
            window.SceneObject.GetBelow<InventoryBox>()!.SetToggleState(true, performCallbacks: true);
        return window.SceneObject;
    }

    /// <summary>
    /// The lender asks for a borrower. Nothing happens on return, because DrawInUse itself cleans
    /// up and destroys the menu.
    /// </summary>
    private sealed class Borrower : Component, I_UIContextOptionBorrower
    {
        public void ReturnContextMenuBack(I_UIContextOptionLender lender) { }
    }
}
