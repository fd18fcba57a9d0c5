namespace Brelun.VoxelEditor;

public sealed partial class VoxelCreatorController
{
    internal static readonly Template Template = new("New voxel model", scope =>
    {
        scope.Add<Interactible>(box => (box.m_isNetworked, box.m_BoundsType, box.m_CustomBounds) = (false, Interactible.BoundsType.Custom, Bounds.FromSize(Vector3.Zero, Vector3.One)));
        scope.Add<VoxelCreatorController>();
    });

    /// <summary>Right of the panel, clear of what stands on the table, and turned to the user.</summary>
    private void Place()
    {
        Transform eye = GameCamera.main.Transform;
        Vector3 ahead = (eye.Forward with { Y = 0 }).NormalisedOrZero();
        Transform.Rotation = Rotation.LookRotation(ahead);
        Transform.Position = eye.Position + Transform.Rotation.Rotate(s_place);
        Transform.Position += new Vector3(0, k_aboveTable, 0);
    }

    private static readonly Vector3 s_place = new(0.12f, -0.4f, 1.03f);
}
