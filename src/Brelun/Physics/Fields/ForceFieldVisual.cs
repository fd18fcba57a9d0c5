namespace Brelun.Physics;

/// <summary>Shows the reach of a gravity field, and by colour and arrows whether it pulls or pushes.</summary>
public sealed partial class ForceFieldVisual : Component
{
    [Authored] private Material m_gravityMaterial = null!;
    [Authored] private Material m_antiGravityMaterial = null!;
    [Authored] private Renderer m_meshRenderer = null!;
    [Authored] private LineRenderer[] m_lines = [];

    /// <summary>The arrows of round fields: only these have a middle for them to point at.</summary>
    [Authored(optional: true)] private MeshRenderer? m_arrows;

    private I_ForceField? m_myForceField;

    public void ConfigureWith(I_ForceField field)
    {
        m_myForceField = field;
        UpdateSettings();
    }

    public void UpdateSettings()
    {
        if (!m_myForceField.IsAlive())
        {
            Log.Error("forceField is null!");
            return;
        }
        bool pushes = m_myForceField.GetAntigravity();
        m_meshRenderer.Material = pushes ? m_antiGravityMaterial : m_gravityMaterial;
        foreach (LineRenderer line in m_lines)
            line.StartColour = line.EndColour = (pushes ? s_pushes : s_pulls).WithAlpha(k_lineStrength);
        if (m_arrows.IsAlive())
            (m_arrows.Mesh, m_arrows.Material) = pushes ? (s_outward, s_pushingArrows) : (s_inward, s_pullingArrows);
    }

    protected override void OnLateFrame()
    {
        if (m_arrows.IsAlive())
            GameUtils.TurnToEyes(m_arrows.Transform);
    }
}
