namespace Brelun.Sharing;

/// <summary>The model itself. Some devices keep their own; others name a template that is made here.</summary>
public sealed partial class PlayerBodyPartModel
{
    private readonly Cooldown m_passingTime = new();
    private BodyPart3DModelRig? m_3DModelRig;

    /// <summary>The model was made here, so it is moved and destroyed here.</summary>
    private bool m_isRigOurs;

    public void BodyPartInputTypeChangedLocal()
    {
        ConfigureWith(m_bodypartNode.Value);
        RebuildRig();
        m_3DModelRig.OrNull()?.SetActive(m_isActive.Value);
    }

    public void SetIsGrabbingLocal(bool isGrabbing)
    {
        if (!m_isActive.Value || !m_3DModelRig.IsAlive())
            return;
        if (isGrabbing)
            m_3DModelRig.GrabBegin();
        else
            m_3DModelRig.GrabReleased();
    }

    public void PhysicsObjectSpawningAt(Vector3 worldPosition) => m_3DModelRig.OrNull()?.PhysicsObjectSpawningAt(worldPosition);

    /// <summary>Lets the hand go through things for a moment, also where other peers keep them.</summary>
    public void PauseCollisions()
    {
        const float pause = 0.25f;
        m_3DModelRig.OrNull()?.TempDisableCollisions(pause);
        m_passingTime.StartCooldown(pause);
        SetPassesThings(true);
    }

    internal bool PassesThings => m_passesThings.Value;

    private void SetPassesThings(bool passes)
    {
        if (passes != m_passesThings.Value)
            m_passesThings.Set(passes);
    }

    /// <summary>Lets the hand of another user go through things, or no longer.</summary>
    private void ApplyPassing()
    {
        if (!IsNetworkViewMine)
            m_3DModelRig.OrNull()?.TempDisableCollisions(m_passesThings.Value ? float.MaxValue : 0);
    }

    private void PlaceRig()
    {
        if (m_isRigOurs)
            m_3DModelRig.OrNull()?.Transform.SetLocalPose(m_modelPosition.Value, m_modelRotation.Value.Sane());
    }

    private void RebuildRig()
    {
        SceneObject.Name = $"{m_bodypartNode.Value}'s model of: {m_networkView.OrNull()?.Owner?.Number ?? 0}";
        if (m_isRigOurs)
            m_3DModelRig.OrNull()?.SceneObject.Destroy();
        m_3DModelRig = null;
        Template? template = BodyPartManager.Instance.Get3DModelRig(m_bodypartNode.Value, !IsNetworkViewMine, out m_isRigOurs);
        if (template is null || !m_isRigOurs)
        {
            m_3DModelRig = BodyPartManager.Instance.FindStandingRig(m_bodypartNode.Value);
            m_3DModelRig.OrNull()?.SetActive(m_isActive.Value);
            ApplyPhysicsOption();
            return;
        }
        SceneObject rig = World.Instantiate(template, SceneObject);
        rig.Name = "Model";
        m_3DModelRig = rig.Get<BodyPart3DModelRig>();
        PlaceRig();
        // Users see their own hands as they are.
        if (IsNetworkViewMine)
            foreach (MeshRenderer renderer in rig.GetAllBelow<MeshRenderer>(inactiveToo: true))
                renderer.IsEnabled = false;
        else
        {
            World.Service<PersonDress>().Dress(rig, m_networkView.OrNull()?.Owner?.Number ?? 0);
            rig.Add<FadesAtEyes>();
        }
        ApplyPhysicsOption();
        if (m_passesThings.Value)
            ApplyPassing();
    }

    private void ApplyPhysicsOption()
    {
        if (IsNetworkViewMine)
            m_3DModelRig.OrNull()?.SetEnablePhysics(GameSettings.Instance.GetUsePhysicsHands());
    }
}
