/*
 * Passes the settings of the brush on to one BrushChoice, and carries its state over to the
 * operators and cursors of each hand. UseBrush is the step that does so: it hands over waiting
 * work, sets brush and scale on the operators that draw with a brush, then dresses the cursors to
 * suit the current tool. Other methods work out where a hand draws from, and how far the user's
 * own brush reaches, so that it can stand on a surface and stay in the model.
 */
using Brelun.VoxelEngine;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>The chosen brush, as others set it, and how operators and cursors take it over.</summary>
public sealed partial class VoxelEditorService
{
    /// <summary>
    /// The brush that the operators were given last. UseBrush compares it with the current one to
    /// notice a change.
    /// </summary>
    private VoxelBrushController? m_usedBrush;

    /// <summary>Made when it is first wanted: the inventory may load a brush before any edit.</summary>
    internal BrushChoice Brush => field ??= new BrushChoice(new BrushShelf(World, ServiceManager.Instance.SceneObject, m_emptyBrushPrefab));

    public VoxelBrushController GetCustomBrush() => Brush.Own;
    public bool IsUsingCustomBrush() => Brush.IsOwn;
    [Agreed]
    public int GetCurrentPointBrushSize() => Brush.Size;
    public void SetPointBrushSize(int size) => Brush.SetSize(size);
    [Agreed]
    public void SetCustomBrushScale(float scale) => Brush.SetOwnScale(scale);
    /// <summary>
    /// On by the user's choice or because the brush demands it; a brush that must stamp also rules
    /// out dynamic size, below.
    /// </summary>
    public bool GetStampModeEnabled() => Brush.Stamps || Brush.MustStamp;
    public bool IsStampModeForced() => Brush.MustStamp;
    public void SetStampModeEnabled(bool isOn) => Brush.SetStamps(isOn);
    public bool GetBrushDynamicSizeEnabled() => Brush.IsDynamic;
    public bool IsBrushDynamicSizeAllowed() => !Brush.MustStamp;
    public void SetBrushDynamicSizeEnabled(bool isOn) => Brush.SetIsDynamic(isOn);
    public bool GetIsGapFreeOperationsEnabled() => Brush.IsGapFree;
    public void SetAllowFreeBrushRotation(bool isAllowed) => Brush.SetTurnsFreely(isAllowed);
    public void SetBrushSnapEnabled(bool isEnabled) => Brush.SetSnaps(isEnabled);
    public bool GetBrushSnapEnabled() => Brush.Snaps;
    public void ChangeCustomBrushBlendMode(ColorBlendMode mode) => Brush.SetOwnBlendMode(mode);

    public void SetBrushType(bool useCustom)
    {
        if (useCustom)
            ApplyCustomBrush();
        else
            ApplyBrushSize();
    }

    /// <summary>The chosen one of the round ones draws again.</summary>
    public void ApplyBrushSize() => Brush.UseReady();
    public void ApplyCustomBrush() => Brush.UseOwn();

    /// <param name="referenceRotation">Of the brush, when the hand points along these directions.</param>
    public void SetCurrentBrushOrientation(Vector3 forward, Vector3 up, Quaternion referenceRotation) => Brush.SetOrientation(forward, up, referenceRotation);

    /// <summary>
    /// BrushLoaded runs even if there is no such save, so it tells that the attempt is over, not
    /// that it succeeded.
    /// </summary>
    public void LoadCustomBrushFromSave(string fileName)
    {
        PersistenceManager saves = PersistenceManager.Instance;
        if (saves.DataFileExists(fileName) && saves.LoadDataFromDisk(fileName) is { } save)
        {
            GetCustomBrush().Get<Persistence>()!.Load(save.persistentData, save.binaryDataRepository);
            // The blend mode is read after the load, so that the loaded brush decides: NONE marks
            // it as a copy with colours of its own.
            Brush.TakeOwnAsItLies(isCopy: GetCustomBrush().GetBlendMode() == ColorBlendMode.NONE);
        }
        BrushLoaded.Run();
    }

    /// <summary>
    /// False only where the player or the cursor of the hand is missing; then the results are
    /// identity and zero.
    /// </summary>
    public bool GetDrawCursorOriginAndRotation(BPNode bodyPart, out Quaternion rotation, out Vector3 origin)
    {
        (rotation, origin) = (Quaternion.Identity, Vector3.Zero);
        BPNode hand = BodyPartManager.Instance.GetPrimaryBodypart(bodyPart);
        if (m_localPlayer.OrNull()?.GetBodyPartCursor(hand) is not { } cursor)
            return false;
        // A finger cursor comes first. If it yields nothing, the pointer's own direction and
        // origin replace whatever that call left in the results.
        if (cursor.GetUsesFingerCursor() && BodyPartManager.Instance.GetCursorForHandDrawing(hand, out rotation, out origin))
            return true;
        (rotation, origin) = (Rotation.LookRotation(cursor.GetCursorDirection(), cursor.GetCursorUp()), cursor.GetCursorOrigin());
        return true;
    }

