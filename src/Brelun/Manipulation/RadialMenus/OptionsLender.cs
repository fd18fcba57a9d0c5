/*
 * Keeps an offer of options on a widget and builds the menu only when it is wanted. OfferAt stores
 * the callback that fills the menu and adds the container through which a hand finds the lender. A
 * hand borrows the menu through GetContextWithID and gives it back through TakeContextMenuBack,
 * while ShowHere opens it without a borrower. A non-null m_addOptions means that the offer stands;
 * Withdraw ends it, Close only ends the present menu.
 */
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Manipulation;

/// <summary>Offers the round "Options" menu of a widget to the hand that points at it.</summary>
public sealed class OptionsLender : Component, I_UIContextOptionLender
{
    private const int k_menuTheme = 2;

    private Action<MenuPage>? m_addOptions;
    private I_UIContextOptionBorrower? m_currentContextBorrower;

    /// <summary>The lent menu, for options that show further pages in it.</summary>
    internal UIWindow3D? Menu { get; private set; }

    protected override void OnDisabled() => Withdraw();
    protected override void OnDestroyed() => Close();

    /// <param name="addOptions">Puts them into the menu, each time it is asked for.</param>
    internal static OptionsLender OfferAt(UIElement3D widget, Action<MenuPage> addOptions)
    {
        OptionsLender lender = widget.SceneObject.Get<OptionsLender>() ?? widget.SceneObject.Add<OptionsLender>();
        // No callback means no container either, as Withdraw removes both. A repeated offer only
        // replaces the callback and so adds no second container.
        if (lender.m_addOptions is null)
        {
            UIContextOptionContainer container = widget.SceneObject.Add<UIContextOptionContainer>();
            container.SetContextResponder(lender);
            container.SetContextID(0);
        }
        lender.m_addOptions = addOptions;
        return lender;
    }

    public void Withdraw()
    {
        if (m_addOptions is null)
            return;
        // Cleared before Close, so IsContextAvailable already answers false while the menu is
        // being returned.
        m_addOptions = null;
        Close();
        Get<UIContextOptionContainer>()?.Destroy();
    }

    /// <summary>The menu goes, the offer stays.</summary>
    public void Close()
    {
        I_UIContextOptionBorrower? borrower = m_currentContextBorrower;
        // Forgotten before the borrower is called, so a Close from within that call does not ask
        // it again. With a live borrower the menu is not destroyed here but in
        // TakeContextMenuBack.
        m_currentContextBorrower = null;
        if (borrower.IsAlive())
            borrower.ReturnContextMenuBack(this);
        else
            DestroyMenu();
    }

    /// <summary>Opens the menu before the widget, for who presses a button instead of asking the hand.</summary>
    internal void ShowHere(Vector3 place)
    {
        Close();
        Make();
        Menu!.SceneObject.SetParent(SceneObject, keepWorldPose: false);
        Menu.Transform.LocalPosition = place;
        WayOut.AddTo(Menu.SceneObject, WayOutOf.Menu, Close);
    }

    public bool IsContextAvailable(object? contextId) => m_addOptions is not null;

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = null;
        if (m_addOptions is null)
        {
            Log.Error("Why did i get a get context request when we were not offering one?");
            return null;
        }
        targetTransform = Transform;
        // The old menu goes before the new borrower is stored; otherwise Close would ask the new
        // one to return a menu it never got.
        Close();
        m_currentContextBorrower = borrower;
        Make();
        return Menu!.SceneObject;
    }

    public void TakeContextMenuBack(SceneObject aContext, object? contextId)
    {
        m_currentContextBorrower = null;
        DestroyMenu();
    }

    /// <summary>
    /// Needs a standing offer. Menu is assigned only after the callback has run, so options must
    /// read it when they are clicked, not while they are being added.
    /// </summary>
    private void Make()
    {
        // A fresh page each time, since the callback appends to it. As this is a first page, its
        // click action becomes the button in the middle.
        var menu = new MenuPage { title = "Options", centerButtonTitle = "Close", onClickAction = Close };
        m_addOptions!(menu);
        Menu = OptionsMenuGenerator.Instance.GenerateOptionsMenuFromData(menu, "Options", WindowThemeManager.Instance.GetWindowTheme(k_menuTheme));
    }

    private void DestroyMenu()
    {
        Menu.OrNull()?.SceneObject.Destroy();
        Menu = null;
    }
}
