namespace Platform.Graphics;

/// <summary>A mesh that follows bones: the transforms of other scene objects, in the order of the mesh's bind poses.</summary>
public sealed class SkinnedMeshRenderer : SurfaceRenderer
{
    private Mesh? m_boundsMesh;
    private Bounds[] m_boneBounds = [];

    public SceneObject[] Bones { get; set; } = [];

    public override Bounds WorldBounds
    {
        get
        {
            if (Mesh is not { IsSkinned: true } mesh || Bones.Length < mesh.BindPoses.Length)
                return new Bounds(Transform.Position, Vector3.Zero);
            if (m_boundsMesh != mesh)
                MeasureBones(mesh);
            Bounds? all = null;
            for (int i = 0; i < m_boneBounds.Length; i++)
                if (m_boneBounds[i].Extents.X >= 0)
                {
                    Bounds box = m_boneBounds[i].Transformed(Bones[i].Transform.ToWorld);
                    all = all?.With(box) ?? box;
                }
            return all ?? new Bounds(Transform.Position, Vector3.Zero);
        }
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        Bones = Array.ConvertAll(((SkinnedMeshRenderer)source).Bones, bone => copies.Of(bone));
    }

    /// <summary>What each bone moves, as a box in the bone's frame; a negative size when it moves nothing.</summary>
    private void MeasureBones(Mesh mesh)
    {
        m_boundsMesh = mesh;
        m_boneBounds = new Bounds[mesh.BindPoses.Length];
        Array.Fill(m_boneBounds, new Bounds(default, new Vector3(-1)));
        for (int i = 0; i < mesh.Vertices.Length; i++)
        {
            BoneWeights b = mesh.Bones[i];
            Include(b.Bone0, b.Share0, mesh.Vertices[i]);
            Include(b.Bone1, b.Share1, mesh.Vertices[i]);
            Include(b.Bone2, b.Share2, mesh.Vertices[i]);
            Include(b.Bone3, b.Share3, mesh.Vertices[i]);
        }

        void Include(ushort bone, byte share, Vector3 vertex)
        {
            if (share == 0 || bone >= m_boneBounds.Length)
                return;
            Vector3 p = Vector3.Transform(vertex, mesh.BindPoses[bone]);
            m_boneBounds[bone] = m_boneBounds[bone].Extents.X < 0 ? new Bounds(p, Vector3.Zero) : m_boneBounds[bone].With(p);
        }
    }
}
