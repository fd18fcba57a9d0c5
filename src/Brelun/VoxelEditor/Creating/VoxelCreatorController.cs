/*
 * Takes the user from a resizable box in the room to a finished voxel model or painting. OnCreated
 * builds the box, its arrows and the panel; OnServiceBegin then configures the panel, places the
 * box and shows it, and ConfigChanged refits it to the panel's values. SpawnVoxelVolume spawns and
 * fills the volume, after which WaitForReadyAndFinish polls until it is ready and hands it to
 * ServiceManager. In between, m_spawnedModel marks the volume as unfinished, so that OnDestroyed
 * can despawn it.
 */
using Brelun.VoxelEngine;
using static Brelun.Services.ServiceManager;

namespace Brelun.VoxelEditor;

/// <summary>Lets the user choose the size of a new model or painting on a box in the room, and makes it.</summary>
public sealed partial class VoxelCreatorController : Component, I_ServiceCreateNewItemApplication, I_BeaconTrackerListener
{
    /// <summary>
    /// Metres per voxel at scale 1: 45 voxels of a model make 0.45 m, and 256 of a painting make
    /// 0.256 m.
    /// </summary>
    private const float k_default3DVoxelSize = 0.01f, k_default2DVoxelSize = 0.001f;

    private const int k_unlit = 2;
    private const float k_checkAgainAfter = 0.1f;

    internal static readonly VoxelGrid s_max3DSize = new(90, 90, 90), s_default3DSize = new(45, 45, 45), s_max2DSize = new(512, 512, 1),
        s_default2DSize = new(256, 256, 1);

    private VoxelEditorCreatePanel m_controlPanel = null!;
    private VoxelPrintEnclosure m_printBed = null!;

    /// <summary>Along the edges from the box's corner.</summary>
    private UIArrow[] m_arrows = [];
    private SceneObject? m_spawnedModel;
    private bool m_startIn2D, m_isMade;
    private float m_shownScale = 1;

    /// <summary>By a hand: so it stays where it is.</summary>
    private bool m_wasMoved;

    private static float ScaleOf(Interactible? interactible) => interactible?.m_currentScale ?? 1;

    private float Scale => ScaleOf(Get<Interactible>());

    /// <summary>Of the box in the room.</summary>
    private Vector3 Size => m_controlPanel.GetSize().ToVector() * (m_controlPanel.GetVoxelSize() * Scale);

    public void OnServiceBegin(object? serviceParameter)
    {
        // Only the int 1 starts a painting; null or anything else starts a model. Place reads this
        // flag, and its size comes from the panel, so both are set before it.
        m_startIn2D = serviceParameter is 1;
        m_controlPanel.ConfigureValues(k_default3DVoxelSize, k_default2DVoxelSize, m_startIn2D);
        Place(Size);
        // Shown after Place: while the bed is inactive, ConfigChanged resizes the box but doesn't
        // look for another place.
        m_printBed.SceneObject.SetActive(true);
        if (CloseLook.AtDesk is null)
            MainMenuManager.Instance.KeepInSight(SceneObject);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        BeaconTrackerManager.Instance.ShowEditModeCHUI();
    }

    public SceneObject GetControlPanel() => m_controlPanel.SceneObject;

    public IReadOnlyList<Interactible> GetInteractiblesToTrack() =>
        [.. new[] { Get<Interactible>(), m_controlPanel.SceneObject.GetBelow<InteractibleWindowDragHandle>(inactiveToo: true) }.OfType<Interactible>()];

    void I_BeaconTrackerListener.InterfaceTransformingBeacon(bool isBeingTransformed, BPNode bodyPart)
    {
        if (BeaconTrackerManager.Instance.GetTrackedBeacon(bodyPart)?.GetOwner() == SceneObject)
        {
            // Set before ConfigChanged, which would otherwise move the box out of the user's hand
            // when it touches something.
            m_wasMoved = true;
            SetModelScaleText();
            ConfigChanged();
        }
    }

    public void ClosePressed() => ServiceManager.Instance.CreateNewItemCancelled();
    public void SetModelScaleText() => m_controlPanel.SetModelScaleText(Scale);

    /// <summary>The box follows the panel. Before it closes round a thing, it goes where there is room.</summary>
    public void ConfigChanged()
    {
        Vector3 box = Size;
        // The position is the box's corner. It is also passed as the fallback, so a box that finds
        // no free spot in the air stays where it is.
        if (m_printBed.SceneObject.IsActive && !m_wasMoved && !IsFreeAt(Transform.Position, box))
            Place(box, Transform.Position);
        // The origin is a corner, so the bounds are centred at half the size. The scale is already
        // in the box.
        Get<Interactible>()?.SetBeaconCustomBounds(Bounds.FromSize(box / 2, box));
        ShowBox(m_controlPanel.GetSize(), m_controlPanel.GetVoxelSize());
    }

    private void ShowBox(VoxelGrid size, float voxel)
    {
        // Remembered so that OnFrame redraws only after the scale has changed again.
        m_shownScale = Scale;
        m_printBed.SetPrintParameters(voxel, size.X, size.Y, size.Z, Vector3.Zero, Scale);
        // The arrows are indexed like X, Y and Z, so their order in OnCreated must stay width,
        // height, length.
        for (int axis = 0; axis < 3; axis++)
            m_arrows[axis].SetLength(size.ToVector()[axis] * voxel * Scale);
    }

