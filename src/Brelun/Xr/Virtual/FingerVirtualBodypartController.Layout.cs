/*
 * Holds two templates: the finger controller, and the pointer with a knob cursor that the
 * controller instantiates when it is configured with a hand.
 */
namespace Brelun.Xr;

public sealed partial class FingerVirtualBodypartController
{
    private const float k_reach = 0.025f;

    private static readonly Template s_pointer = new("Finger pointer", scope =>
    {
        BodyPartCursor cursor = BodyPartCursor.AddKnobTo(scope, k_reach);
        scope.Add<BodyPartVirtual>(part => part.m_cursor = cursor);
    });

    public static readonly Template Template = new("Finger", scope =>
        scope.Add<FingerVirtualBodypartController>(controller => controller.m_virtualBodyPartPrefab = s_pointer));
}
