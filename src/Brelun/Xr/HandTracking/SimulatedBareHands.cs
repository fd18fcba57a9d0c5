using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// While the program looks for bare hands, the person at the desk holds no controllers. Their palms are turned so that
/// the pointers go where the mouse wants them.
/// </summary>
public sealed class SimulatedBareHands : Component
{
    private SimulatedRig Rig => World.Xr.Rig;

    protected override void OnCreated()
    {
        var module = Get<HandTrackingModule>()!;
        Rig.HasBareHands = true;
        Rig.Left.PalmTurn = Rotation.FromEuler(module.m_leftHandConfigValues.m_palmToCursorRotation).Inverse();
        Rig.Right.PalmTurn = Rotation.FromEuler(module.m_rightHandConfigValues.m_palmToCursorRotation).Inverse();
    }

    protected override void OnDestroyed()
    {
        Rig.HasBareHands = false;
        Rig.Left.Lead = Rig.Right.Lead = 0;
    }
}
