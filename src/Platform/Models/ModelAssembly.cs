using Platform.Animation;

namespace Platform.Models;

/// <summary>Puts a model into the world, a piece at a time and out of sight until all is there.</summary>
public sealed class ModelAssembly
{
    private readonly ModelPlan m_plan;

    /// <summary>The first is above all others.</summary>
    private readonly SceneObject[] m_objects;

    private int m_done;

    public ModelAssembly(ModelPlan plan, World world, SceneObject? parent)
    {
        m_plan = plan;
        m_objects = new SceneObject[plan.Nodes.Length + 1];
        m_objects[0] = world.CreateObject("Model", parent);
        m_objects[0].IsActive = false;
    }

    public SceneObject Model => m_objects[0];

    /// <summary>Puts so many more nodes into the world. True when the model is complete, and then seen.</summary>
    public bool Continue(int nodes)
    {
        for (int end = Math.Min(m_done + nodes, m_plan.Nodes.Length); m_done < end; m_done++)
            m_objects[m_done + 1] = Place(m_plan.Nodes[m_done]);
        if (m_done < m_plan.Nodes.Length)
            return false;
        for (int i = 0; i < m_plan.Nodes.Length; i++)
            if (m_plan.Nodes[i].Bones is { Length: > 0 } bones)
                m_objects[i + 1].Get<SkinnedMeshRenderer>()!.Bones = Array.ConvertAll(bones, bone => m_objects[bone + 1]);
        if (m_plan.Clips.Length > 0)
            Model.Add<AnimationPlayer>().Nodes = m_objects[1..];
        Model.IsActive = true;
        return true;
    }

    private SceneObject Place(ModelNode node)
    {
        SceneObject placed = Model.World.CreateObject(node.Name, m_objects[node.Parent + 1]);
        placed.Transform.SetLocalPose(node.Position, node.Rotation);
        placed.Transform.LocalScale = node.Scale;
        if (node.Mesh is null)
            return placed;
        SurfaceRenderer renderer = node.Mesh.IsSkinned ? placed.Add<SkinnedMeshRenderer>() : placed.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials, renderer.MorphWeights) = (node.Mesh, node.Materials, node.MorphWeights);
        return placed;
    }
}
