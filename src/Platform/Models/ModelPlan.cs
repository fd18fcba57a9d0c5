using Platform.Animation;

namespace Platform.Models;

/// <summary>A model as it comes from a file: all that is needed to put it into a world, made away from the main thread.</summary>
public sealed class ModelPlan
{
    /// <summary>All nodes, those above before those below them.</summary>
    public required ModelNode[] Nodes { get; init; }

    /// <summary>Their tracks count by <see cref="Nodes"/>.</summary>
    public required AnimationClip[] Clips { get; init; }

    /// <summary>What of the model can't be shown, in words for its user.</summary>
    public string[] Flaws { get; init; } = [];

    public int TriangleCount => Nodes.Sum(node => node.Mesh?.TriangleCount ?? 0);
}

public sealed record ModelNode
{
    public required string Name { get; init; }

    /// <summary>Number of the node above, or -1.</summary>
    public required int Parent { get; init; }

    public Vector3 Position { get; init; }
    public Quaternion Rotation { get; init; } = Quaternion.Identity;
    public Vector3 Scale { get; init; } = Vector3.One;

    public Mesh? Mesh { get; init; }
    public Material[] Materials { get; init; } = [];
    public float[] MorphWeights { get; init; } = [];

    /// <summary>Numbers of the nodes that bend a skinned mesh.</summary>
    public int[] Bones { get; init; } = [];
}
