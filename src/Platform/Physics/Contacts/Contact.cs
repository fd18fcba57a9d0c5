namespace Platform.Physics;

/// <summary>Two colliders began or ceased to touch, seen from one of them.</summary>
public readonly record struct Contact(Collider Own, Collider Other, Vector3 Point, Vector3 RelativeVelocity)
{
    public RigidBody? OtherBody => Other.Body;
}

/// <summary>Told by a collider's object, or its body's, of all that it touches. Called after each physics step.</summary>
public interface I_ContactListener
{
    void OnContactBegin(in Contact contact) { }

    /// <summary>Called in every physics step while they touch.</summary>
    void OnContactStay(in Contact contact) { }

    void OnContactEnd(in Contact contact) { }
}

/// <summary>Hears of what enters and leaves a trigger: one of the two colliders is one.</summary>
public interface I_TriggerListener
{
    void OnTriggerBegin(Collider own, Collider other) { }
    void OnTriggerStay(Collider own, Collider other) { }
    void OnTriggerEnd(Collider own, Collider other) { }
}
