/*
 * Builds the Items/EmptyGroup template by adding the components of a group to one scope, with
 * NetworkObjectGroup itself last.
 */
namespace Brelun.Core;

/// <summary>The network object of a group.</summary>
public sealed class NetworkObjectGroup : NetworkObject
{
    [Template("Items/EmptyGroup")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        scope.Add<NetworkObjectGroup>();
    }
}
