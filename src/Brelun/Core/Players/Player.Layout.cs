/*
 * Builds the player object from its template: a network view that allows no takeover, an input
 * controller that the plug refers to, and a sight part that exists as a child before the player
 * component receives it.
 */
namespace Brelun.Core;

public sealed partial class Player
{
    [Template("Items/Playerprefab")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>(view => view.AllowsTakeover = false);
        var controller = scope.Add<AbstractInputController>();
        scope.Add<InputPlug>(plug => plug.m_localInput = controller);
        BodyPart sight = scope.Child(scope.Template("Player/Sight body part")).Get<BodyPart>()!;
        scope.Add<Player>(player =>
        {
            player.m_sightPart = sight;
            player.m_handBodyPartControllerPrefab = scope.Template("Player/Hand body part");
        });
    }
}
