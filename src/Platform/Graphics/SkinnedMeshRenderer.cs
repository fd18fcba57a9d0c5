namespace Platform.Graphics;

/// <summary>A mesh that follows bones: the transforms of other scene objects, in the order of the mesh's bind poses.</summary>
public sealed class SkinnedMeshRenderer : SurfaceRenderer
{
    public SceneObject[] Bones { get; set; } = [];

    public override Bounds WorldBounds
    {
        get
        {
            if (Mesh is not { IsSkinned: true } mesh || Bones.Length < mesh.BindPoses.Length)
                return new Bounds(Transform.Position, Vector3.Zero);
            Bounds? all = null;
            for (int i = 0; i < mesh.BoneBounds.Length; i++)
                if (mesh.BoneBounds[i] is { } moved)
                {
                    Bounds box = moved.Transformed(Bones[i].Transform.ToWorld);
                    all = all?.With(box) ?? box;
                }
            return all ?? new Bounds(Transform.Position, Vector3.Zero);
        }
    }

    /// <summary>Copies its shape as it stands now, in its own frame; only vertices and triangles. Null while it can't be drawn.</summary>
    public Mesh? ToStill()
    {
        if (Mesh is not { IsSkinned: true } mesh || Bones.Length < mesh.BindPoses.Length || !Matrix4x4.Invert(Transform.ToWorld, out Matrix4x4 toOwn))
            return null;
        Vector3[] vertices = mesh.Bend([.. mesh.BindPoses.Select((_, i) => Bones[i].Transform.ToWorld * toOwn)]);
        return new Mesh(mesh.Name) { Vertices = vertices, SubMeshes = mesh.SubMeshes };
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        Bones = Array.ConvertAll(((SkinnedMeshRenderer)source).Bones, bone => copies.Of(bone));
    }
}
