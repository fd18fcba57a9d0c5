namespace Brelun.Previews;

/// <summary>What is seen of a thing from the catalogue, without the thing itself.</summary>
internal static class ItemLook
{
    /// <summary>As large as the thing is in the room, its middle at the parent's place. Null for what takes its form only once it lives.</summary>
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

    private static void Copy(MeshRenderer part, SceneObject look)
    {
        SceneObject copy = look.World.CreateObject(part.SceneObject.Name, look);
        copy.Transform.SetLocalPose(part.Transform.Position, part.Transform.Rotation);
        copy.Transform.LocalScale = part.Transform.WorldScale;
        copy.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (part.Mesh, part.Material, false));
    }
}
