namespace Brelun.Core;

/// <summary>A real table on which the scene is laid out.</summary>
public interface I_TableModeImplementation
{
    float GetTableHeight();
    float GetTableRotation();
    float GetTableScale();
    Vector3 GetTableCenterPosition();
    Vector3 GetTableCornerPosition(int corner);
}
