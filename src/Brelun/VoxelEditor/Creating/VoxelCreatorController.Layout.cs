namespace Brelun.VoxelEditor;

public sealed partial class VoxelCreatorController
{
    /// <summary>Its floor would flicker in the plane of a table.</summary>
    private const float k_aboveTable = 0.003f;

    /// <summary>From the eyes to its front, in parts of its size: it is seen as a whole, and no smaller than that.</summary>
    private const float k_distance = 2.3f, k_nearest = 0.5f, k_farthest = 1.7f;

    /// <summary>In the picture, from its middle: right of the panel, clear of what stands on the table.</summary>
    private static readonly Vector2 s_place = new(0.38f, 0.4f);

    internal static readonly Template Template = new("New voxel model", scope =>
    {
        scope.Add<Interactible>(box => (box.m_isNetworked, box.m_BoundsType, box.m_CustomBounds) = (false, Interactible.BoundsType.Custom, Bounds.FromSize(Vector3.Zero, Vector3.One)));
        scope.Add<VoxelCreatorController>();
    });

    /// <summary>Upright and turned to the user, who sees all of it.</summary>
    private void Place(Vector3 size)
    {
        if (GameSettings.Instance.IsAtTable && DeviceManager.Instance.GetTableModeManager() is { } table)
        {
            LayOn(table);
            return;
        }
        Camera camera = GameCamera.main;
        Transform eye = camera.Transform;
        float depth = Math.Clamp(MathF.Max(size.X, size.Y) * k_distance, k_nearest, k_farthest) + size.Z / 2;
        Vector2 aside = s_place * camera.HalfHeight * new Vector2(camera.Aspect, 1) * depth;
        Vector3 middle = eye.Position + eye.Forward * depth + eye.Right * aside.X + eye.Up * aside.Y;
        Transform.Rotation = Rotation.LookRotation(eye.Forward with { Y = 0 });
        Vector3 corner = middle - Transform.Rotation.Rotate(size / 2);
        // It stands on a table rather than in it.
        if (World.Physics.Raycast(new Ray(middle + Vector3.UnitY, -Vector3.UnitY), 2, out RayHit below, Layers.k_room))
            corner.Y = MathF.Max(corner.Y, below.Point.Y + k_aboveTable);
        Transform.Position = corner;
    }

    /// <summary>Near its middle. Paintings lie flat.</summary>
    private void LayOn(I_TableModeImplementation table)
    {
        Vector3 corner = table.GetTableCornerPosition(m_startIn2D ? 3 : 2);
        Transform.Position = Vector3.Lerp(table.GetTableCenterPosition(), corner, 0.25f) + new Vector3(0, k_aboveTable, 0);
        Transform.Rotation = Rotation.FromEuler(m_startIn2D ? -90 : 0, GameCamera.main.Transform.Euler.Y, 0);
    }
}
