/*
 * Tells a listener when a projection source opens or closes a window.
 */
namespace Brelun.UI;

public interface I_UIProjectionSourceListener
{
    void OnProjectorShowingUI();
    void OnProjectorHidingUI();
}
