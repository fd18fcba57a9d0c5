/*
 * Calling Recipe only captures its arguments; running the returned action on a scope adds
 * OwnHands, then the provider, with the captured settings written into its fields.
 */
namespace Brelun.Xr;

public partial class BodyPartManagerGenericXRImplementation
{
    internal static Action<BuildScope> Recipe<T>(bool stabilizesHands, Template? handTracking,
        params BodyPartKeyMapping[] keyMappings) where T : BodyPartManagerGenericXRImplementation, new() => scope =>
    {
        OwnHands.AddTo(scope);
        scope.Add<T>(provider =>
        {
            provider.m_keyMappings = keyMappings;
            provider.m_stabilizesHands = stabilizesHands;
            provider.m_handTrackingModulePrefab = handTracking;
        });
    };
}
