using Brelun.Physics;
using static Brelun.Manipulation.Clipboard;

namespace Brelun.Manipulation;

/// <summary>
/// Places an object by numbers. It takes over an object that is being handled already, and lets go of it when it closes.
/// </summary>
public sealed partial class TransformWindow : UIWindow3D, I_FreeFloatingMenuWindow, I_ClipboardObserver
{
    private const int k_lastDegree = 359;

    /// <summary>Things with physics may fall this long after the window has closed.</summary>
    private const float k_sleepAfterEdit = 1;

    private Transform? m_interactibleParent;
    private Beacon? m_beaconBeingEdited;
    private Interactible? m_interactibleBeingEdited;
    private BPNode m_bodyPartNode;

    /// <summary>The arrows on the object show its own axes, not those of its parent.</summary>
    private bool m_localAxisArrows;

    private static Clipboard Clipboard => GameManager.Instance.GetClipboard();

    /// <param name="bodyPart">The one that opened the window and holds the object.</param>
    public void ConfigureWith(Beacon beacon, Interactible interactible, BPNode bodyPart)
    {
        (m_beaconBeingEdited, m_interactibleBeingEdited, m_bodyPartNode) = (beacon, interactible, bodyPart);
        m_interactibleParent = interactible.Transform.Parent;
        m_axisArrows.SetActive(true);
        LoadPlacementOf(interactible);
    }

    public void StopTransforming() => SceneObject.Destroy();

    void I_FreeFloatingMenuWindow.ManagerRequestsClose() => StopTransforming();
    void I_FreeFloatingMenuWindow.StageIsBeingCleared() => StopTransforming();
    void I_ClipboardObserver.OnClipboardChanged() => EvaluatePasteButtonVisibility();

    protected override void OnCreated()
    {
        base.OnCreated();
        ShowPage(m_rotationPage);
        m_tabs.SetToggleVisualByIndex(0);
        Clipboard.RegisterObserver(this, CLIPBOARD_TYPE.TRANSFORM);
        MainMenuManager.Instance.OrNull()?.RegisterFreeFloatingWindow(this);
        MainMenuManager.Instance.OrNull()?.GiveWayTo(this);
        EvaluatePasteButtonVisibility();
    }

    protected override void OnFrame()
    {
        if (!m_interactibleBeingEdited.IsHeld())
            return;
        Interactible interactible = m_interactibleBeingEdited;
        if (!interactible.IsAlive())
        {
            StopTransforming();
            return;
        }
        m_arrowPointer.PointAt(interactible.GetNearestPoint(m_arrowPointer.Transform.Position));
        Quaternion axes = m_localAxisArrows || m_interactibleParent is null ? interactible.Transform.Rotation : m_interactibleParent.Rotation;
        m_axisArrows.Transform.SetPose(interactible.Transform.Position, axes);
    }

    protected override void OnDestroyed()
    {
        m_interactibleBeingEdited?.LocalInteractionEnd(m_bodyPartNode);
        m_beaconBeingEdited.OrNull()?.EndBeingHandled();
        m_interactibleBeingEdited.OrNull()?.Get<PhysicsComponent>()?.PerformTempSleepLocal(k_sleepAfterEdit);
        if (GameManager.Instance.IsAlive())
            Clipboard.UnRegisterObserver(this, CLIPBOARD_TYPE.TRANSFORM);
        MainMenuManager.Instance.OrNull()?.UnRegisterFreeFloatingWindow(this);
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
    }

    private void LoadPlacementOf(Interactible interactible) => LoadValues(Placement.Of(interactible));

