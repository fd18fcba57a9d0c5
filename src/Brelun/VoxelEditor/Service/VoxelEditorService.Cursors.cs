/*
 * Shows what the operators do: a cursor and a line for each hand, a second cursor for the place
 * where a shape begins, and a box or sphere stretched between the two. Shapes are measured from
 * the snapped positions of both cursors, so these must be placed before a preview is drawn. It
 * also plays sounds, shows messages and keeps the drawing colour. Rays are tested against the
 * voxels of the current frame, which serves both the operators and the pointers of the hands.
 */
using Brelun.VoxelEngine;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>What operators show: cursors, the outlines of shapes, sounds, words.</summary>
public sealed partial class VoxelEditorService : I_CursorCustomRaycast
{
    /// <summary>
    /// Given to the preview box and the sphere; a line passes 0 instead.
    /// </summary>
    private const float k_padding = 1.05f;

    /// <summary>
    /// Shared by all hands. Whether it is active is also the answer to IsShowingPreviewShape.
    /// </summary>
    private VoxelEditCursor m_secondaryCursor = null!;
    private VoxelPreviewBox m_previewBox = null!;
    private VoxelPreviewSphere m_previewSphere = null!;
    private Colour m_currentColor = new(0, 1, 1);

    /// <summary>
    /// Replaces the hand's own pointer until HideCursor gives it back. A gamepad has neither
    /// pointer nor line to change, so it stops after the cursor.
    /// </summary>
    public void SetCursorAt(BPNode node, Vector3 worldPosition, Vector3 snappedPosition)
    {
        BodyPartCursorData data = m_cursorDataMap[node];
        data.m_primaryCursor.SceneObject.SetActive(true);
        data.m_primaryCursor.SetPosition(worldPosition, snappedPosition);
        if (data.m_inputType == BPInputType.Gamepad)
            return;
        BodyPartCursor? pointer = m_localPlayer.OrNull()?.GetBodyPartCursor(node);
        pointer?.SetCursorInvisibilityOverride(true);
        // Whatever lies behind the brush, as a window, is not meant.
        if (data.m_isLedByMouse)
            pointer?.SetMaxRayDistance(GetBrushDistance(data.m_brushDistanceForDrawing));
        SeenBeam.Show(data.m_cursorLine, data.m_handPosition, worldPosition);
        // Hidden during a stroke, as in SetCursorVisibility.
        data.m_cursorLine.SetActive(!data.m_isOperating);
    }

    /// <summary>The hand gets its own pointer back.</summary>
    public void HideCursor(BPNode node)
    {
        BodyPartCursorData data = m_cursorDataMap[node];
        data.m_primaryCursor.SceneObject.SetActive(false);
        data.m_cursorLine.SetActive(false);
        IsBrushInModel = false;
        if (data.m_inputType != BPInputType.Gamepad)
            m_localPlayer.OrNull()?.GetBodyPartCursor(node)?.SetCursorInvisibilityOverride(false);
    }

    /// <summary>
    /// One flag for all hands: the last call of SetCursorValidState or HideCursor decides.
    /// </summary>
    internal bool IsBrushInModel { get; private set; }

    public void SetCursorValidState(BPNode node, bool outOfBounds)
    {
        m_cursorDataMap[node].m_primaryCursor.SetRaycastStatus(!outOfBounds);
        IsBrushInModel = !outOfBounds;
    }

    /// <summary>
    /// There is no separate snapped place here, so the same point is given twice.
    /// </summary>
    public void SetSecondaryCursorAt(Vector3 worldPosition)
    {
        m_secondaryCursor.SceneObject.SetActive(true);
        m_secondaryCursor.SetPosition(worldPosition, worldPosition);
    }

    public void HideSecondaryCursor() => m_secondaryCursor.SceneObject.SetActive(false);
    public bool IsShowingPreviewShape() => m_secondaryCursor.SceneObject.IsActive;

    /// <summary>
    /// Hides both, whichever was shown. The second cursor stays, so IsShowingPreviewShape does not
    /// change.
    /// </summary>
    public void HidePreviewVFX()
    {
        m_previewBox.SceneObject.SetActive(false);
        m_previewSphere.SceneObject.SetActive(false);
    }

    public void ShowPreviewBox(BPNode node, Colour colour)
    {
        VoxelEditCursor cursor = m_cursorDataMap[node].m_primaryCursor;
        (Vector3 first, Vector3 last) = (m_secondaryCursor.GetSnappedWorldPosition(), cursor.GetSnappedWorldPosition());
        // Taken between voxel positions, so it follows the axes of the model however it is turned.
        // It is a distance, not a count: from 2 to 6 gives 4.
        Vector3 size = Vector3.Abs(VoxelAt(last) - VoxelAt(first));
        ShowBox(colour, (first + last) / 2, cursor.Transform.Rotation, size, k_padding);
    }

