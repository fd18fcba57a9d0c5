namespace Brelun.UI;

internal static class PointerDispatch
{
    /// <summary>
    /// Calls every enabled handler on the object itself. One that went inactive under the pointer still hears how that
    /// ended, so then all are called.
    /// </summary>
    internal static void Send<T>(SceneObject target, BodyPartPointerEventData eventData, Action<T, BodyPartPointerEventData> call) where T : class
    {
        bool all = !target.IsActiveInHierarchy;
        foreach (Component component in target.Components)
        {
            if (component is not T handler || !component.IsAlive() || !(all || component.IsActiveAndEnabled))
                continue;
            try
            {
                call(handler, eventData);
            }
            catch (Exception e)
            {
                Log.Error($"{component} failed in a pointer event", e);
            }
        }
    }
}
