using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>Which nodes of a file are shown, in an order that begins with those above.</summary>
internal sealed class GltfNodes
{
    private const int k_deepestNode = 500;
    private const int k_mostNodes = 100_000;

    private readonly List<(Node Node, int Parent)> m_list = [];
    private readonly Dictionary<int, int> m_numbers = [];

    internal GltfNodes(ModelRoot root)
    {
        var depths = new List<int>();
        foreach (Node node in FirstNodes(root))
            Add(node, parent: -1);
        for (int i = 0; i < m_list.Count; i++)
            foreach (Node child in m_list[i].Node.VisualChildren)
                Add(child, i);

        void Add(Node node, int parent)
        {
            depths.Add(parent < 0 ? 0 : depths[parent] + 1);
            // In a circle of nodes one comes again.
            if (!m_numbers.TryAdd(node.LogicalIndex, m_list.Count) || depths[^1] > k_deepestNode || m_list.Count > k_mostNodes)
                throw new ModelException("The parts of the model hang together in no sensible way");
            m_list.Add((node, parent));
        }
    }

    internal IReadOnlyList<(Node Node, int Parent)> List => m_list;

    /// <summary>The number under which a node of the file is shown, or -1.</summary>
    internal int NumberOf(Node node) => m_numbers.GetValueOrDefault(node.LogicalIndex, -1);

    /// <summary>The nodes of the scene that the file wants shown; without scenes, all that hang on no other.</summary>
    private static IEnumerable<Node> FirstNodes(ModelRoot root)
    {
        if ((root.DefaultScene ?? root.LogicalScenes.FirstOrDefault()) is { } scene)
            return scene.VisualChildren;
        var below = root.LogicalNodes.SelectMany(node => node.VisualChildren).Select(child => child.LogicalIndex).ToHashSet();
        return root.LogicalNodes.Where(node => !below.Contains(node.LogicalIndex));
    }
}
