/*
 * Answers a spawn request with null, whatever item, place or parent is given.
 */
namespace Brelun.Core;

[Pending]
public sealed class ItemManager : Singleton<ItemManager>
{
    public SceneObject? Spawn(int itemID, ItemType itemType, Vector3 localPosition, Quaternion localRotation, int parentNetViewId) => null;
}
