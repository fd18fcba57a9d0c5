/*
 * Accepts both calls without changing any state.
 */
namespace Brelun.Core;

[Pending]
public sealed class Player : Component
{
    public void SetProjectionAssistantVisualsEnabled(bool isEnabled) { }
    public void MenuButtonPress(BPNode node) { }
}
