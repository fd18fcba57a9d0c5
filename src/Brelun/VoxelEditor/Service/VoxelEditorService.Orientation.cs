/*
 * Keeps the brush's rotation relative to the hand and turns a brush that lies nearly along the
 * model's axes fully onto them. SetCurrentBrushOrientation stores the relation, and
 * GetDrawCursorOriginAndRotation gives the ray to which a hand draws. SnapToModel tries the axis
 * pairs one after the other through BrushSnap, which hands the model's rotation to Snap, where the
 * angles are tested.
 */
namespace Brelun.VoxelEditor;

/// <summary>How the user's own brush lies in the hand, and how it snaps to the model's axes.</summary>
public sealed partial class VoxelEditorService
{
    /// <summary>Cosine of 22 degrees.</summary>
    private const float k_snapLimit = 0.92718387f;

    /// <summary>
    /// Snap gets the third axis by a cross product: for Y and X it is Z.
    /// </summary>
    private static readonly (Vector3 Align, Vector3 Perpendicular)[] s_snapAxes =
        [(Vector3.UnitY, Vector3.UnitX), (Vector3.UnitZ, Vector3.UnitY), (Vector3.UnitX, Vector3.UnitZ)];

    /// <summary>Relative to the drawing ray.</summary>
    private Quaternion m_currentBrushOrientation = Quaternion.Identity;

    private bool m_brushSnapEnabled = true;

    public void SetBrushSnapEnabled(bool isEnabled) => m_brushSnapEnabled = isEnabled;
    public bool GetBrushSnapEnabled() => m_brushSnapEnabled;

    /// <param name="referenceRotation">Of the brush, when the hand points along these directions.</param>
    public void SetCurrentBrushOrientation(Vector3 forward, Vector3 up, Quaternion referenceRotation)
    {
        Quaternion hand = Rotation.LookRotation(forward, up);
        // Takes the hand's rotation out of the reference, so hand * m_currentBrushOrientation
        // gives referenceRotation again. The window below gets the inverse of this relation.
        m_currentBrushOrientation = hand.Inverse() * referenceRotation;
        m_editWindow.PreviewCursorOrientationChanged(referenceRotation.Inverse() * hand);
    }

    public bool GetDrawCursorOriginAndRotation(BPNode bodyPart, out Quaternion rotation, out Vector3 origin)
    {
        (rotation, origin) = (Quaternion.Identity, Vector3.Zero);
        BPNode hand = BodyPartManager.Instance.GetPrimaryBodypart(bodyPart);
        if (m_localPlayer.OrNull()?.GetBodyPartCursor(hand) is not { } cursor)
            return false;
        // If the finger gives no pose, the values it may have written are replaced by the cursor's
        // own ray below.
        if (cursor.GetUsesFingerCursor() && BodyPartManager.Instance.GetCursorForHandDrawing(hand, out rotation, out origin))
            return true;
        (rotation, origin) = (Rotation.LookRotation(cursor.GetCursorDirection(), cursor.GetCursorUp()), cursor.GetCursorOrigin());
        return true;
    }

    private Quaternion SnapToModel(Quaternion rotation)
    {
        // The model's axes stand at right angles, so a brush's up can be within 22 degrees of just
        // one of them, and the order of the pairs does not decide the result.
        if (m_brushSnapEnabled && m_myVolume.IsAlive())
            foreach ((Vector3 align, Vector3 perpendicular) in s_snapAxes)
                if (BrushSnap(rotation, align, perpendicular, out Quaternion snapped))
                    return snapped;
        return rotation;
    }

    /// <summary>Aligns the brush's up with one axis of the model if it is near it, and then its forward with another.</summary>
    public bool BrushSnap(Quaternion currentRotation, Vector3 alignAxis, Vector3 perpendicularAxis, out Quaternion rotation) =>
        Snap(m_myVolume!.Transform.Rotation, currentRotation, alignAxis, perpendicularAxis, out rotation);

    internal static bool Snap(Quaternion model, Quaternion brush, Vector3 align, Vector3 perpendicular, out Quaternion rotation)
    {
        rotation = Quaternion.Identity;
        Vector3 up = brush.Rotate(Vector3.UnitY), forward = brush.Rotate(Vector3.UnitZ), axis = model.Rotate(align);
        float dot = Vector3.Dot(axis, up);
        // At 20 degrees the cosine is 0.94 and the brush snaps; at 25 it is 0.91 and the method
        // answers false with the identity, which the caller must not use.
        if (MathF.Abs(dot) <= k_snapLimit)
            return false;
        // The sign keeps a brush that is held upside down that way: a dot of -0.95 snaps to the
        // opposite of the axis.
        up = axis * MathF.Sign(dot);
        // Up is settled, so just the two other axes remain for forward, in either direction. If
        // neither is near, the brush's own forward is used and the method still answers true.
        foreach (Vector3 side in (ReadOnlySpan<Vector3>)[model.Rotate(perpendicular), model.Rotate(Vector3.Cross(perpendicular, align))])
            if (Vector3.Dot(side, forward) is var along && MathF.Abs(along) > k_snapLimit)
            {
                forward = side * MathF.Sign(along);
                break;
            }
        rotation = Rotation.LookRotation(forward, up);
        return true;
    }
}
