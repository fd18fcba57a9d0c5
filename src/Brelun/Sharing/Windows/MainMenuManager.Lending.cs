/*
 * Passes a borrowed menu from the real lender on to a hand menu, acting as borrower towards the
 * first and as lender towards the second. GetContextWithID records who holds the menu, and
 * TakeContextMenuBack clears that record once the menu has gone back. ReturnContextMenuBack
 * forwards a recall to the recorded holder. Without a live lender nothing is lent.
 */
namespace Brelun.Sharing;

/// <summary>Stands between the hand menus and whoever really lends the menus of objects.</summary>
public sealed partial class MainMenuManager : I_UIContextOptionBorrower, I_UIContextOptionLender
{
    private I_UIContextOptionLender? m_trueContextMenuLender;
    private I_UIContextOptionBorrower? m_externalContextMenuBorrower;

    public void SetBeaconContextMenuLender(I_UIContextOptionLender? lender)
    {
        if (m_trueContextMenuLender.IsAlive() && m_externalContextMenuBorrower.OrNull() is { } borrower)
        {
            // Must come before the new lender is stored: TakeContextMenuBack hands the menu to
            // whichever lender is set at that moment.
            Log.Info("I was lending a beacon context menu, getting it back");
            borrower.ReturnContextMenuBack(this);
            m_externalContextMenuBorrower = null;
        }
        m_trueContextMenuLender = lender;
    }

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = null;
        if (m_trueContextMenuLender.OrNull() is not { } lender)
            return null;
        if (m_externalContextMenuBorrower.OrNull() is { } present)
        {
            // Asked before the present holder is disturbed, so that it keeps its menu when there
            // is no other to give.
            if (!lender.IsContextAvailable(contextId))
            {
                Log.Info("Got a call for GetContextWithID(), we already were lending a menu and there's not another one available");
                return null;
            }
            present.ReturnContextMenuBack(this);
        }
        // Passes itself as the borrower, so that a later recall arrives here and can be forwarded.
        SceneObject? menu = lender.GetContextWithID(contextId, this, bodyPartNode, out targetTransform);
        if (menu is not null)
            m_externalContextMenuBorrower = borrower;
        return menu;
    }

    public bool IsContextAvailable(object? contextId) => m_trueContextMenuLender.OrNull()?.IsContextAvailable(contextId) ?? false;

    public void TakeContextMenuBack(SceneObject aContext, object? contextId)
    {
        if (m_trueContextMenuLender.OrNull() is not { } lender)
            return;
        lender.TakeContextMenuBack(aContext, contextId);
        m_externalContextMenuBorrower = null;
    }

    /// <summary>Asks for the menu back: the holder answers by returning it.</summary>
    public void ReturnContextMenuBack(I_UIContextOptionLender lender)
    {
        if (m_trueContextMenuLender.IsAlive())
            m_externalContextMenuBorrower.OrNull()?.ReturnContextMenuBack(this);
    }
}
