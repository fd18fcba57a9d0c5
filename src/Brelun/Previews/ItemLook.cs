namespace Brelun.Previews;

/// <summary>What is seen of a thing from the catalogue, without the thing itself.</summary>
internal static class ItemLook
{
    /// <summary>
    /// Makes what is seen of a thing, as large as in the room, its middle at the parent's place. Null for what takes
    /// its form only once it lives.
    /// </summary>
    internal static SceneObject? Make(Template item, SceneObject parent)
    {
        // Asleep, nothing of it begins to work.
        SceneObject asleep = parent.World.CreateObject("Asleep"), look = parent.World.CreateObject("Look", parent);
        asleep.SetActive(false);
        SceneObject thing = parent.World.Instantiate(item, asleep);
        foreach (MeshRenderer part in thing.GetAllBelow<MeshRenderer>(inactiveToo: true))
            if (part is { IsEnabled: true, Mesh: not null } && IsShown(part.SceneObject, thing))
                Copy(part, look);
        asleep.DestroyNow();
        if (look.Children.Count == 0)
        {
            look.DestroyNow();
            return null;
        }
        Vector3 middle = GameUtils.GetUnturnedBounds(look.Transform).Center;
        foreach (SceneObject part in look.Children)
            part.Transform.LocalPosition -= middle / look.Transform.WorldScale;
        return look;
    }

    private static bool IsShown(SceneObject part, SceneObject thing)
    {
        for (SceneObject? at = part; at is not null && at != thing; at = at.Parent)
            if (!at.IsActive)
                return false;
        return true;
    }

    /// <summary>A part where it stands in the room, if the look stands in its middle.</summary>
    internal static SurfaceRenderer Copy(SurfaceRenderer part, SceneObject look)
    {
        SceneObject copy = CopyPlace(part.SceneObject, look);
        if (part is SkinnedMeshRenderer figure)
            copy.Add<SkinnedMeshRenderer>(renderer => renderer.Bones = Array.ConvertAll(figure.Bones, bone => CopyPlace(bone, look)));
        else
            copy.Add<MeshRenderer>();
        SurfaceRenderer shown = copy.Get<SurfaceRenderer>()!;
        (shown.Mesh, shown.Materials, shown.MorphWeights, shown.CastsShadows) = (part.Mesh, part.Materials, part.MorphWeights, false);
        return shown;
    }

    private static SceneObject CopyPlace(SceneObject source, SceneObject look)
    {
        SceneObject copy = look.World.CreateObject(source.Name, look);
        copy.Transform.SetLocalPose(source.Transform.Position, source.Transform.Rotation);
        copy.Transform.LocalScale = source.Transform.WorldScale;
        return copy;
    }
}
