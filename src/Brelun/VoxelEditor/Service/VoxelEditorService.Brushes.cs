using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>Ten round brushes, and one of the user's own, which may be too large for some ways of drawing.</summary>
public sealed partial class VoxelEditorService
{
    private const string k_shippedBrushes = "RuntimeAssets/dat/PointBrushes/";
    private const int k_totalPointBrushes = 10, k_firstCustomSize = 5;

    /// <summary>In set voxels. Larger ones are stamped once a press, and leave gaps.</summary>
    private const int k_maxBrushSizeForFreeformPaint = 50_000, k_maxBrushSizeForGapFreePaint = 15_000;

    /// <summary>Of the home of the user's own brush.</summary>
    private const float k_unseen = 1e-4f;

    private readonly VoxelBrushController?[] m_brushes = new VoxelBrushController?[k_totalPointBrushes];
    private VoxelBrushController m_customBrush = null!;
    private VoxelBrushController? m_currentBrush;
    private int m_pointBrushSize = 1;
    private float m_customBrushScale = 1;
    private bool m_usingCustomBrush;
    private bool m_allowBrushFreeRotation;
    private bool m_brushDynamicSizeEnabled;
    private bool m_brushStampModeEnabled;
    private bool m_customBrushTooLarge;
    private bool m_gapFreeOperationsEnabled = true;

    public int GetCurrentPointBrushSize() => m_pointBrushSize;
    public bool IsUsingCustomBrush() => m_usingCustomBrush;
    public bool GetStampModeEnabled() => m_brushStampModeEnabled || IsStampModeForced();
    public bool IsStampModeForced() => m_usingCustomBrush && m_customBrushTooLarge;
    public bool GetBrushDynamicSizeEnabled() => m_brushDynamicSizeEnabled;
    public bool IsBrushDynamicSizeAllowed() => !IsStampModeForced();
    public bool GetIsGapFreeOperationsEnabled() => !m_usingCustomBrush || m_gapFreeOperationsEnabled;
    public void SetAllowFreeBrushRotation(bool isAllowed) => m_allowBrushFreeRotation = isAllowed;

    /// <summary>Voxels from the middle of the user's own brush to its side that stands on a surface with this normal.</summary>
    internal int GetFootOfOwnBrush(Vector3 normal)
    {
        if (!m_usingCustomBrush || m_editMode is not (EditMode.ADD or EditMode.LINE_ADD))
            return 0;
        Vector3 size = m_customBrush.GetBrushSize().ToFloatVector();
        Quaternion turn = m_myVolume!.Transform.Rotation.Inverse() * m_cursorDataMap[BPNode.RightHand].m_brushModelRotation;
        Vector3 up = turn.Inverse().Rotate(normal), part = Vector3.Abs(up);
        int axis = part.X >= part.Y && part.X >= part.Z ? 0 : part.Y >= part.Z ? 1 : 2;
        int middle = (int)size[axis] / 2;
        return (int)MathF.Round((up[axis] > 0 ? middle : size[axis] - 1 - middle) * m_customBrushScale);
    }

    public VoxelBrushController GetCustomBrush()
    {
        LoadBrushesOnDemand();
        return m_customBrush;
    }

    public void SetPointBrushSize(int size)
    {
        size = Math.Clamp(size, 1, k_totalPointBrushes);
        if (size == m_pointBrushSize)
            return;
        m_pointBrushSize = size;
        ApplyBrushSize();
    }

    internal void ChangeBrushSize(int steps) => m_editWindow.ChangeBrushSize(steps);

    public void ApplyBrushSize()
    {
        SetUsingCustomBrush(false);
        ApplyBrush(m_brushes[m_pointBrushSize - 1]);
        m_editWindow.UpdatePointBrushSize();
    }

    public void SetBrushType(bool useCustom)
    {
        if (!useCustom)
        {
            ApplyBrushSize();
            return;
        }
        SetUsingCustomBrush(true);
        if (m_usingCustomBrush)
            ApplyBrush(m_customBrush);
    }

