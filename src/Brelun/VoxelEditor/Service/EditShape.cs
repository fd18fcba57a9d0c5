using static Brelun.VoxelEditor.VoxelEditorService;

namespace Brelun.VoxelEditor;

/// <summary>A way to cover voxels, from one place to another: its button, its cursor, its mouse and who works with it.</summary>
/// <param name="Name">On its button, and its icon there.</param>
/// <param name="MakeOperator">Makes what one hand works with.</param>
internal sealed record EditShape(string Name, string Icon, Func<VoxelEditorService, BPNode, ConcreteVoxelOperationBase?, VoxelOperatorBase> MakeOperator)
{
    /// <summary>How to draw it, for those that have no brush to choose.</summary>
    internal HowTo? Help { get; init; }

    /// <summary>It is drawn with the chosen brush, which is its cursor, too.</summary>
    internal bool UsesBrush { get; init; }

    /// <summary>Its cursor if it has no brush; null for a cube.</summary>
    internal Mesh? Cursor { get; init; }

    internal MouseWay MouseWay { get; init; }
}

/// <summary>How a stroke follows the mouse after the press.</summary>
internal enum MouseWay
{
    /// <summary>Over the model, or on in the air.</summary>
    Surface,

    /// <summary>The mouse goes to the opposite corner of a box.</summary>
    Corner,

    /// <summary>The mouse goes to the other end of a line.</summary>
    End,

    /// <summary>Away from the middle, in parallel to the picture.</summary>
    Rim,
}
