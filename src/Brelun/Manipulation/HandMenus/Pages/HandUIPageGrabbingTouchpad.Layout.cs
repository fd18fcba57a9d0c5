/*
 * Builds the page from two layers of one kind, one for moving and one for scaling, which the mode
 * switches put on top in turn.
 */
namespace Brelun.Manipulation;

public sealed partial class HandUIPageGrabbingTouchpad : I_UiLayout<HandUIPageGrabbingTouchpad>
{
    public static readonly Template Template = EditModeHandUIWindow.Page<HandUIPageGrabbingTouchpad>("", Layout);

    public static void Layout(HandUIPageGrabbingTouchpad self, Ui ui)
    {
        self.m_moveLayer = HandUIPageGrabbingTouchpadLayer.AddTo(self, ui, "Move", scales: false);
        self.m_scaleLayer = HandUIPageGrabbingTouchpadLayer.AddTo(self, ui, "Scale", scales: true);
    }
}