    public void ShowPreviewLine(BPNode node, Colour colour)
    {
        (Vector3 first, Vector3 last) = (m_secondaryCursor.GetSnappedWorldPosition(), m_cursorDataMap[node].m_primaryCursor.GetSnappedWorldPosition());
        // Two equal places have no direction to turn to, so nothing is drawn then. Otherwise the
        // preview box becomes a bar, 1 voxel wide and high, whose Z axis runs along the line:
        // voxels (0, 0, 0) and (3, 4, 0) give a length of 5.
        if (first != last)
            ShowBox(colour, (first + last) / 2, Rotation.LookRotation(first - last), new Vector3(1, 1, Vector3.Distance(VoxelAt(first), VoxelAt(last))), 0);
    }

    public void ShowPreviewSphere(BPNode node, Colour colour)
    {
        VoxelEditCursor cursor = m_cursorDataMap[node].m_primaryCursor;
        Vector3 middle = m_secondaryCursor.GetSnappedWorldPosition();
        m_previewSphere.SceneObject.SetActive(true);
        m_previewSphere.Transform.Rotation = cursor.Transform.Rotation;
        m_previewSphere.SetBoxColor(colour);
        // Unlike the size of the box, this distance is measured in the room, not in voxels.
        m_previewSphere.DrawWith(middle, Vector3.Distance(middle, cursor.GetSnappedWorldPosition()), EditedVolume!.VoxelSize, EditedVolume.Transform.WorldScale.X,
            k_padding);
    }

    public void ShowWarningMessage(string text, BPNode node) =>
        FloatingTextManager.Instance.OrNull()?.Display(text, FindPlaceBeforeModel(m_cursorDataMap[node].m_cursorHitPos));

    /// <summary>The place before the model that is seen where the point is, so that the model hides no part of what stands there.</summary>
    private Vector3 FindPlaceBeforeModel(Vector3 point)
    {
        const float gap = 0.9f, nearest = 0.2f;
        Vector3 eye = GameCamera.main.Transform.Position, way = point - eye;
        if (m_model?.Beacon.OrNull()?.WorldBounds is not { } box)
            return point;
        // With the box 2 away from the eye, words may stand up to 1.8 away: a point at 2.5 is
        // drawn in to 1.8 on the same line of sight, one at 1.5 stays. Close to the box the lower
        // limit of 0.2 holds, which also keeps the vector below from being zero when it is
        // normalised.
        float free = MathF.Max(Vector3.Distance(eye, box.ClosestPoint(eye)) * gap, nearest);
        return way.Length() > free ? eye + Vector3.Normalize(way) * free : point;
    }

    public void PlayCursorBeepSound(BPNode node) => m_cursorDataMap[node].m_primaryCursor.PlayBeepSound();

    /// <summary>
    /// The sound follows the deed of the tool, not its shape. Grabbing and copying have no deed and
    /// beep.
    /// </summary>
    public void PlayCursorOkSound(BPNode node)
    {
        BodyPartCursorData data = m_cursorDataMap[node];
        switch (m_tool.Deed)
        {
            case VoxelOperationType.PAINT_VOXEL or VoxelOperationType.ADJUST_COLOR:
                data.m_primaryCursor.PlayPaintSound(data.m_actionPressIntensity);
                break;
            case VoxelOperationType.REMOVE_VOXEL:
                data.m_primaryCursor.PlayRemoveSound();
                break;
            case VoxelOperationType.ADD_VOXEL:
                data.m_primaryCursor.PlaySculptSound();
                break;
            default:
                data.m_primaryCursor.PlayBeepSound();
                break;
        }
    }

    /// <summary>Sets the colour to draw with, opaque whatever its alpha.</summary>
    public void SetColor(Colour colour)
    {
        (m_currentColor, m_colourWanted) = (colour.WithAlpha(1), null);
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
        {
            data.m_primaryCursor.SetCursorColor(m_currentColor);
            // Two colours for the line, the first one fully transparent.
            data.m_cursorLine.SetColors(m_currentColor.WithAlpha(0), m_currentColor);
        }
    }

