namespace Brelun.Manipulation;

/// <summary>The stage as a thing in the hand: by it the user moves the whole stage.</summary>
public sealed class InteractibleStage : Interactible
{
    private Stage? m_myStage;

    public override bool IsNetworked => false;
    internal override bool CanStand => false;
    public override Persistence? GetPersistence() => m_myStage.OrNull()?.Get<Persistence>();

    public void SetStage(Stage stage) => m_myStage = stage;

    protected override void OnCreated()
    {
        m_transformWithRigidbody = m_hasMenu = false;
        base.OnCreated();
        if (!m_snappingSupport)
            return;
        Log.Warning("Why are we snapping on the stage?");
        m_snappingSupport = false;
    }
}