    /// <summary>Puts a placement into the widgets, and from there onto the object.</summary>
    private void LoadValues(Placement placement)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            m_rotationSliders[axis].SetValueVisual(WholeDegrees(placement.Euler[axis]));
            m_positionInputs[axis].SetNumericValue(placement.Position[axis]);
        }
        m_scaleInput.SetNumericValue(placement.Scale);
        OnRotationChanged();
        OnPositionChanged();
        OnScaleChanged();
    }

    /// <summary>An angle in whole degrees. A hair less than a full turn is none: it comes from rounding.</summary>
    private static float WholeDegrees(float angle) => angle > 359.95f ? 0 : Math.Clamp(MathF.Round(angle), 0, k_lastDegree);

    private Vector3 ReadRotation() =>
        new(MathF.Round(m_rotationSliders[0].GetValue()), MathF.Round(m_rotationSliders[1].GetValue()), MathF.Round(m_rotationSliders[2].GetValue()));

    /// <summary>The place that was typed. Where a field holds no number, the object stays as it is.</summary>
    private Vector3 ReadLocalPosition(Interactible interactible)
    {
        Vector3 position = interactible.Transform.LocalPosition;
        for (int axis = 0; axis < 3; axis++)
            if (m_positionInputs[axis].GetNumericValue(out float value))
                position = position.With(axis, value);
        return position;
    }

    private void OnRotationChanged()
    {
        if (m_interactibleBeingEdited.OrNull() is { } interactible)
            Turn(interactible, ReadRotation());
    }

    private void OnPositionChanged()
    {
        if (m_interactibleBeingEdited.OrNull() is { } interactible)
            Move(interactible, ReadLocalPosition(interactible));
    }

    /// <summary>At once, as <see cref="Move"/>.</summary>
    private static void Turn(Interactible thing, Vector3 euler)
    {
        Quaternion turn = Rotation.FromEuler(euler);
        if (thing.LocalRotateTo(turn))
            thing.Transform.LocalRotation = turn;
    }

    /// <summary>Puts a thing to a place at once: on a way there it would push its neighbours about.</summary>
    private static void Move(Interactible thing, Vector3 place)
    {
        if (thing.LocalTranslateTo(place))
            thing.Transform.LocalPosition = place;
    }

    private void OnScaleChanged()
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible)
            return;
        if (m_scaleInput.GetNumericValue(out float scale) && scale > 0)
            interactible.LocalScaleTo(scale);
        else
            m_scaleInput.SetNumericValue(interactible.m_currentScale);
        Vector3 size = interactible.GetBoundingBoxSize();
        for (int axis = 0; axis < 3; axis++)
            m_sizeInputs[axis].SetNumericValue(size[axis]);
    }

    private void OnWidthInputChanged() => ScaleBySize(0);
    private void OnHeightInputChanged() => ScaleBySize(1);
    private void OnLengthInputChanged() => ScaleBySize(2);

    /// <summary>Scales the whole object until this side is as long as typed.</summary>
    private void ScaleBySize(int side)
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible)
            return;
        float currentSize = interactible.GetBoundingBoxSize()[side];
        if (!m_sizeInputs[side].GetNumericValue(out float newSize) || newSize <= 0)
        {
            m_sizeInputs[side].SetNumericValue(currentSize);
            return;
        }
        if (currentSize <= 0)
        {
            Log.Warning($"invalid bounding box size! (or scale?) {currentSize} {newSize} {interactible.m_currentScale}");
            return;
        }
        m_scaleInput.SetNumericValue(interactible.m_currentScale * newSize / currentSize);
        OnScaleChanged();
    }

    private void ShowTab(UIPage3D page, bool localAxisArrows)
    {
        m_localAxisArrows = localAxisArrows;
        ShowPage(page);
    }

    private void OnCopyPressed()
    {
        if (!m_interactibleBeingEdited.IsHeld())
            return;
        Interactible interactible = m_interactibleBeingEdited;
        Clipboard.SetData(new Placement(ReadLocalPosition(interactible), ReadRotation(), interactible.m_currentScale), CLIPBOARD_TYPE.TRANSFORM);
        FloatingTextManager.Instance.OrNull()?.ShowBreadcrumb(m_copyButton.Transform.Position, m_pasteButton.Transform.Position, 0.5f, 1);
    }

    private void OnPastePressed()
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible || Clipboard.GetData(CLIPBOARD_TYPE.TRANSFORM) is not Placement copied)
            return;
        Placement before = Placement.Of(interactible);
        LoadValues(copied);
        if (interactible.Get<I_StandsFree>() is { } thing)
        {
            // In what had this placement before, or in the table below that, it would be out of sight.
            interactible.Transform.Position = SolidGround.KeepAbove(interactible, interactible.Transform.Position);
            thing.FindRoom();
            LoadPlacementOf(interactible);
        }
        if (!Placement.Of(interactible).LooksLike(before))
            OfferWayBack(interactible, before);
    }

    /// <summary>Lets Ctrl+Z put a thing back to where it was, also once this window has closed.</summary>
    private static void OfferWayBack(Interactible thing, Placement before)
    {
        Transform? parent = thing.Transform.Parent;
        thing.World.Service<RemovedThings>().Add(new RemovedThings.Removed([]) { WayBack = GoBack });

        bool GoBack()
        {
            if (!thing.IsAlive() || thing.Transform.Parent != parent)
                return false;
            if (thing.World.FindAll<TransformWindow>().Find(window => window.m_interactibleBeingEdited == thing) is { } open)
                open.LoadValues(before);
            else if (!WaitsForAnother())
                SceneChange.Begin(PutBack, thing);
            return true;
        }

        void PutBack()
        {
            if (!thing.IsAlive() || WaitsForAnother())
                return;
            thing.LocalScaleTo(before.Scale);
            Turn(thing, before.Euler);
            Move(thing, before.Position);
        }

        // The way back is there again once he has let go.
        bool WaitsForAnother()
        {
            if (PlayerManager.Instance.GetLocalPlayer() is not { } player || !thing.IsKeptFrom(player.GetID()))
                return false;
            BeaconTrackerEdit.TellWhoHas(thing);
            OfferWayBack(thing, before);
            return true;
        }
    }

    private void EvaluatePasteButtonVisibility() => m_pasteButton.SetActive(Clipboard.GetData(CLIPBOARD_TYPE.TRANSFORM) is not null);

    /// <summary>Within the parent, turned by whole degrees: what is copied from one object to another.</summary>
    private sealed record Placement(Vector3 Position, Vector3 Euler, float Scale)
    {
        internal static Placement Of(Interactible thing) => new(thing.Transform.LocalPosition, thing.Transform.LocalEuler, thing.m_currentScale);

        /// <summary>Whether it differs by no more than a thing does that has come to rest since.</summary>
        internal bool LooksLike(Placement other)
        {
            const float metres = 0.02f, degrees = 2, part = 0.01f;
            return Vector3.Distance(Position, other.Position) < metres && Rotation.FromEuler(Euler).AngleTo(Rotation.FromEuler(other.Euler)) < degrees
                && MathF.Abs(Scale / other.Scale - 1) < part;
        }
    }
}
