/*
 * Ties the body part to its spawned model, and to a detector component that is put on whatever the
 * hand holds. LocalPlayerInteractionBegin adds the detector, which reports knocks to
 * LocalCollisionDetected, which asks the device for feedback; LocalPlayerInteractionEnd removes it
 * again. Bind spawns the model for the local player's hands and CenterEye, so the beam methods
 * here must cope with having none.
 */
namespace Brelun.Xr;

/// <summary>The hand that others see, its tractor beam, and what it feels of the thing it holds.</summary>
public partial class BodyPart
{
    private readonly Cooldown m_collisionCooldown = new();
    private BodyPartLocalCollisionDetector? m_currentCollisionDetector;

    /// <summary>It has hold of something, with or without a button held.</summary>
    public bool IsHoldingThing => m_currentCollisionDetector.IsAlive();

    public bool IsTractorBeamEngaged() => m_model.OrNull()?.IsTractorBeamEngaged() ?? false;

    public void EngageTractorBeam(Vector3 targetPos)
    {
        // Without a model there is no beam, so the cursor must not be pinned to a target either.
        if (!m_model.IsAlive())
            return;
        m_model.EngageTractorBeam(targetPos);
        m_cursor.SetGrabPosition(targetPos);
    }

    public void TractorBeamShouldPlaySound(bool shouldPlay)
    {
        // An engaged beam implies a living model, which is what makes the m_model! below valid.
        if (IsTractorBeamEngaged())
            m_model!.TractorBeamShouldPlaySound(shouldPlay);
    }

    public void ChangeTractorBeamColor(bool useDefaultColor)
    {
        if (IsTractorBeamEngaged())
            m_model!.ChangeTractorBeamColor(useDefaultColor);
    }

    public void EndTractorBeam()
    {
        m_model.OrNull()?.EndTractorBeam();
        // Done even if the model has gone meanwhile; otherwise the cursor would keep its grab
        // position.
        m_cursor.EndGrabPosition();
    }

    public void PhysicsObjectSpawningAt(Vector3 worldPosition) => m_model.OrNull()?.PhysicsObjectSpawningAt(worldPosition);

    /// <summary>Lets the hand go through things for a moment.</summary>
    public void PauseCollisions() => m_model.OrNull()?.PauseCollisions();

    public void LocalPlayerInteractionBegin(Interactible? anInteractible)
    {
        if (!anInteractible.IsAlive())
        {
            Log.Error("why was the interactible null?");
            return;
        }
        // A second begin without an end would otherwise leave the earlier detector on its object,
        // still reporting to this part.
        DropCollisionDetector();
        m_currentCollisionDetector = anInteractible.SceneObject.Add<BodyPartLocalCollisionDetector>(detector => detector.InitializeWith(this));
        m_model.OrNull()?.SetIsGrabbingLocal(true);
    }

    /// <summary>Called when the local player lets go of a thing, which may have vanished in the hand.</summary>
    public void LocalPlayerInteractionEnd(Interactible? anInteractible)
    {
        // Rejects a null reference but not a destroyed thing, so that the clean-up below still
        // runs for one that vanished in the hand.
        if (anInteractible is null)
        {
            Log.Error("why was the interactible null?");
            return;
        }
        DropCollisionDetector();
        m_model.OrNull()?.SetIsGrabbingLocal(false);
    }

    public void LocalCollisionDetected(BodyPartLocalCollisionDetector detector, float relativeSpeed, bool isConstrained)
    {
        if (detector != m_currentCollisionDetector)
        {
            Log.Error("collision detected but we don't have that detector. destroying");
            detector.Destroy();
            return;
        }
        // Ignored contacts do not restart the cooldown, so a steady series of knocks still gives
        // feedback each time it runs out.
        if (isConstrained || m_collisionCooldown.IsOnCooldown())
            return;
        m_collisionCooldown.StartCooldown(0.1f);
        Devices.PerformCollisionFeedback(m_bodyPartNode, relativeSpeed);
    }

    private void DropCollisionDetector()
    {
        m_currentCollisionDetector.OrNull()?.Destroy();
        // Cleared at once, so IsHoldingThing is false whenever the destruction takes effect.
        m_currentCollisionDetector = null;
    }

    private PlayerBodyPartModel? SpawnModel() =>
        ItemManager.Instance.Spawn(PlayerManager.m_bodypartModelId, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0)
            .OrNull()?.Get<PlayerBodyPartModel>();
}