    /// <summary>A point brush ends stamp mode, one that is too large begins it.</summary>
    public void SetUsingCustomBrush(bool isUsing)
    {
        if (isUsing && !m_customBrush.IsReady())
        {
            Log.Warning("we were set to use clipboard brush but we didn't have one!");
            isUsing = false;
        }
        m_usingCustomBrush = isUsing;
        SetStampModeEnabled(isUsing && (m_brushStampModeEnabled || m_customBrushTooLarge));
    }

    public void SetCustomBrushScale(float scale)
    {
        m_customBrushScale = scale;
        foreach (VoxelStandardOperator operation in BrushOperators)
            operation.SetBrushScale(scale);
    }

    /// <summary>Each press stamps once.</summary>
    public void SetStampModeEnabled(bool isOn)
    {
        m_brushStampModeEnabled = isOn;
        foreach (VoxelStandardOperator operation in FreeHandOperators)
            operation.SetCanUseContinuously(!isOn);
        if (isOn && m_brushDynamicSizeEnabled)
            SetBrushDynamicSizeEnabled(false);
        m_editWindow.BrushModeOptionsChanged();
    }

    /// <summary>The brush grows with the pressure.</summary>
    public void SetBrushDynamicSizeEnabled(bool isOn)
    {
        m_brushDynamicSizeEnabled = isOn;
        foreach (VoxelStandardOperator operation in FreeHandOperators)
            operation.SetCursorScaleCanChangeWhileOperating(isOn);
        if (isOn && m_brushStampModeEnabled)
            SetStampModeEnabled(false);
    }

    public void ChangeCustomBrushBlendMode(ColorBlendMode mode)
    {
        m_customBrush.SetBlendMode(mode);
        if (m_currentBrush == m_customBrush)
            CurrentBrushBlendModeChanged();
    }

    public void LoadCustomBrushFromSave(string fileName)
    {
        PersistenceManager saves = PersistenceManager.Instance;
        if (saves.DataFileExists(fileName) && saves.LoadDataFromDisk(fileName) is { } save)
            GetCustomBrush().Get<Persistence>()!.Load(save.persistentData, save.binaryDataRepository);
        if (!m_isSetUp)
            return;
        m_editWindow.HandleBrushInventoryPanelDone();
        m_editWindow.LoadCustomBrushGrabOrientation();
    }

    /// <summary>After a copy: its voxels keep their own colours, and it lies in the hand as it was seen.</summary>
    private void TakeCopiedBrush(BPNode hand)
    {
        BodyPartCursorData data = m_cursorDataMap[hand];
        Quaternion model = m_myVolume!.Transform.Rotation;
        m_customBrush.SetBrushOrientation(Rotation.LookRotation(data.m_cursorDirection, data.m_cursorUp).Inverse() * model);
        SetCurrentBrushOrientation(data.m_cursorDirection, data.m_cursorUp, model);
        ChangeCustomBrushBlendMode(ColorBlendMode.NONE);
    }

    private void ApplyBrush(VoxelBrushController? brush)
    {
        if (brush != m_currentBrush && m_opsQueue?.GetLength() > 0)
            HandQueueOver();
        m_currentBrush = brush;
        foreach (VoxelStandardOperator operation in BrushOperators)
            operation.SetBrush(brush);
        SetCurrentCursorMesh(m_editWindow.GetPreviewBrushCursor(), offsetEvenSizes: false);
        m_editWindow.PreviewCursorChanged();
        CurrentBrushBlendModeChanged();
        SetCursorProperties();
    }

    private void CurrentBrushBlendModeChanged()
    {
        ColorBlendMode mode = m_currentBrush.OrNull()?.GetBlendMode() ?? ColorBlendMode.MULTIPLY;
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.m_primaryCursor.SetBlendMode(mode);
        m_editWindow.GetPreviewBrushCursor().SetBlendMode(mode);
        m_editWindow.SetBrushBlendModeVisual(mode);
    }

