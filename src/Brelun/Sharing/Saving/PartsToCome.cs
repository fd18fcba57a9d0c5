namespace Brelun.Sharing;

/// <summary>Parts of a thing whose large bytes are still on their way. Somebody may have promised some that never come: the rest is saved without.</summary>
internal static class PartsToCome
{
    internal static List<PropertyClass> Find(SceneObject thing) => thing.GetAllBelow<PropertyClass>(inactiveToo: true).FindAll(part => part.IsStillLoading);

    /// <summary>Leaves parts of which nothing is here out of what was saved. False when that goes for all of it.</summary>
    /// <param name="findFormer">What an earlier record says of a part: it is taken in place of half of the present state.</param>
    internal static bool LeaveOut(PersistentData record, Func<int, PropertyTable?>? findFormer = null)
    {
        record.childPersistentData?.RemoveAll(part => !LeaveOut(part, findFormer));
        if (NetManager.Instance.OrNull()?.FindNetviewById(record.ViewId)?.Get<PropertyClass>() is not { IsStillLoading: true } properties)
            return true;
        if (findFormer?.Invoke(record.ViewId) is not { } former)
            return properties.HasBytes || record.childPersistentData is { Count: > 0 };
        record.data = former;
        return true;
    }
}
