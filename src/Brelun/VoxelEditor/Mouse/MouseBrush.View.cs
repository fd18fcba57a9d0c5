namespace Brelun.VoxelEditor;

/// <summary>Walks round the model: it stays where it is in the picture, and so does the panel.</summary>
internal sealed partial class MouseBrush
{
    /// <summary>Degrees for a way of the mouse as long as the window is high.</summary>
    private const float k_turn = 180;

    private const float k_steepest = 80, k_nearestView = 0.3f, k_farthestView = 3, k_step = 0.1f;
    private const float k_lowestHead = 0.2f;

    private void Circle()
    {
        Vector2 way = service.World.Desk.Way * k_turn;
        Pose head = service.World.Xr.Rig.Head;
        Vector3 middle = Volume.Transform.Position;
        float pitch = head.Rotation.ToEuler().X;
        pitch = pitch > 180 ? pitch - 360 : pitch;
        float tilt = Math.Clamp(pitch - way.Y, -k_steepest, k_steepest) - pitch;
        Quaternion turn = Rotation.AngleAxis(way.X, Vector3.UnitY) * Rotation.AngleAxis(tilt, head.Right);
        float distance = Vector3.Distance(head.Position, middle);
        float scale = Math.Clamp(distance * (1 - m_move.Notches * k_step), k_nearestView, k_farthestView) / MathF.Max(distance, k_nearestView);
        Vector3 place = middle + turn.Rotate(head.Position - middle) * scale;
        if (place.Y < k_lowestHead)
            return;
        CloseLook.MoveTo(service.World, new Pose(place, turn * head.Rotation));
    }
}