    /// <summary>That of the brush that the user copied or loaded, if there is one.</summary>
    public VoxelGrid? GetCustomBrushSize()
    {
        if (ServiceManager.Instance.GetServiceById(SERVICE_IDS.VOXEL_EDIT) is VoxelEditorService service && service.GetCustomBrush() is { } brush && brush.IsReady())
            return brush.GetVoxelVolume().Size;
        Log.Info("I didn't have a custom brush!");
        return null;
    }

    public void SpawnVoxelVolume()
    {
        // A second press while the first volume is still awaited does nothing.
        if (m_spawnedModel.IsAlive())
            return;
        VoxelGrid size = m_controlPanel.GetSize();
        float voxel = m_controlPanel.GetVoxelSize();
        // The volume is spawned at the box's middle because Fill moves its pivot there. Size
        // includes the scale, although the volume itself is scaled only once it is ready.
        Vector3 middle = Transform.LocalPosition + Transform.LocalRotation.Rotate(Size / 2);
        SceneObject? made = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, middle, Transform.LocalRotation,
            GameManager.Instance.GetStage()!.GetNetworkViewId());
        if (made?.Get<VoxelVolumeController>() is not { } controller)
        {
            Log.Error($"Couldn't spawn empty voxel volume. id: {(int)InternalItems.VoxelVolume}");
            ServiceManager.Instance.CreateNewItemCancelled();
            return;
        }
        m_spawnedModel = made;
        made.Name = "Voxel Volume";
        Fill(controller, size, voxel);
        m_controlPanel.SetIsCreating();
        After(k_checkAgainAfter, WaitForReadyAndFinish);
    }

    protected override void OnCreated()
    {
        // The bed comes first, since MakeArrow puts the arrows below it; they are hidden and shown
        // with it.
        m_printBed = World.Instantiate(VoxelPrintEnclosure.Template, SceneObject).Get<VoxelPrintEnclosure>()!;
        m_printBed.SceneObject.SetActive(false);
        m_arrows = [MakeArrow("Width", Vector3.UnitX), MakeArrow("Height", Vector3.UnitY), MakeArrow("Length", Vector3.UnitZ)];
        m_controlPanel = World.Instantiate(VoxelEditorCreatePanel.Template, SceneObject).Get<VoxelEditorCreatePanel>()!;
        m_controlPanel.SetOwner(this);
    }

    protected override void OnStart() => CloseLook.AtDesk?.GoTo(Get<Interactible>()!.GetBeacon()!.GetCollider());

    /// <summary>Shows the new size when a hand has scaled the box.</summary>
    protected override void OnFrame()
    {
        if (Scale == m_shownScale)
            return;
        SetModelScaleText();
        ShowBox(m_controlPanel.GetSize(), m_controlPanel.GetVoxelSize());
    }

    /// <summary>Closed while the model was not ready yet: nobody wants it.</summary>
    protected override void OnDestroyed()
    {
        // A finished model is not touched here, as WaitForReadyAndFinish clears the field before
        // handing it over.
        if (m_spawnedModel.IsAlive())
            m_spawnedModel.Get<Interactible>()?.DespawnRequest();
        if (!m_isMade)
            CloseLook.AtDesk?.GoBack();
    }

    /// <summary>
    /// Sets up the new volume before marking it as initialized. A painting starts with all voxels
    /// set, unlit and with a plain box for collisions, and its chunks are fully created. A model
    /// starts empty, so its chunks are only allocated.
    /// </summary>
    private void Fill(VoxelVolumeController controller, VoxelGrid size, float voxel)
    {
        VoxelVolume volume = controller.GetVoxelVolume();
        bool is2D = !m_controlPanel.Is3DModel();
        volume.VoxelSize = voxel;
        volume.UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData: true);
        if (is2D)
        {
            volume.SelfShadingIntensity = 0;
            volume.MeshingMode = MeshingMode.Marching;
            volume.m_collisionMode = CollisionMode.BasicBox;
            controller.ChangeMaterial(k_unlit);
        }
        controller.SetMaxChunkSize(is2D ? controller.GetDefault2DMaxChunkSize() : controller.GetDefaultMaxChunkSize());
        volume.GenerateBasic(is2D ? FillMode.AllVoxels : FillMode.None);
        volume.PutPivotInMiddle();
        volume.CreateChunks(onlyAllocate: !is2D);
        volume.MarkAsInitialized();
        controller.SetIs2DVoxel(is2D);
    }

    private void WaitForReadyAndFinish()
    {
        // The volume vanished while it was awaited, so this ends as if the user had closed the
        // panel.
        if (m_spawnedModel.OrNull()?.Get<VoxelVolumeController>() is not { } model)
        {
            ClosePressed();
            return;
        }
        if (!model.IsReady)
        {
            // Asks again until the volume is ready or gone; there is no limit on the number of
            // tries.
            After(k_checkAgainAfter, WaitForReadyAndFinish);
            return;
        }
        // Fill used the unscaled voxel size, so the box's scale is passed on here: 45 voxels of
        // 0.01 at scale 2 end 0.9 m wide.
        if (Scale != 1)
            model.Get<Interactible>()!.LocalScaleTo(Scale);
        // True only for a model that no hand has moved and that has a bottom corner off the table.
        // It needs the box's own position, not the model's.
        model.HangsByChance = !m_wasMoved && !m_startIn2D && !StandsOnTable(Size);
        // Both are set before the handover: should that call destroy this component, OnDestroyed
        // must neither despawn the model nor send the close look back.
        m_spawnedModel = null;
        m_isMade = true;
        ServiceManager.Instance.CreateNewItemCompleted(model.SceneObject);
    }
}
