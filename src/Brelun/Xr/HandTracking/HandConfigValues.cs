namespace Brelun.Xr;

/// <summary>How pointer, menu and touchpad sit on one tracked hand. Metres and degrees; as they stand, for a left hand.</summary>
public sealed record HandConfigValues
{
    /// <summary>Feature of the device that stands for <see cref="BPAction.Select"/>; without one a pinch does.</summary>
    public string m_selectInputFeatureName { get; init; } = "";

    public Vector3 m_palmToCursorRotation { get; init; } = new(20, 10, -80);
    public Vector3 m_palmToDrawCursorRotation { get; init; } = new(35, 0, -80);

    /// <summary>Where touchpad and round menu are, from the pointer.</summary>
    public Vector3 m_chuiOffsetPosition { get; init; } = new(0.0025f, 0.0025f, -0.02f);

    public Vector3 m_chuiOffsetRotation { get; init; } = new(-25, 0, 0);

    /// <summary>Where the menu button is, from the wrist.</summary>
    public Vector3 m_menuButtonOffsetPosition { get; init; } = new(0, 0.016f, 0);

    public Vector3 m_menuButtonOffsetRotation { get; init; } = new(95, 0, 0);

    /// <summary>The values of the other hand.</summary>
    public HandConfigValues Mirrored => this with
    {
        m_palmToCursorRotation = m_palmToCursorRotation * s_mirror,
        m_palmToDrawCursorRotation = m_palmToDrawCursorRotation * s_mirror,
        m_chuiOffsetPosition = m_chuiOffsetPosition with { X = -m_chuiOffsetPosition.X },
    };

    private static readonly Vector3 s_mirror = new(1, -1, -1);
}
