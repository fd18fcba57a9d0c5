using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>What begins and ends with the edit of a model.</summary>
public sealed partial class VoxelEditorService
{
    private readonly MouseBrush m_mouse;

    /// <summary>The model that is edited. Null while there is none.</summary>
    private EditedModel? m_model;

    public VoxelEditorService() => m_mouse = new MouseBrush(this);

    internal bool IsDrawnByMouse => m_mouse.IsInUse;

    internal VoxelVolume? EditedVolume => m_model?.Volume.OrNull();

    internal ListenerList EditBegan { get; } = new();
    internal ListenerList EditEnded { get; } = new();

    /// <summary>Its voxels, or its size.</summary>
    internal ListenerList ModelChanged { get; } = new();

    /// <summary>A brush came from the inventory, or could not.</summary>
    internal ListenerList BrushLoaded { get; } = new();

    private void StartEditingVolume(VoxelVolumeController controller, bool isNewItem)
    {
        if (controller == m_model?.Controller)
            return;
        StopEditingVolume();
        m_model = new EditedModel(controller);
        m_mouse.Begin();
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
        {
            data.SetSuspended(false);
            data.m_actionActive = false;
        }
        // It is larger than the menu, whose place may lie half out of view.
        MainMenuManager.Instance.KeepInSight(controller.SceneObject);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        m_mouse.LookClosely();
        if (VolumeIs2D() && isNewItem)
            SetBrushSnapEnabled(false);
        Brush.SetModel(VolumeIs2D());
        EditBegan.Run();
        CancelAllOperators();
    }

    private void StopEditingVolume()
    {
        if (m_model is { } model)
        {
            if (IsScanning())
                StopScanning();
            m_mouse.End();
            CancelAllOperators();
            ClearPendingOps();
            m_model = null;
            model.End();
            EditEnded.Run();
            m_localPlayer.OrNull()?.StopShowingUI(m_editWindow.SceneObject);
        }
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.SetSuspended(true);
        HideSecondaryCursor();
    }

    /// <summary>Goes on with the edit. False when it is over.</summary>
    private bool KeepEditing(EditedModel model)
    {
        if (model.Controller.IsAlive() && !model.Controller.IsEditedByAnother)
        {
            model.KeepStill();
            return true;
        }
        if (model.Controller.IsAlive())
            FloatingTextManager.Instance.Display("Somebody else<br>edits this model");
        QuitServiceRequest();
        return false;
    }
}
