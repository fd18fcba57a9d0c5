namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    public void SwitchEditMode(EditMode mode)
    {
        if (!Enum.IsDefined(mode))
        {
            Log.Error("invalid edit mode");
            return;
        }
        (m_editMode, m_colourWanted) = (mode, null);
        m_handUIRight.SetTitle(s_titles[(int)mode]);
        m_handUILeft.SetTitle(s_titles[(int)mode]);
        foreach ((BPNode node, BodyPartCursorData data) in m_cursorDataMap)
        {
            if (m_myVolume.IsAlive() && BeaconTrackerManager.Instance.FindTracker(node) is BeaconTrackerEditWithBeaconLock tracker)
                SetTrackerToMode(tracker);
            data.m_currentOperator.CancelOperation();
            data.m_currentOperator = data.m_operators[(int)mode];
            data.m_primaryCursor.SetEditMode(mode);
        }
        ShapeCursors();
    }

    private void SetTrackerToMode(BeaconTrackerEdit tracker)
    {
        tracker.SetSelectCanBeUsedToGrab(m_editMode == EditMode.GRAB);
        // While it is drawn in, a second box around the model would be in the way.
        tracker.SetPerformHighlight(m_editMode == EditMode.GRAB);
    }
}
