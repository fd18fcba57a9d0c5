/*
 * Builds the player's template: network view, input controller, the plug that takes its input from
 * that controller, and the sight part as a child.
 */
namespace Brelun.Sharing;

public sealed partial class Player
{
    private static readonly Template s_loadingScreen = Ui.Window<UIWindow3D>("Loading screen", theme: 0, (_, ui) =>
    {
        ui.Frame(0.2f, hasText: true);
        ui.Title("Loading scene");
        ui.Detail("One moment");
    });

    [Template("Items/Playerprefab")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>(view => view.AllowsTakeover = false);
        var controller = scope.Add<AbstractInputController>();
        scope.Add<InputPlug>(plug => plug.m_localInput = controller);
        // Made before Player is added, whose setup stores it. Hands are only named as a template
        // here, and made later on the local copy.
        BodyPart sight = scope.Child(scope.Template("Player/Sight body part")).Get<BodyPart>()!;
        scope.Add<Player>(player =>
        {
            player.m_sightPart = sight;
            player.m_loadingPrefab = s_loadingScreen;
            player.m_handBodyPartControllerPrefab = scope.Template("Player/Hand body part");
        });
    }
}
