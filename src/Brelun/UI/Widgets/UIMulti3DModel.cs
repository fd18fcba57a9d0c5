/*
 * Lets several models stand in for one, by being a model to the widget and an owner to its pieces.
 * What the widget sets goes down to each piece, and what the pieces ask or report goes up through
 * GetOwner to the widget.
 */
namespace Brelun.UI;

/// <summary>A shape made of several pieces that look and act as one.</summary>
[Agreed]
public sealed class UIMulti3DModel : UI3DModel, I_UI3DModelOwner
{
    [Authored] public UI3DModel[] m_subModels = [];

    /// <summary>
    /// Leaves out the base's search for a renderer, since materials go to the pieces.
    /// </summary>
    protected override void Initialize() { }

    public override void SetOwner(I_UI3DModelOwner owner)
    {
        // Has to come first: in its own SetOwner each piece asks this object whether pointer
        // positions are wanted, and the answer comes from the owner stored here.
        base.SetOwner(owner);
        foreach (UI3DModel piece in m_subModels)
        {
            piece.SetOwner(this);
            piece.m_defaultMaterial = m_defaultMaterial;
            piece.m_highlightedMaterial = m_highlightedMaterial;
            piece.m_clickedMaterial = m_clickedMaterial;
        }
    }

    /// <summary>Switches the pointer events of all pieces, from which they come.</summary>
    public override void SetInteractionEnabled(bool isEnabled)
    {
        foreach (UI3DModel piece in m_subModels)
            piece.SetInteractionEnabled(isEnabled);
    }

    /// <summary>
    /// The first piece speaks for all, since SetInteractionEnabled switches them alike. Without
    /// pieces the answer is true.
    /// </summary>
    public override bool GetInteractionEnabled() => m_subModels.Length == 0 || m_subModels[0].GetInteractionEnabled();

    public override void SetActiveMaterial(Material? material)
    {
        foreach (UI3DModel piece in m_subModels)
            piece.SetActiveMaterial(material);
    }

    public override Material? GetActiveMaterial() => m_subModels.Length > 1 ? m_subModels[0].GetActiveMaterial() : null;

    public override void SetLooksOff(bool looksOff)
    {
        foreach (UI3DModel piece in m_subModels)
            piece.SetLooksOff(looksOff);
    }

    public override Vector3 GetCenterWorldPosition()
    {
        Vector3 sum = Vector3.Zero;
        foreach (UI3DModel piece in m_subModels)
            sum += piece.GetCenterWorldPosition();
        // The mean of the pieces' middles: x at 0, 0.1 and 0.2 gives 0.1. Without pieces there is
        // nothing to divide by.
        return m_subModels.Length > 0 ? sum / m_subModels.Length : Vector3.Zero;
    }

    /// <summary>
    /// Each piece reports here from its OnStart, so the owner can be told several times and must
    /// bear repeated calls.
    /// </summary>
    public void On3DModelChanged() => GetOwner().OrNull()?.On3DModelChanged();

    public I_OnPointerUpdate? RequiresContinuousCursorPositionUpdates() => GetOwner().OrNull()?.RequiresContinuousCursorPositionUpdates();
}
