/*
 * An interactible that accepts a stage without changing its own fields.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class InteractibleStage : Interactible
{
    public void SetStage(Stage stage) { }
}
