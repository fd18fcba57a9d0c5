/*
 * Lets a hand wear a page lent by the widget under its cursor, and give it back.
 * InterfaceCursorReport sets the two offer flags, ShowPageByState turns flags and worn page into
 * the page to show, and the press handlers borrow and return. OnActivate subscribes to the tracker
 * of the hand's body part and OnDeactivate unsubscribes by the same node, so the node must not
 * change between them.
 */
namespace Brelun.Manipulation;

/// <summary>A smaller hand menu: it only puts pages on and off.</summary>
[Agreed]
public sealed class ContextUIEquipHandUIWindow : HandUIWindow, I_BeaconTrackerListener, I_UIContextOptionBorrower
{
    [Authored] public HandUIPage m_equipPage = null!;
    [Authored] public HandUIPage m_unequipPage = null!;

    private HandUIPage? m_currentEquipment;
    private I_UIContextOptionLender? m_currentContextLender;
    private object? m_currentContextID = 0;
    private bool m_isShowingEquip;
    private bool m_isShowingUnequip;
    /// <summary>
    /// Holds back the unequip offer while the cursor still rests on the widget just used. A report
    /// from anywhere else clears it.
    /// </summary>
    private bool m_justEquipped;

    protected override void OnCreated()
    {
        base.OnCreated();
        ShowPageByState();
    }

    public override void SetControllingBodyPart(BPNode node)
    {
        base.SetControllingBodyPart(node);
        m_equipPage.SetBodyPart(node);
        m_unequipPage.SetBodyPart(node);
    }

    public override void OnActivate()
    {
        base.OnActivate();
        BeaconTrackerManager.Instance.FindTracker(m_bodyPartNode)?.AddInterfaceListener(this);
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        BeaconTrackerManager? trackers = BeaconTrackerManager.Instance.OrNull();
        SceneObject.SetParent(trackers?.SceneObject);
        ClearEquipment();
        trackers?.FindTracker(m_bodyPartNode)?.RemoveInterfaceListener(this);
    }

    public void ShowPageByState()
    {
        // An offer covers the worn page, and unequip goes before equip. With no offer and nothing
        // worn the page is null.
        HandUIPage? page = m_isShowingUnequip ? m_unequipPage : m_isShowingEquip ? m_equipPage : m_currentEquipment;
        if (page != GetCurrentActivePage())
            ShowPage(page);
    }

    public void ClearEquipment()
    {
        // The page leaves the window and its body part before the lender gets it, along with the
        // id it was borrowed under. If either side is already gone nothing is handed over, but the
        // fields are cleared all the same.
        if (m_currentContextLender.OrNull() is { } lender && m_currentEquipment.OrNull() is { } page)
        {
            page.RemoveFromWindow();
            page.SetBodyPart(BPNode.None);
            lender.TakeContextMenuBack(page.SceneObject, m_currentContextID);
        }
        (m_currentEquipment, m_currentContextLender) = (null, null);
    }

    [Agreed]
    public void EquipPressed()
    {
        if (m_bodyPartCursor?.GetCurrentUIContextContainer().OrNull() is not { } container || container.GetContextResponder() is not { } lender)
            return;
        // The old page goes back before the new one is asked for. If the lender then has nothing
        // to give, the hand wears nothing.
        ClearEquipment();
        object? id = container.GetContextID();
        if (lender.GetContextWithID(id, this, m_bodyPartNode, out _) is not { } sceneObject)
            return;
        // The object is already on loan at this point, so it must go back even though it can't be
        // worn.
        if (sceneObject.Get<HandUIPage>() is not { } page)
        {
            Log.Error("Context returned was not a HandUIPage");
            lender.TakeContextMenuBack(sceneObject, id);
            return;
        }
        (m_currentEquipment, m_currentContextLender, m_currentContextID) = (page, lender, id);
        Wear(page);
        page.SetBodyPart(m_bodyPartNode);
        m_justEquipped = true;
        m_isShowingEquip = m_isShowingUnequip = false;
        ShowPageByState();
    }

    public void UnequipPressed()
    {
        ClearEquipment();
        ShowPageByState();
    }

    public void ReturnContextMenuBack(I_UIContextOptionLender lender) => UnequipPressed();

    /// <summary>
    /// Works out which offer fits the widget under the cursor. Right after equipping, a report over
    /// the same widget offers nothing; one report from elsewhere clears m_justEquipped, and coming
    /// back then offers unequip.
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
        (bool wantsEquip, bool wantsUnequip) = (false, false);
        if (m_currentEquipment.IsAlive())
        {
            // The same widget, not only one that has an equal id.
            if (lender is not null && lender == m_currentContextLender && ReferenceEquals(container!.GetContextID(), m_currentContextID))
                wantsUnequip = !m_justEquipped;
            else
                m_justEquipped = false;
        }
        else
        {
            // With nothing worn, an equip offer needs a lender, a hit on the UI layer and a
            // context that the lender still has available.
            wantsEquip = lender is not null && cursor.IsUILayerHit() && lender.IsContextAvailable(container!.GetContextID());
            m_justEquipped = false;
        }
        // Reports that change neither flag end here, so the page is chosen anew only on a change.
        if (wantsEquip == m_isShowingEquip && wantsUnequip == m_isShowingUnequip)
            return;
        (m_isShowingEquip, m_isShowingUnequip) = (wantsEquip, wantsUnequip);
        ShowPageByState();
    }
}
