namespace Brelun.Xr;

public partial class BodyPartManagerGenericXRImplementation
{
    internal static Action<BuildScope> Recipe(bool stabilizesHands, Template? handTracking, params BodyPartKeyMapping[] keyMappings) => scope =>
    {
        OwnHands.AddTo(scope);
        scope.Add<BodyPartManagerGenericXRImplementation>(provider =>
        {
            provider.m_keyMappings = keyMappings;
            provider.m_stabilizesHands = stabilizesHands;
            provider.m_handTrackingModulePrefab = handTracking;
        });
    };
}
