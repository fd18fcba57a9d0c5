namespace Brelun.Xr;

/// <summary>
/// Turns the cursors of the local player's body parts into pointer events for widgets. Nothing else sends any.
/// </summary>
[FrameOrder(FrameOrder.InterfaceRouter)]
public sealed class UIInputManager : Singleton<UIInputManager>
{
    private readonly UIBodyPartInput?[] m_inputArray = new UIBodyPartInput?[(int)BPNode.Count];

    protected override void OnFrame()
    {
        for (BPNode slot = 0; slot < BPNode.Count; slot++)
            UpdateInput(slot);
    }

    public void RegisterBodyPartForUIInput(BodyPart bodyPart) =>
        m_inputArray[(int)bodyPart.m_bodyPartNode] = new UIBodyPartInput(this, bodyPart);

    public void UnRegisterBodyPartForUIInput(BodyPart bodyPart)
    {
        ref UIBodyPartInput? input = ref m_inputArray[(int)bodyPart.m_bodyPartNode];
        if (input is null)
            Log.Error($"Could not find UIInput for bodypart: {bodyPart}");
        input = null;
    }

    /// <summary>Updates the pointer of one slot for this frame. A body part that was moved late in the frame may ask for another update.</summary>
    public void UpdateInput(BPNode aBodyPartNode) => m_inputArray[(int)aBodyPartNode]?.Update();

    [Agreed]
    public void ActionDown(BPNode bodyPart) => m_inputArray[(int)bodyPart]?.ActionDown();
    [Agreed]
    public void ActionUp(BPNode bodyPart) => m_inputArray[(int)bodyPart]?.ActionUp();

    /// <summary>Ends the slot's focus at once, where it would outlast a short miss.</summary>
    public void LeaveWidget(BPNode bodyPart) => m_inputArray[(int)bodyPart]?.EndFocusingObject();

    /// <summary>Whether a press of this slot is under way on a widget.</summary>
    [Agreed]
    public bool IsActionDown(BPNode bodyPart) => m_inputArray[(int)bodyPart]?.IsActionDown() ?? false;

    /// <summary>Whether the slot drags a slider, and where a ray would lead that.</summary>
    public bool LeadsSlider(BPNode bodyPart, in Ray ray, out PointerHit hit)
    {
        hit = default;
        return m_inputArray[(int)bodyPart]?.LeadsSlider(ray, out hit) ?? false;
    }

    /// <summary>What the slot points at, or else what it pressed.</summary>
    public SceneObject? GetFocusedElement(BPNode bodyPart) =>
        m_inputArray[(int)bodyPart] is { } input ? input.GetFocusedObject() ?? input.GetObjectClickedOn() : null;

    /// <summary>Whether the slot may use the object: whoever points at a thing first has it for itself.</summary>
    public bool CanInputOperateOnObject(SceneObject target, BPNode bodyPart)
    {
        for (BPNode slot = 0; slot < BPNode.Count; slot++)
            if (slot != bodyPart && m_inputArray[(int)slot]?.GetFocusedObject() == target)
                return false;
        return true;
    }

    /// <summary>The slot that points at the object.</summary>
    [Agreed]
    public bool GetActionTriggerPart(SceneObject goThatWasTriggered, out BPNode bodyPart)
    {
        for (bodyPart = 0; bodyPart < BPNode.Count; bodyPart++)
            if (m_inputArray[(int)bodyPart]?.GetFocusedObject() == goThatWasTriggered)
                return true;
        Log.Error($"Could not determine who clicked on {goThatWasTriggered}");
        bodyPart = BPNode.CenterEye;
        return false;
    }

    /// <summary>The first slot that presses something.</summary>
    [Agreed]
    public bool GetAnyActionTrigger(out BPNode bodyPart)
    {
        for (bodyPart = 0; bodyPart < BPNode.Count; bodyPart++)
            if (m_inputArray[(int)bodyPart]?.GetObjectClickedOn() is not null)
                return true;
        Log.Error("Could not determine who clicked  ");
        bodyPart = BPNode.CenterEye;
        return false;
    }
}
