namespace Brelun.UI;

/// <summary>What a pointer tells the widgets it meets. Each slot has one record and uses it for every event.</summary>
public sealed class BodyPartPointerEventData(BPNode bodyPart)
{
    /// <summary>The slot whose pointer it is.</summary>
    public BPNode m_bodyPart { get; } = bodyPart;

    /// <summary>The focused object and where the pointer meets it.</summary>
    public PointerHit Current { get; internal set; }

    /// <summary>What received the last press, until the release.</summary>
    public SceneObject? PressObject { get; internal set; }

    [Agreed]
    public BPNode GetBodyPart() => m_bodyPart;
}

public readonly record struct PointerHit(SceneObject? Target, float Distance, Vector3 Point);
