namespace Brelun.UI;

/// <summary>Who has real keys sees only a button; once it was pressed, the keys come back with every field until they are closed.</summary>
public sealed partial class UIKeyboard
{
    /// <summary>Way from the button's edges to the field's.</summary>
    private const float k_inset = 0.002f;

    /// <summary>Width that the button takes of a field.</summary>
    internal const float k_foldedWidth = UiStyle.k_stepWidth + k_inset;

    /// <summary>The plate hangs so far below the window's bar, and before the window.</summary>
    private const float k_belowWindow = 0.012f, k_nearer = 0.05f;

    /// <summary>Room below the keys for the bar that moves them.</summary>
    private const float k_belowKeys = 0.02f;

    /// <summary>Degrees, as keys lie on a desk.</summary>
    private const float k_tilt = 30;

    /// <summary>The button in place of the keys.</summary>
    [Authored] public UIButton3D m_unfoldButton = null!;

    private bool m_areKeysWanted;

    public bool IsFolded { get; private set; }

    /// <param name="end">Right edge of the field, from its middle on.</param>
    internal void PlaceUnfoldButton(float end)
    {
        Transform button = m_unfoldButton.Transform;
        button.LocalPosition = button.LocalPosition with { X = end - k_inset - UiStyle.k_stepWidth / 2 };
    }

    private void OnUnfoldPressed()
    {
        m_areKeysWanted = true;
        Fold(false);
        Receiver?.OnKeysFolded();
    }

    private void OnClosePressed()
    {
        m_areKeysWanted = false;
        CloseRequest();
    }

    private void Fold(bool isFolded)
    {
        IsFolded = isFolded;
        m_myPivot.SetActive(!isFolded);
        m_unfoldButton.SetActive(isFolded);
        if (Receiver is not { } receiver)
            return;
        if (isFolded)
            SetOffset(Vector3.Zero, Quaternion.Identity);
        else
            HangBelow(receiver.GetAttachmentTransform());
    }

    /// <summary>Where the view ends it hangs higher, but never over the field.</summary>
    private void HangBelow(Transform field)
    {
        SceneObject window = UIWindow3D.Around(field.SceneObject) ?? field.SceneObject;
        Rect room = UIWindowBody.ShownRoomOf(window);
        Quaternion tilt = Rotation.FromEuler(k_tilt, 0, 0);
        Vector3 top = new(room.X + room.Width / 2, room.Y - k_belowWindow, -k_nearer);
        Vector3 half = Vector3.Transform(new Vector3(0, m_size.Y / 2 * m_myPivot.Transform.LocalScale.Y, 0), tilt);
        float missing = GameUtils.FindWayBelowView(window.Transform.ToWorldPoint(top - 2 * half)) + k_belowKeys;
        float free = window.Transform.ToLocalPoint(field.Position).Y - UiStyle.k_widgetHeight - top.Y;
        Vector3 middle = top - half + new Vector3(0, Math.Clamp(missing, 0, MathF.Max(free, 0)), 0);
        SetOffset(field.ToLocalPoint(window.Transform.ToWorldPoint(middle)), field.Rotation.Inverse() * window.Transform.Rotation * tilt);
    }
}
