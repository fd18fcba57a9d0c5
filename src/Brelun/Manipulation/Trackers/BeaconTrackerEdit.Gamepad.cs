using static Brelun.Xr.AbstractInputController;

namespace Brelun.Manipulation;

/// <summary>
/// With a game controller the user looks at an object, and a button held says whether the stick moves, turns or scales it.
/// </summary>
public partial class BeaconTrackerEdit
{
    /// <summary>How many times as fast as the stick led it a thrown object flies: a stick leads slowly.</summary>
    private const float k_throw = 5;

    private StickHandle? m_stick;

    private void HandleXboxControllerManipulation()
    {
        if (GameManager.Instance.GetLocalInput() is not { } input)
            return;
        bool translate = input.GetKey(InputCodeKey.B_R_UP), rotate = input.GetKey(InputCodeKey.B_R_LEFT), scale = input.GetKey(InputCodeKey.B_R_RIGHT);
        bool axisToggle = input.GetKeyUp(InputCodeKey.L_THUMB);
        bool actionDown = input.GetKeyDown(InputCodeKey.B_R_DOWN), actionUp = input.GetKeyUp(InputCodeKey.B_R_DOWN);
        if (IsToggled)
        {
            // It was put into this hand: moving it is all there is to do. The press that did so doesn't end it.
            bool isOver = m_trackedBeacon != m_grabToggledBeacon || translate || actionDown && World.Clock.Time > m_grabToggleActivationTime;
            if (isOver)
                DeactivateGrabToggle();
            (translate, rotate, scale, axisToggle, actionDown, actionUp) = (!isOver, isOver && rotate, isOver && scale, isOver && axisToggle, false, false);
        }
        if (IsNearInterface(1))
            actionDown = false;
        m_stick ??= new StickHandle(this);

        if (m_trackedBeacon.OrNull() is { } beacon && (translate || rotate || scale || axisToggle || actionDown))
        {
            if (!StartEditingInteractible())
                return;
            Lead(m_stick, beacon, translate, rotate, scale, axisToggle);
        }
        else
        {
            LetGoOf(m_stick);
        }
        if (actionDown)
            PerformCustomActionDown();
        else if (actionUp)
            PerformCustomActionUp();
    }

    private void Lead(StickHandle stick, Beacon beacon, bool translate, bool rotate, bool scale, bool axisToggle)
    {
        Interactible interactible = m_interactibleBeingEdited!;
        if (translate && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE))
            stick.Move(interactible, beacon);
        else if (rotate && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_ROTATE))
            stick.Turn(interactible, beacon, axisToggle);
        else if (scale && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE))
            stick.Scale(interactible, beacon);
        else
            stick.PutDown(interactible);
        SetBeingTransformedState(translate || rotate || scale);
    }

    private void LetGoOf(StickHandle stick)
    {
        if (!m_trackedBeacon.IsAlive())
        {
            StopEditingInteractible(forceStop: true);
        }
        else
        {
            if (m_isPlayMode && stick.IsMoving)
                Throw();
            else if (m_interactibleBeingEdited.OrNull() is { } interactible && stick.PutDown(interactible))
                m_editStartTime = World.Clock.Time;
            else
                StopEditingInteractible(forceStop: false);
            stick.FreeAxes();
        }
        if (!m_interactibleBeingEdited.IsHeld())
            stick.LetGo();
        SetBeingTransformedState(false);
    }

    /// <summary>Lets go of an object that the stick is moving, so that it flies on that way.</summary>
    private void Throw()
    {
        RigidBody? body = m_interactibleBeingEdited.OrNull()?.Get<RigidBody>();
        StopEditingInteractible(forceStop: true);
        if (body.IsAlive() && !body.IsKinematic)
            body.Velocity *= k_throw;
    }
}
