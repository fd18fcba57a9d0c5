namespace Brelun.Physics;

/// <summary>The gravity field of an object, on every peer a component of it.</summary>
public interface I_ForceField
{
    bool SetRange(float range);
    float GetRange();
    void SetStrength(float strength);
    float GetStrength();
    void SetForceType(ForceField_Force_Type forceType);
    ForceField_Force_Type GetForceType();
    void SetOrientation(ForceField_Orientation orientation);
    ForceField_Orientation GetOrientation();
    void SetAntigravity(bool isAntigravity);
    bool GetAntigravity();

    /// <summary>Sets the share of the turning speed that bodies inside lose in a second.</summary>
    void SetAngularDrag(float drag);

    float GetAngularDrag();
    void SetDrag(float drag);
    float GetDrag();
    void ShowVisualField(bool show);
    void ScaleChanged(float newScale);
    void ObjectReadyStateChanged(bool isReady);
    ForceField_Type GetFieldType();
    void DestroyComponent();
}

/// <summary>Stored as bytes, as the following.</summary>
public enum ForceField_Type : byte { NONE = 0, SPHERE = 1, FLAT = 2 }

public enum ForceField_Force_Type : byte
{
    /// <summary>Falls from the full strength to none at the reach, with the square of the distance.</summary>
    SQUARED = 0,
    CONSTANT = 1,
}

/// <summary>Ways in the object's own frame.</summary>
public enum ForceField_Orientation : byte { UP = 0, DOWN = 1, LEFT = 2, RIGHT = 3, FORWARD = 4, BACK = 5 }
