namespace Brelun.Placing;

/// <summary>Windows are no hindrance: what passes behind one keeps its distance, and is seen before it all the same.</summary>
internal sealed partial class Dragging
{
    /// <summary>Distance of a thumbnail that is still in its menu, which it leaves where the mouse does; null outside.</summary>
    private static float? FindPlaceInMenu(in HandInput input, in HeldThing held)
    {
        if (!input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit window, Layers.k_interface, filter: Aim.s_canPointAt))
            return null;
        float depth = Vector3.Dot(window.Point - input.Head.Position, input.Head.Forward) - held.FindBox().Extents.Length();
        return MathF.Max(depth, HandControls.k_nearest);
    }

    private void KeepInSight(in HandInput input, in HeldThing held)
    {
        if (IsBehindWindow(input, held))
            GameCamera.main.Foreground = held.SceneObject;
        else
            LeaveForeground(held);
    }

    private static void LeaveForeground(in HeldThing held)
    {
        if (GameCamera.Instance.IsAlive() && GameCamera.main.Foreground == held.SceneObject)
            GameCamera.main.Foreground = null;
    }

    /// <summary>Whether at least one corner of the thing is behind a window.</summary>
    private bool IsBehindWindow(in HandInput input, in HeldThing held)
    {
        Vector3 eye = input.Aim.Ray.Origin;
        Bounds box = held.FindBox();
        box = box with { Center = box.Center + PlaceAt(input, held, m_depth) + m_shift };
        for (int i = 0; i < 8; i++)
        {
            Vector3 way = box.Center + box.Extents * new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i >> 2) * 2 - 1) - eye;
            if (input.World.Physics.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length(), out _, Layers.k_interface, filter: Aim.s_canPointAt))
                return true;
        }
        return false;
    }
}