    /// <summary>Voxels from the middle of the user's own brush to its side that stands on a surface with this normal.</summary>
    internal int GetFootOfOwnBrush(Vector3 normal)
    {
        // Only adding with the user's own brush needs a foot; else the place itself is the one to
        // use.
        if (!Brush.IsOwn || m_tool is not { Deed: VoxelOperationType.ADD_VOXEL, Shape.UsesBrush: true })
            return 0;
        Vector3 size = Brush.Own.GetBrushSize().ToFloatVector();
        // Turns from the brush to the model; its inverse brings the normal, given in the model's
        // directions, to the axes of the brush.
        Quaternion turn = EditedVolume!.Transform.Rotation.Inverse() * m_cursorDataMap[BPNode.RightHand].m_brushModelRotation;
        Vector3 up = turn.Inverse().Rotate(normal);
        int axis = up.LongestAxis();
        int middle = (int)size[axis] / 2;
        // Cells below the middle if the axis points along the normal, else those above it. With 4
        // cells the middle is 2, so the foot is 2 one way and 1 the other; at a scale of 2 that
        // makes 4 and 2.
        return (int)MathF.Round((up[axis] > 0 ? middle : size[axis] - 1 - middle) * Brush.OwnScale);
    }

    /// <summary>Where all of the user's own brush is in the box: what reaches out of it is lost.</summary>
    internal Vector3 KeepOwnBrushInside(Vector3 place)
    {
        // Works in voxels of the model, so a model must be in edit, even if the brush is not the
        // user's own.
        Vector3 size = EditedVolume!.Size.ToVector();
        for (int axis = 0; axis < 3 && Brush.IsOwn; axis++)
        {
            Vector3 way = Axes.Along(axis, 1);
            float least = GetFootOfOwnBrush(way) + 0.5f, most = size[axis] - GetFootOfOwnBrush(-way) - 0.5f;
            // For an unturned brush of 5 cells at scale 1 in a model of 32, the place stays from
            // 2.5 to 29.5. A brush too large for an axis leaves the place as it is there;
            // Math.Clamp would throw if the limits were crossed.
            if (least <= most)
                place = place.With(axis, Math.Clamp(place[axis], least, most));
        }
        return place;
    }

    /// <summary>After a copy: its voxels keep their own colours, and it lies in the hand as it was seen.</summary>
    private void CopyIntoClipboardBrushProcessing(BPNode hand)
    {
        BodyPartCursorData data = m_cursorDataMap[hand];
        Quaternion model = EditedVolume!.Transform.Rotation;
        // The turn of the model as seen from the hand. The same model rotation serves as reference
        // in the next call, so both must use the same directions of the cursor.
        Brush.Own.SetBrushOrientation(Rotation.LookRotation(data.m_cursorDirection, data.m_cursorUp).Inverse() * model);
        Brush.SetOrientation(data.m_cursorDirection, data.m_cursorUp, model);
        Brush.SetOwnBlendMode(ColorBlendMode.NONE);
        Brush.TakeOwnAsItLies(isCopy: true);
    }

    /// <summary>
    /// The queue goes first, while m_usedBrush is still the brush it was filled with. A new scale
    /// alone does not hand it over.
    /// </summary>
    private void UseBrush()
    {
        // A queue knows one brush only.
        if (Brush.Current != m_usedBrush && m_opsQueue?.GetLength() > 0)
            HandQueueOver();
        m_usedBrush = Brush.Current;
        foreach (VoxelStandardOperator operation in BrushOperators)
        {
            operation.SetBrush(m_usedBrush);
            operation.SetBrushScale(Brush.Scale);
        }
        foreach (VoxelStandardOperator operation in FreeHandOperators)
        {
            operation.SetCanUseContinuously(!Brush.Stamps);
            operation.SetCursorScaleCanChangeWhileOperating(Brush.IsDynamic);
        }
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.m_primaryCursor.SetBlendMode(Brush.BlendMode);
        SetCursorProperties();
    }

    /// <summary>
    /// Depends on the tool as well as the brush. Free turning holds only for shapes that draw with
    /// the brush; the others show their own mesh, or the default one if they have none.
    /// </summary>
    private void SetCursorProperties()
    {
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
        {
            data.m_freeRotation = m_tool.Shape.UsesBrush && Brush.TurnsFreely;
            if (m_tool.Shape.UsesBrush)
                data.m_primaryCursor.SetBrush(Brush.Current, offsetEvenSizes: true);
            else if (m_tool.Shape.Cursor is { } mesh)
                data.m_primaryCursor.SetCursorMesh(mesh, Vector3.Zero);
            else
                data.m_primaryCursor.SetToDefaultMesh();
        }
    }
}
