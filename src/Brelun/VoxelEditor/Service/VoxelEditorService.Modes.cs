/*
 * Switches the tool for both hands at once. SwitchEditMode stores the tool, updates the titles of
 * the hand menus, and then gives each hand its tracker settings, operator and cursor for the mode.
 * The methods without parameters below it each stand for one mode and lead there.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    public void SwitchEditMode(EditMode mode)
    {
        // A number cast to EditMode can lie outside the enum and would index m_operators wrongly.
        // The present tool and an awaited colour then stay.
        if (!Enum.IsDefined(mode))
        {
            Log.Error("invalid edit mode");
            return;
        }
        (m_tool, m_colourWanted) = (EditTool.Of(mode), null);
        m_handUIRight.SetTitle(m_tool.Title);
        m_handUILeft.SetTitle(m_tool.Title);
        foreach ((BPNode node, BodyPartCursorData data) in m_cursorDataMap)
        {
            if (EditedVolume is not null && BeaconTrackerManager.Instance.FindTracker(node) is BeaconTrackerEditWithBeaconLock tracker)
                SetTrackerToMode(tracker);
            // Cancelled while it is still the current one; after the swap CancelAllOperators would
            // no longer reach it.
            data.m_currentOperator.CancelOperation();
            // The mode's number is the index, so the order of m_operators must follow the values
            // of EditMode.
            data.m_currentOperator = data.m_operators[(int)mode];
            data.m_primaryCursor.SetEditMode(mode);
        }
        SetCursorProperties();
    }

    [Agreed] public void SetToGrabMode() => SwitchEditMode(EditMode.GRAB);
    [Agreed] public void SetToAddMode() => SwitchEditMode(EditMode.ADD);
    [Agreed] public void SetToRemoveMode() => SwitchEditMode(EditMode.REMOVE);
    [Agreed] public void SetToPaintVoxelMode() => SwitchEditMode(EditMode.PAINT_VOXEL);
    [Agreed] public void SetToBoxAddMode() => SwitchEditMode(EditMode.BOX_ADD);
    [Agreed] public void SetToBoxRemoveMode() => SwitchEditMode(EditMode.BOX_REMOVE);
    [Agreed] public void SetToBoxPaintMode() => SwitchEditMode(EditMode.BOX_PAINT);
    [Agreed] public void SetToLineAddMode() => SwitchEditMode(EditMode.LINE_ADD);
    [Agreed] public void SetToLineRemoveMode() => SwitchEditMode(EditMode.LINE_REMOVE);
    [Agreed] public void SetToLinePaintMode() => SwitchEditMode(EditMode.LINE_PAINT);
    [Agreed] public void SetToSphereAddMode() => SwitchEditMode(EditMode.SPHERE_ADD);
    [Agreed] public void SetToSphereRemoveMode() => SwitchEditMode(EditMode.SPHERE_REMOVE);
    [Agreed] public void SetToSpherePaintMode() => SwitchEditMode(EditMode.SPHERE_PAINT);
    [Agreed] public void SetToCopyMode() => SwitchEditMode(EditMode.COPY);
    [Agreed] public void SetToAdjustColorsMode() => SwitchEditMode(EditMode.ADJUST_COLORS);

    /// <summary>
    /// Reads m_tool, which must therefore be set before the trackers are.
    /// </summary>
    private void SetTrackerToMode(BeaconTrackerEdit tracker)
    {
        tracker.SetSelectCanBeUsedToGrab(m_tool.Mode == EditMode.GRAB);
        // While it is drawn in, a second box around the model would be in the way.
        tracker.SetPerformHighlight(m_tool.Mode == EditMode.GRAB);
    }
}