    private void SetCursorProperties()
    {
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
        {
            bool usesBrush = m_editMode is EditMode.ADD or EditMode.REMOVE or EditMode.PAINT_VOXEL or EditMode.LINE_ADD or EditMode.LINE_REMOVE or EditMode.LINE_PAINT or EditMode.ADJUST_COLORS;
            data.m_freeRotation = usesBrush && m_allowBrushFreeRotation;
            if (usesBrush)
                SetCurrentCursorMesh(data.m_primaryCursor, offsetEvenSizes: true);
            else if (m_editMode is EditMode.SPHERE_ADD or EditMode.SPHERE_REMOVE or EditMode.SPHERE_PAINT)
                data.m_primaryCursor.SetCursorMesh(Primitives.Sphere, Vector3.Zero);
            else
                data.m_primaryCursor.SetToDefaultMesh();
        }
    }

    /// <param name="offsetEvenSizes">Even brushes have no middle voxel: half a voxel aside they lie in the grid like odd ones.</param>
    private void SetCurrentCursorMesh(VoxelEditCursor cursor, bool offsetEvenSizes)
    {
        if (m_currentBrush.OrNull() is not { } brush)
        {
            Log.Error("current brush was null!");
            return;
        }
        if (brush.GetVoxelVolume().GetCurrentFrame().GetMeshFromChunks() is not { } mesh)
        {
            cursor.SetToDefaultMesh();
            return;
        }
        Vector3 size = brush.GetBrushSize().ToFloatVector(), offset = size / -2;
        for (int axis = 0; axis < 3; axis++)
            if (offsetEvenSizes && size[axis] % 2 == 0)
                offset[axis] -= (1 - cursor.CursorScale) / 2;
        cursor.SetCursorMesh(mesh, offset);
    }

    /// <summary>A new own brush is there, or it is being changed.</summary>
    private void OnCustomBrushReadyStateChanged()
    {
        if (!m_isSetUp)
            return;
        bool isReady = m_customBrush.IsReady() && m_customBrush.GetActiveVoxelCount() > 0;
        CalculateCustomBrushRestrictions();
        m_editWindow.SetCustomBrushAvailable(isReady);
        if (isReady && m_usingCustomBrush)
            ApplyBrush(m_customBrush);
    }

    private void CalculateCustomBrushRestrictions()
    {
        if (!m_customBrush.IsReady() || !m_myVolume.IsAlive())
            return;
        int count = m_customBrush.GetActiveVoxelCount();
        if (VolumeIs2D())
            count = 2 * count / 3;
        m_customBrushTooLarge = count > k_maxBrushSizeForFreeformPaint;
        m_gapFreeOperationsEnabled = count < k_maxBrushSizeForGapFreePaint;
        if (m_usingCustomBrush && m_customBrushTooLarge != m_brushStampModeEnabled)
            SetStampModeEnabled(m_customBrushTooLarge);
    }

    private void LoadBrushesOnDemand()
    {
        if (m_customBrush.IsAlive())
            return;
        // Their meshes are wanted, not their looks: they are made, and then hidden together.
        SceneObject home = World.CreateObject("Brushes", ServiceManager.Instance.SceneObject);
        for (int i = 0; i < k_totalPointBrushes; i++)
            m_brushes[i] = LoadBrush(home, $"Brush__{i + 1}", $"{i + 1:00}", i + 1);
        home.SetActive(false);
        // The inventory keeps nothing that sleeps: so this one is awake, and too small to be seen.
        SceneObject ownHome = World.CreateObject("Own brush", ServiceManager.Instance.SceneObject);
        ownHome.Transform.LocalScale = new Vector3(k_unseen);
        m_customBrush = LoadBrush(ownHome, "CustomBrush", "custom", k_firstCustomSize);
        m_customBrush.AddStatusChangedObserver(OnCustomBrushReadyStateChanged);
    }

    /// <param name="size">Where nothing was shipped it is made here.</param>
    private VoxelBrushController LoadBrush(SceneObject home, string name, string file, int size)
    {
        SceneObject made = World.Instantiate(m_emptyBrushPrefab, home);
        made.Name = name;
        var brush = made.Get<VoxelBrushController>()!;
        RoundBrush.Fill(brush.GetVoxelVolume(), size);
        brush.GetVoxelVolume().ForceCompleteAndBeReady();
        if (FileStorageManager.Instance.LoadFromResources<DataSave>(k_shippedBrushes + file, isOptional: true) is { } save)
            made.Get<Persistence>()!.Load(save.persistentData, save.binaryDataRepository);
        return brush;
    }
}
