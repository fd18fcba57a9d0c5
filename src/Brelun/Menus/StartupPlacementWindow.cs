/*
 * A component whose ConfigureWith takes three choices and does nothing.
 */
namespace Brelun.Menus;

[Pending]
public sealed class StartupPlacementWindow : Component
{
    public void ConfigureWith(bool shouldShowPlacementPage, bool shouldShowMappingPage, bool shouldShowTutorialPage) { }
}
