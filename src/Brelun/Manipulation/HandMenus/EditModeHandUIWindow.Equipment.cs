/*
 * Puts a lender's page on the hand, takes it off again, and offers either as the cursor moves.
 * InterfaceCursorReport judges the widget under the cursor and passes on to OfferContextWindow or
 * OfferEquipment, which change the offer flags and call ShowPageByState only when something
 * changed. Lender, id and page describe one loan: Equip sets them together and
 * ReturnEquipmentToLender ends it.
 */
namespace Brelun.Manipulation;

/// <summary>Pages of other windows that the hand wears, as the brush of an editor.</summary>
public sealed partial class EditModeHandUIWindow
{
    /// <summary>A window nearer than this to the hand is within reach: it needs no context window.</summary>
    private const float k_reach = 0.15f;

    private I_UIContextOptionLender? m_currentEquipmentLender;
    private object? m_currentEquipmentID = 0;
    private HandUIPageEquipment? m_currentEquipment;

    /// <summary>Puts on a lender's page, in place of what is worn.</summary>
    public void Equip(I_UIContextOptionLender contextResponder, object? contextID, bool emitEquippedText)
    {
        // What is worn goes back first, so a loan that fails below leaves the hand with nothing
        // on.
        ReturnEquipmentToLender();
        if (contextResponder.GetContextWithID(contextID, this, m_bodyPartNode, out _) is not { } sceneObject)
            return;
        // An object of the wrong kind is already borrowed, so it must be returned before giving
        // up.
        if (sceneObject.Get<HandUIPageEquipment>() is not { } page)
        {
            Log.Error("Context returned was not a HandUIPageEquipment");
            contextResponder.TakeContextMenuBack(sceneObject, contextID);
            return;
        }
        (m_currentEquipmentLender, m_currentEquipmentID, m_currentEquipment) = (contextResponder, contextID, page);
        Wear(page);
        page.EquipToBodypart(m_bodyPartNode, this);
        // The cursor may still rest on the widget just used. Without this the next report would
        // offer to take the page off again.
        m_justEquipped = true;
        m_isShowingEquip = m_isShowingUnequip = false;
        if (emitEquippedText)
            DisplayFloatingTextAtCursorLoc("Equip");
        ShowPageByState();
    }

    public void EquipPressed()
    {
        if (m_bodyPartCursor?.GetCurrentUIContextContainer().OrNull() is not { } container || !container.GetIsEquippable()
            || container.GetContextResponder() is not { } lender)
            Log.Error("Got an equip call but the context was not equippable");
        else
            Equip(lender, container.GetContextID(), emitEquippedText: true);
    }

    public void UnequipPressed()
    {
        ReturnEquipmentToLender();
        DisplayFloatingTextAtCursorLoc("Unequip");
        ShowPageByState();
    }

    public void UnequipRequest(HandUIPageEquipment requestor)
    {
        // Only the page now worn may ask, so that an earlier one can't take off its successor.
        if (requestor == m_currentEquipment)
            UnequipPressed();
        else
            Log.Error("Got an unequip request but not from my current equipment");
    }

    public void ReturnEquipmentToLender()
    {
        if (!m_currentEquipmentLender.IsHeld() || !m_currentEquipment.IsHeld())
            return;
        (I_UIContextOptionLender lender, HandUIPageEquipment page) = (m_currentEquipmentLender, m_currentEquipment);
        (m_currentEquipmentLender, m_currentEquipment) = (null, null);
        // The fields are already null here, so a call that leads back into this method stops at
        // its first check. A destroyed page is not handed back, but the decorations are cleared in
        // either case.
        if (page.IsAlive())
        {
            page.RemoveFromWindow();
            page.UnequipFromBodypart();
            lender.OrNull()?.TakeContextMenuBack(page.SceneObject, m_currentEquipmentID);
        }
        ClearPageDecorations();
    }

    /// <summary>
    /// Picks one of three outcomes. A context that is available is offered to wear if equippable,
    /// and as a window if not; one that is not available may be the worn page itself, which can be
    /// taken off. In other cases both offers are withdrawn.
    /// </summary>
    public void InterfaceCursorReport(BodyPartCursor cursor, BPNode bodyPart, BPInputType inputType)
    {
        if (m_bodyPartCursor is not { } ownCursor)
        {
            Log.Error("how is this possible?");
            return;
        }
        I_UIContextOptionContainer? container = ownCursor.GetCurrentUIContextContainer().OrNull();
        I_UIContextOptionLender? lender = container?.GetContextResponder().OrNull();
        bool isEquippable = container?.GetIsEquippable() ?? false, wantsEquip = false, wantsUnequip = false;
        // Leaving the widgets ends the just-equipped state, so coming back to the same one can
        // offer unequip.
        if (lender is null || !cursor.IsUILayerHit())
        {
            m_justEquipped = false;
        }
        else if (lender.IsContextAvailable(container!.GetContextID()))
        {
            wantsEquip = isEquippable;
            // At a distance of 0.2 the context window is offered; at 0.15 or less it is not, and
            // the report goes on to withdraw the offers.
            if (!isEquippable && Vector3.Distance(cursor.GetCursorPosition(), cursor.GetCursorOrigin()) > k_reach)
            {
                OfferContextWindow();
                return;
            }
        }
        else if (m_currentEquipment.IsAlive() && isEquippable)
        {
            // Equal ids from the same lender count as the same widget here, whereas
            // ContextUIEquipHandUIWindow asks for the same instance.
            if (lender == m_currentEquipmentLender && Equals(container.GetContextID(), m_currentEquipmentID))
                wantsUnequip = !m_justEquipped;
            else
                m_justEquipped = false;
        }
        OfferEquipment(wantsEquip, wantsUnequip);
    }

    private void OfferContextWindow()
    {
        // Takes one step per report. If an equip offer was showing, the first report marks the
        // cursor as over a context, the second drops the offer, and a third changes nothing.
        if (!m_isOverUIContext)
            (m_isOverUIContext, m_justEquipped) = (true, false);
        else if (m_isShowingEquip || m_isShowingUnequip)
            m_isShowingEquip = m_isShowingUnequip = false;
        else
            return;
        ShowPageByState();
    }

    private void OfferEquipment(bool wantsEquip, bool wantsUnequip)
    {
        // Only the first difference found is settled, and the next report settles the next. Going
        // from a context widget to an equippable one takes two reports: the first clears
        // m_isOverUIContext, the second sets m_isShowingEquip.
        if (m_isOverUIContext)
            m_isOverUIContext = m_justEquipped = false;
        else if (wantsEquip != m_isShowingEquip)
            (m_isShowingEquip, m_isShowingUnequip, m_justEquipped) = (wantsEquip, false, false);
        else if (wantsUnequip != m_isShowingUnequip)
            (m_isShowingEquip, m_isShowingUnequip) = (false, wantsUnequip);
        else
            return;
        ShowPageByState();
    }
}