    /// <summary>Finds the colour that a hand points at. False, and says so, where there is no voxel.</summary>
    public bool GetColorSelectedByHand(BPNode hand, out Colour colour)
    {
        // What the caller gets along with false.
        colour = Colour.Black;
        if (!m_cursorDataMap.TryGetValue(hand, out BodyPartCursorData? data))
        {
            Log.Error($"How did we not contain {hand}");
            return false;
        }
        Vector3 place = data.m_primaryCursor.GetSnappedWorldPosition();
        // No edited model, no voxel and an inactive voxel all end here.
        if (EditedVolume?.GetVoxelAtWorldPosition(place) is not { Active: true } voxel)
        {
            FloatingTextManager.Instance.OrNull()?.Display("No color<br>At selected position", place);
            return false;
        }
        colour = Colour.FromBytes(voxel.Color.R, voxel.Color.G, voxel.Color.B);
        return true;
    }

    /// <summary>Where a ray meets the first set voxel; else the hit is the ray's end.</summary>
    /// <param name="exitIsHit">Leaving the model counts too.</param>
    /// <param name="startAfterEmpty">Set voxels count only behind an empty one.</param>
    public bool VoxelRaycast(Vector3 origin, Vector3 direction, float length, out Vector3 hit, bool exitIsHit, bool startAfterEmpty)
    {
        // Of length one, so that distances along the walk can be compared with length. A zero
        // direction leaves the end at the origin.
        direction = direction.NormalisedOrZero();
        hit = origin + direction * length;
        // Without a model, or while the voxels of its frame cannot be read yet, the ray meets
        // nothing.
        if (EditedVolume is not { } volume || volume.GetCurrentFrame() is not { IsVoxelDataReadyToRead: true } frame)
            return false;
        VoxelWalk walk = Walk(frame, origin, direction);
        bool isCounting = !startAfterEmpty, isInside = false;
        while (walk.MoveNext())
        {
            isInside = true;
            bool isSet = frame.GetActiveVoxelArray()![walk.Index].Active;
            // Opens the count at the first empty cell and never closes it again. With
            // startAfterEmpty, the cells set, set, empty, set give a hit in the fourth; without
            // it, in the first.
            isCounting |= !isSet;
            if (isSet && isCounting)
                return EndAt(walk.Distance, ref hit);
        }
        // Reached when the walk runs out of cells. A ray that met no cell at all has no exit to
        // report.
        return isInside && exitIsHit && EndAt(walk.Distance, ref hit);

        // Anything at or beyond length is a miss and leaves the hit at the ray's end. The end is
        // passed by ref since a local function cannot capture an out parameter.
        bool EndAt(float distance, ref Vector3 end)
        {
            if (distance >= length)
                return false;
            end = origin + direction * distance;
            return true;
        }
    }

    /// <summary>An edited model has no collider: pointers find its voxels here.</summary>
    public bool CustomRaycast(Vector3 origin, Vector3 direction, out CursorHit hit, float maxDistance, out int hitLayer)
    {
        (hit, hitLayer) = (default, 0);
        if (!VoxelRaycast(origin, direction, maxDistance, out Vector3 place, exitIsHit: false, startAfterEmpty: false))
            return false;
        // A hit implies an edited volume, so it is not null here.
        hit = new CursorHit(place, Vector3.UnitY, Vector3.Distance(place, origin), EditedVolume!.SceneObject);
        hitLayer = Layers.StaticObj;
        return true;
    }

    /// <summary>Walks through the cells of a frame along a ray in the room, where its distances are measured, too.</summary>
    internal static VoxelWalk Walk(Frame frame, Vector3 origin, Vector3 direction)
    {
        float size = frame.ParentVolume.VoxelSize;
        // Position and direction are both divided, and the direction is not normalised again, so
        // the walk's distances stay in units of the room. In an unscaled model with voxels of 0.1,
        // a direction of length 1 becomes 10 cells long, and 5 cells are a distance of 0.5.
        return new VoxelWalk(frame.Transform.ToLocalPoint(origin) / size, frame.Transform.ToLocalVector(direction) / size, frame.Size);
    }

    /// <summary>
    /// Box and line share this one preview, so showing one replaces the other. The size is in
    /// voxels; voxel size and world scale go along to convert it.
    /// </summary>
    private void ShowBox(Colour colour, Vector3 middle, Quaternion rotation, Vector3 size, float padding)
    {
        m_previewBox.SceneObject.SetActive(true);
        m_previewBox.Transform.Rotation = rotation;
        m_previewBox.SetBoxColor(colour);
        m_previewBox.DrawWith(middle, size.X, size.Y, size.Z, EditedVolume!.VoxelSize, EditedVolume.Transform.WorldScale.X, padding);
    }

    private Vector3 VoxelAt(Vector3 place) => EditedVolume!.GetVoxelPosition(place);
}
