/*
 * Defines the template that builds the assistant with its projector at the scope's root.
 */
namespace Brelun.Sharing;

public sealed partial class PlayerAssistantFixedUIPlacement
{
    public static readonly Template Template = new("Fixed assistant", scope =>
        scope.Add<PlayerAssistantFixedUIPlacement>(assistant => assistant.m_myProjector = HologramProjector.AddTo(scope, scope.Root)));
}
