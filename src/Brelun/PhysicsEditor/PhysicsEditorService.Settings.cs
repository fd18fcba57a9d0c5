/*
 * Passes the panel's settings on to the physics and material components of the thing being edited,
 * and reads them back. Setters hand a lambda to Change, ChangeField or ChangeMaterial, which call
 * TakeOver before the lambda runs; showing the field is the exception. Getters ask the component
 * through OrNull and give a fixed answer when there is none. The two component fields are shared
 * with the rest of the class: StartEditing, FindPhysics and AddPhysics fill them, StopEditing
 * empties them.
 */
using Brelun.Physics;

namespace Brelun.PhysicsEditor;

/// <summary>What the panel reads and changes. Without physics there are answers all the same, so that the panel can always be read.</summary>
public sealed partial class PhysicsEditorService
{
    public void SetIsFrozen(bool isFrozen) => Change("frozen", physics => physics.SetIsFrozen(isFrozen));
    public void SetMassAtCurrentScale(float mass) => Change("mass", physics => physics.SetMassAtCurrentScale(mass));

    /// <summary>What was chosen by hand no longer follows the size.</summary>
    public void SetGravityMultiplier(float intensity) => Change("gravity", physics =>
    {
        physics.SetScaleGravity(false);
        physics.SetGravityIntensity(intensity);
    });

    public void SetUnscaledDrag(float drag) => Change("drag", physics => physics.SetUnscaledDrag(drag));
    public void SetUnscaledAngularDrag(float drag) => Change("angular drag", physics => physics.SetUnscaledAngularDrag(drag));
    public void SetCollisionDetectionMode(CollisionQuality mode) => Change("collision mode", physics => physics.SetCollisionDetectionMode(mode));

    /// <summary>Pins a thing, and blocks its turning about some axes while it is pinned.</summary>
    public void SetPinConstraints(bool isPinned, bool blockX, bool blockY, bool blockZ)
    {
        // Unpinning also drops the blocked axes: (false, true, false, true) goes on as four times
        // false, so a blocked axis is only stored together with a pin.
        Change("pins", physics => physics.SetPinConstraints(isPinned, isPinned && blockX, isPinned && blockY, isPinned && blockZ));
        // The toggles are read back from what was stored, since the line above may have changed
        // what the user chose. It also hides the turning options once the thing is no longer
        // pinned.
        m_editPanel.RefreshPinConstraints();
    }

    /// <summary>
    /// Without physics this says frozen. RefreshUI asks whether physics are on before it uses the
    /// answer, so the toggle then reads Off and not Frozen.
    /// </summary>
    public bool GetIsFrozen() => m_physicsComponent.OrNull()?.GetIsFrozen() ?? true;
    /// <summary>
    /// The fallback of 1 is the mass that AddPhysics gives a new body.
    /// </summary>
    public float GetMassAtCurrentScale() => m_physicsComponent.OrNull()?.GetMassAtCurrentScale() ?? 1;
    public float GetGravityMultiplier() => m_physicsComponent.OrNull()?.GetGravityIntensity() ?? 0;
    public float GetUnscaledDrag() => m_physicsComponent.OrNull()?.GetUnscaledDrag() ?? 0;
    public float GetUnscaledAngularDrag() => m_physicsComponent.OrNull()?.GetUnscaledAngularDrag() ?? 0;
    public CollisionQuality GetCollisionDetectionMode() => m_physicsComponent.OrNull()?.GetCollisionDetectionMode() ?? CollisionQuality.Discrete;

