/*
 * Answers with constants: world scale 1, empty layer masks, no stage and view id 0.
 */
namespace Brelun.Core;

[Pending]
public sealed class GameManager : Singleton<GameManager>
{
    public const float s_worldScale = 1;
    public int GetAllUILayerMask() => 0;
    public int GetAllInteractibleUILayerMask() => 0;
    public Stage? GetStage() => null;
    public int GetStageViewId() => 0;
}
