/*
 * Spawns an empty group as soon as it starts and tells the service manager how that went:
 * completed with the new group, or cancelled when the spawn gives null. All work happens in
 * OnStart, so the service callbacks have nothing to do or offer.
 */
namespace Brelun.Manipulation;

/// <summary>Makes an empty group, which the grouping service then fills.</summary>
public sealed class CreateNewGroupApp : Component, I_ServiceCreateNewItemApplication
{
    public void OnServiceBegin(object? serviceParameter) { }
    public IReadOnlyList<Interactible>? GetInteractiblesToTrack() => null;
    public SceneObject? GetControlPanel() => null;

    protected override void OnStart()
    {
        // Zero serves as the stage id when there is no stage.
        int stage = GameManager.Instance.GetStage()?.GetNetworkViewId() ?? 0;
        SceneObject? group = ItemManager.Instance.Spawn((int)InternalItems.EmptyGroup, ItemType.Internal, Transform.LocalPosition, Transform.LocalRotation, stage);
        if (group is not null)
        {
            ServiceManager.Instance.CreateNewItemCompleted(group);
            return;
        }
        Log.Error($"Could not spawn empty group of id: {(int)InternalItems.EmptyGroup}");
        ServiceManager.Instance.CreateNewItemCancelled();
    }
}
