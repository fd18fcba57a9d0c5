namespace Brelun.Manipulation;

/// <summary>A tracker's way to surfaces: it uses a snapped pose only once that is certain, so that nothing flickers.</summary>
internal sealed class SnappingModule
{
    private const float k_certain = 0.9f;
    private const float k_rotationAlignDegrees = 5;

    private SurfaceSnapping? m_surfaceSnap;
    private bool m_isSnapping;

    internal void BeginSnapping(Interactible interactible) => m_surfaceSnap = new SurfaceSnapping(interactible, k_rotationAlignDegrees);

    internal void EndSnapping() => (m_surfaceSnap, m_isSnapping) = (null, false);

    /// <summary>Turns the wanted pose into the one to use. True in the frame in which the object begins to lie on a surface.</summary>
    internal bool MotionControllerSnap(Transform held, ref Pose target)
    {
        if (m_surfaceSnap is not { } surface)
            return false;
        var pose = new Pose(held.Position, held.Rotation);
        bool wasSnapping = m_isSnapping;
        m_isSnapping = surface.DirectSnap(ref pose, target, out bool didBreak) > k_certain
            && (wasSnapping || surface.DirectSnap(ref pose, target, out didBreak) > k_certain);
        if (m_isSnapping)
            target = pose;
        else if (held.Parent is { } parent)
            target = target with { Rotation = parent.Rotation * SurfaceSnapping.InSteps(parent.Rotation.Inverse() * target.Rotation, k_rotationAlignDegrees) };
        surface.DidSnap(target.Position);
        return m_isSnapping && !wasSnapping && !didBreak;
    }
}
