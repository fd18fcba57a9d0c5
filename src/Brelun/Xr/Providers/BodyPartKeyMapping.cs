using static Brelun.Xr.AbstractInputController;

namespace Brelun.Xr;

/// <summary>What the controls of one tracked node do, and how its pointer and hand menu sit on it.</summary>
public sealed record BodyPartKeyMapping
{
    /// <summary>The keys of slots that the device does not drive.</summary>
    public static readonly BodyPartKeyMapping None = new();

    public BPNode bodypart { get; init; } = BPNode.None;

    /// <summary>The hand menu of edit mode.</summary>
    public Template? m_handUIPrefab { get; init; }

    public InputCodeKey m_menuKey { get; init; } = InputCodeKey.NONE;
    public InputCodeKey m_grabKey { get; init; } = InputCodeKey.NONE;
    public InputCodeKey m_selectKey { get; init; } = InputCodeKey.NONE;
    public InputCodeAxis m_selectAxis { get; init; } = InputCodeAxis.NONE;
    public InputCodeKey m_cancelKey { get; init; } = InputCodeKey.NONE;
    public InputCodeAxis m_verticalAxis { get; init; } = InputCodeAxis.NONE;
    public InputCodeAxis m_horizontalAxis { get; init; } = InputCodeAxis.NONE;
    public float m_axisDeadzone { get; init; }
    public InputCodeAxis m_touchpadVAxis { get; init; } = InputCodeAxis.NONE;
    public InputCodeAxis m_touchpadHAxis { get; init; } = InputCodeAxis.NONE;
    public InputCodeKey m_touchpadPressKey { get; init; } = InputCodeKey.NONE;
    public InputCodeKey m_touchpadTouchKey { get; init; } = InputCodeKey.NONE;
    public InputCodeKey m_secondarySelectKey { get; init; } = InputCodeKey.NONE;
    public Template? m_secondarySelectIcon { get; init; }

    /// <summary>Where the pointer is from the node, in degrees and metres.</summary>
    public Vector3 m_rotationOffset { get; init; }

    public Vector3 m_positionOffset { get; init; }

    /// <summary>Where the hand menu is from the node, in degrees and metres.</summary>
    public Vector3 m_CHUIRotationOffset { get; init; }

    public Vector3 m_CHUIPositionOffset { get; init; }
    public float m_idealUIdistance { get; init; }
    public float m_idealContextUIdistance { get; init; }
    public float m_minUIDistance { get; init; }
    public float m_cursorLerpFactor { get; init; }
    public float m_cursorLerpBoost { get; init; }
    public int m_cursorNumSamples { get; init; }

    public InputCodeKey KeyOf(BPAction action) => action switch
    {
        BPAction.Menu => m_menuKey,
        BPAction.Select => m_selectKey,
        BPAction.Grab => m_grabKey,
        BPAction.TouchpadPress => m_touchpadPressKey,
        BPAction.SecondarySelect => m_secondarySelectKey,
        BPAction.Cancel => m_cancelKey,
        _ => InputCodeKey.NONE,
    };
}