    /// <summary>
    /// The three out values are set first because the call below is skipped when there is no
    /// component, and they must have a value on that path too.
    /// </summary>
    public bool GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ)
    {
        (blockX, blockY, blockZ) = (false, false, false);
        return m_physicsComponent.OrNull()?.GetPinConstraints(out blockX, out blockY, out blockZ) ?? false;
    }

    /// <summary>
    /// The field setters use ChangeField directly, so without physics they do nothing and log
    /// nothing, while the setters that go through Change leave a warning.
    /// </summary>
    public void SetGravitationalFieldType(ForceField_Type type) => ChangeField(physics => physics.SetGravitationalFieldType(type));
    public void SetGravitationalFieldForceType(ForceField_Force_Type type) => ChangeField(physics => physics.SetGravitationalFieldForceType(type));
    public void SetGravitationalOrientation(ForceField_Orientation orientation) => ChangeField(physics => physics.SetGravitationalOrientation(orientation));
    public void SetGravitationReach(float reach) => ChangeField(physics => physics.SetGravitationReach(reach));
    public void SetGravitationStrength(float strength) => ChangeField(physics => physics.SetGravitationStrength(strength));
    public void SetGravitationDrag(float drag) => ChangeField(physics => physics.SetGravitationDrag(drag));
    public void SetGravitationAngularDrag(float drag) => ChangeField(physics => physics.SetGravitationAngularDrag(drag));
    public void SetIsAntigravityField(bool isAntigravity) => ChangeField(physics => physics.SetIsAntigravityField(isAntigravity));
    /// <summary>
    /// Leaves out TakeOver, because RefreshGravitationTab and StopEditing call this too: merely
    /// opening a tab or ending the edit should not claim ownership through it.
    /// </summary>
    public void SetShowGravitationalField(bool show) => m_physicsComponent.OrNull()?.SetShowGravitationalField(show);

    /// <summary>
    /// NONE as the fallback makes RefreshGravitationTab hide the field's settings.
    /// </summary>
    public ForceField_Type GetGravitationalFieldType() => m_physicsComponent.OrNull()?.GetGravitationalFieldType() ?? ForceField_Type.NONE;
    public ForceField_Force_Type GetGravitationalFieldForceType() => m_physicsComponent.OrNull()?.GetGravitationalFieldForceType() ?? default;
    public ForceField_Orientation GetGravitationalOrientation() => m_physicsComponent.OrNull()?.GetGravitationalOrientation() ?? default;
    public float GetGravitationReach() => m_physicsComponent.OrNull()?.GetGravitationReach() ?? 0;
    public float GetGravitationStrength() => m_physicsComponent.OrNull()?.GetGravitationStrength() ?? 0;
    public float GetGravitationDrag() => m_physicsComponent.OrNull()?.GetGravitationDrag() ?? 0;
    public float GetGravitationAngularDrag() => m_physicsComponent.OrNull()?.GetGravitationAngularDrag() ?? 0;
    public bool GetIsAntigravityField() => m_physicsComponent.OrNull()?.GetIsAntigravityField() ?? false;

    /// <summary>
    /// The material setters depend on the material component alone, which StartEditing attaches
    /// when it is missing. Bounce and grip can therefore be set while physics are off.
    /// </summary>
    public void SetMaterialBouncyness(float bouncyness) => ChangeMaterial(material => material.SetBouncyness(bouncyness));
    public void SetMaterialStaticFriction(float friction) => ChangeMaterial(material => material.SetStaticFriction(friction));
    public void SetMaterialDynamicFriction(float friction) => ChangeMaterial(material => material.SetDynamicFriction(friction));
    public void SetMaterialBounceCombine(int mode) => ChangeMaterial(material => material.SetBounceCombine(mode));
    public void SetMaterialFrictionCombine(int mode) => ChangeMaterial(material => material.SetFrictionCombine(mode));

    public float GetMaterialBouncyness() => m_physicsMaterialComponent.OrNull()?.GetBouncyness() ?? 0;
    public float GetMaterialStaticFriction() => m_physicsMaterialComponent.OrNull()?.GetStaticFriction() ?? 0;
    public float GetMaterialDynamicFriction() => m_physicsMaterialComponent.OrNull()?.GetDynamicFriction() ?? 0;
    /// <summary>
    /// The combine modes are plain numbers that the panel uses as an index into its choices; the
    /// fallback 0 is the first choice.
    /// </summary>
    public int GetMaterialBounceCombine() => m_physicsMaterialComponent.OrNull()?.GetBounceCombine() ?? 0;
    public int GetMaterialFrictionCombine() => m_physicsMaterialComponent.OrNull()?.GetFrictionCombine() ?? 0;

    /// <summary>
    /// For settings that need a body. The check comes before ChangeField, so that ownership is not
    /// requested for a change that can't be made; "what" only names the setting in the warning.
    /// </summary>
    private void Change(string what, Action<PhysicsComponent> change)
    {
        if (m_physicsComponent.IsAlive())
            ChangeField(change);
        else
            Log.Warning($"Can't set {what}, there is no physics component");
    }

    private void ChangeField(Action<PhysicsComponent> change)
    {
        // Ownership has to come first, since a change made by somebody who isn't the owner would
        // not reach the others.
        TakeOver();
        // Looked up after TakeOver and held in a local, so the lambda gets a component that is not
        // null.
        if (m_physicsComponent.OrNull() is { } physics)
            change(physics);
    }

    /// <summary>
    /// The counterpart of ChangeField for the material. It works on its own component field and
    /// does not ask whether physics are on.
    /// </summary>
    private void ChangeMaterial(Action<PhysicMaterialComponent> change)
    {
        TakeOver();
        if (m_physicsMaterialComponent.OrNull() is { } material)
            change(material);
    }
}
