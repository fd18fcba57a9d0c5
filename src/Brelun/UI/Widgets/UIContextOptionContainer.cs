/*
 * Holds what a widget offers to a hand that points at it: an id, the lender that answers for it,
 * and whether it can be worn. UIElement3D looks for it on its own object, so it has to sit there,
 * which Lend sees to. Its values come from authored fields or, through the setters, from code.
 */
namespace Brelun.UI;

public sealed class UIContextOptionContainer : Component, I_UIContextOptionContainer
{
    /// <summary>Carries the lender, when that is not set by code.</summary>
    [Authored(optional: true)] public SceneObject? m_contextOptionResponder;

    [Authored(optional: true)] public string m_contextOptionID = "";
    [Authored(optional: true)] public bool m_isEquippable;

    private I_UIContextOptionLender? m_contextResponderComponent;
    private object? m_actualContextId;

    /// <summary>A hand that points at the widget can wear the page.</summary>
    public static void Lend(UIElement3D widget, string page, I_UIContextOptionLender lender) => widget.SceneObject.Add<UIContextOptionContainer>(container =>
    {
        container.m_isEquippable = true;
        container.SetContextID(page);
        container.SetContextResponder(lender);
    });

    protected override void OnCreated()
    {
        // An authored object that is alive decides the lender, even over one set before; without
        // it the one set by code stays.
        if (m_contextOptionResponder.IsAlive())
            m_contextResponderComponent = m_contextOptionResponder.Get<I_UIContextOptionLender>();
        // An id set before this runs wins over the authored one.
        m_actualContextId ??= m_contextOptionID;
    }

    /// <summary>
    /// A lender that has been destroyed reads as null.
    /// </summary>
    public I_UIContextOptionLender? GetContextResponder() => m_contextResponderComponent.OrNull();
    public void SetContextResponder(I_UIContextOptionLender? aResponder) => m_contextResponderComponent = aResponder;
    public object? GetContextID() => m_actualContextId;
    public void SetContextID(object? anID) => m_actualContextId = anID;
    public bool GetIsEquippable() => m_isEquippable;
    public void SetIsEquippable(bool isEquippable) => m_isEquippable = isEquippable;
}
