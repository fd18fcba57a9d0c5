namespace Brelun.Manipulation;

/// <summary>Moves an object in the place of its <see cref="Interactible"/>. The poses are within the parent.</summary>
public interface I_InteractiblePlacementOverride
{
    void SetPosition(Vector3 localPosition);
    void SetRotation(Quaternion localRotation);
}
