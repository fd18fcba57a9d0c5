namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    /// <summary>What one hand, or the gaze, draws with: its cursor, its line and an operator for each mode.</summary>
    internal sealed class BodyPartCursorData
    {
        /// <summary>Its tracker follows it.</summary>
        internal bool m_isActive;

        /// <summary>Another one is operating, or nothing is edited.</summary>
        internal bool m_isSuspended;

        internal bool m_isTransforming;
        internal bool m_isOperating;
        internal bool m_cursorOnUI;
        internal bool m_actionActive;
        internal float m_actionPressIntensity;
        internal bool m_isPointingAtVolume;

        /// <summary>The brush lies where the mouse is: no need to guess what the hand means.</summary>
        internal bool m_isLedByMouse;

        /// <summary>The brush turns with the hand.</summary>
        internal bool m_freeRotation;

        internal required VoxelEditCursor m_primaryCursor;
        internal required LaserLine m_cursorLine;
        internal Vector3 m_cursorHitPos;

        /// <summary>Where its line begins: not always where the drawing ray does.</summary>
        internal Vector3 m_handPosition;

        internal Vector3 m_cursorOrigin, m_cursorDirection, m_cursorUp = Vector3.UnitY;
        internal Quaternion m_brushModelRotation = Quaternion.Identity;
        internal BPInputType m_inputType = BPInputType.Hand;
        internal float m_brushDistanceForDrawing = 0.1f;
        internal Vector3 m_lastRawPositionWhenSnapped, m_lastSnappedPosition;

        /// <summary>Since the cursor left the interface or the model, which it may do by accident.</summary>
        internal readonly Cooldown m_cooldownFromUI = new();

        internal VoxelOperatorBase m_currentOperator = null!;

        /// <summary>The operators by mode.</summary>
        internal required VoxelOperatorBase[] m_operators;

        internal bool CanOperate() => m_isActive && !m_isSuspended && !m_isTransforming;

        internal void SetActive(bool isActive)
        {
            m_isActive = isActive;
            SetCursorVisibility();
        }

        internal void SetSuspended(bool isSuspended)
        {
            m_isSuspended = isSuspended;
            SetCursorVisibility();
        }

        internal void SetIsTransforming(bool isTransforming)
        {
            m_isTransforming = isTransforming;
            SetCursorVisibility();
        }

        internal void SetIsOperating(bool isOperating)
        {
            m_isOperating = isOperating;
            SetCursorVisibility();
        }

        internal void SetActionPressIntensity(float intensity)
        {
            m_actionPressIntensity = intensity;
            m_currentOperator.ActionPressIntensity(intensity);
        }

        private void SetCursorVisibility()
        {
            m_primaryCursor.SceneObject.SetActive(CanOperate());
            m_cursorLine.SetActive(CanOperate() && !m_isOperating);
        }
    }

    private BodyPartCursorData BuildBodyPart(BPNode node)
    {
        var cursor = MakeCursor($"Edit Cursor {node}", hasGuides: true);
        var line = World.Instantiate(m_cursorLinePrefab, SceneObject).Get<LaserLine>()!;
        line.SceneObject.Name = $"Cursor line {node}";
        line.SetWidth(k_cursorLineWidth);
        line.SetActive(false);
        VoxelOperatorBase[] operators = [.. EditTool.ByMode.Select(tool => tool.Shape.MakeOperator(this, node, tool.Deed is { } deed ? m_operations[(int)deed] : null))];
        return new BodyPartCursorData { m_primaryCursor = cursor, m_cursorLine = line, m_operators = operators, m_currentOperator = operators[(int)m_tool.Mode] };
    }

    private VoxelEditCursor MakeCursor(string name, bool hasGuides)
    {
        var cursor = World.Instantiate(m_cursorPrefab, SceneObject).Get<VoxelEditCursor>()!;
        cursor.SceneObject.Name = name;
        cursor.SetController(this);
        cursor.SetRaycastStatus(hasGuides);
        cursor.SceneObject.SetActive(false);
        return cursor;
    }

    /// <summary>The operators that draw with the chosen brush.</summary>
    private IEnumerable<VoxelStandardOperator> BrushOperators => m_cursorDataMap.Values.SelectMany(data =>
        EditTool.ByMode.Where(tool => tool.Shape.UsesBrush).Select(tool => (VoxelStandardOperator)data.m_operators[(int)tool.Mode]));

    private IEnumerable<VoxelFreeHandOperator> FreeHandOperators => m_cursorDataMap.Values.SelectMany(data => data.m_operators.OfType<VoxelFreeHandOperator>());
}
