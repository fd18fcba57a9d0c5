using Platform.Animation;

namespace Platform.Models;

/// <summary>Brings models home that stand far from their own origin, as on a map of the world. There numbers are coarse, and nothing can be touched.</summary>
internal static class ModelMiddle
{
    /// <summary>Moves a model to its origin if it is farther from it than it is large.</summary>
    internal static void Settle(List<ModelNode> nodes, AnimationClip[] clips)
    {
        Bounds box = Measure(nodes);
        if (!box.Center.IsFinite() || box.Center.Length() <= box.Size.Length())
            return;
        for (int i = 0; i < nodes.Count; i++)
            if (nodes[i].Parent < 0)
                nodes[i] = nodes[i] with { Position = nodes[i].Position - box.Center };
        foreach (AnimationTrack track in clips.SelectMany(static clip => clip.Tracks))
            if (track.Target == TrackTarget.Position && nodes[track.Node].Parent < 0)
                track.Move(-box.Center);
    }

    /// <summary>The box around all meshes; a skinned one is where its bones are.</summary>
    private static Bounds Measure(List<ModelNode> nodes)
    {
        var boxes = new List<Bounds>();
        var places = new Matrix4x4[nodes.Count];
        for (int i = 0; i < places.Length; i++)
        {
            ModelNode node = nodes[i];
            places[i] = Matrix4x4.CreateScale(node.Scale) * Matrix4x4.CreateFromQuaternion(node.Rotation) * Matrix4x4.CreateTranslation(node.Position);
            if (node.Parent >= 0)
                places[i] *= places[node.Parent];
        }
        for (int i = 0; i < places.Length; i++)
            if (nodes[i].Bones is { Length: > 0 } bones)
                boxes.AddRange(bones.Select(bone => new Bounds(places[bone].Translation, Vector3.Zero)));
            else if (nodes[i].Mesh is { } mesh)
                boxes.Add(mesh.Bounds.Transformed(places[i]));
        return boxes.Aggregate(static (all, next) => all.With(next));
    }
}
