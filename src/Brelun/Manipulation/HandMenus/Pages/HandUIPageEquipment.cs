/*
 * Puts itself on a hand by taking on that hand's body part and adding a petal for taking it off. A
 * press on the petal changes nothing here: it asks the window that was given to EquipToBodypart,
 * through UnequipRequest. UnequipFromBodypart undoes the binding, and a living petal is the sign
 * that the page is worn.
 */
namespace Brelun.Manipulation;

/// <summary>A page that a window lends to a hand, to be worn there. It has a petal that takes it off.</summary>
public class HandUIPageEquipment : HandUIPage
{
    private const float k_petalPlace = 270;

    private UIButton3D? m_currentUnequipPetal;
    private EditModeHandUIWindow? m_windowToCallback;

    public BPNode m_equipedOnBodypart { get; private set; } = BPNode.None;

    public virtual void EquipToBodypart(BPNode bodyPart, EditModeHandUIWindow windowToCallback)
    {
        if (m_currentUnequipPetal.IsAlive())
        {
            Log.Error("why were we already equipped?");
            UnequipFromBodypart();
        }
        SetBodyPart(bodyPart);
        (m_windowToCallback, m_equipedOnBodypart) = (windowToCallback, bodyPart);
        m_currentUnequipPetal = AddPetalButton("Unequip", UIManager.Instance.m_petalIconUnequipPrefab, 0, GetPetalIndexForAnglePlacement(k_petalPlace));
        m_currentUnequipPetal.AddOnClickListener(UnequipPressed);
    }

    public virtual void UnequipFromBodypart()
    {
        // Stands before the check, so the body part is cleared even if there is no petal to
        // remove.
        SetBodyPart(BPNode.None);
        if (!m_currentUnequipPetal.IsAlive())
            return;
        RemovePetal(m_currentUnequipPetal);
        (m_currentUnequipPetal, m_windowToCallback, m_equipedOnBodypart) = (null, null, BPNode.None);
    }

    public void UnequipPressed()
    {
        if (m_windowToCallback.OrNull() is { } window)
            window.UnequipRequest(this);
        else
            Log.Error("i had no m_windowToCallback");
    }
}
