namespace Brelun.Xr;

public sealed partial class TouchpadVirtualBodypartController
{
    /// <summary>Length of the pointer's ray: the disc lies half a centimetre below the pointer, and more when it is enlarged.</summary>
    private const float k_reach = 0.03f;

    private static readonly Template s_pointer = new("Touchpad pointer", scope =>
    {
        BodyPartCursor cursor = BodyPartCursor.AddKnobTo(scope, k_reach);
        scope.Add<BodyPartVirtual>(part => part.m_cursor = cursor);
    });

    public static readonly Template Template = new("Touchpad", scope =>
        scope.Add<TouchpadVirtualBodypartController>(controller => controller.m_virtualBodyPartPrefab = s_pointer));
}
