namespace Brelun.Xr;

/// <summary>How a slot's pointer behaves, as the device's provider wants it. Distances are metres.</summary>
public sealed class BodyPartCursorConfig
{
    public BPInputType inputType = BPInputType.Hand;

    /// <summary>How far away windows open for this pointer.</summary>
    public float idealUIDistance;

    public float idealContextUIDistance;
    public float minUIDistance;

    /// <summary>The slot's touchpad, or its index fingertip, drives a pointer of its own.</summary>
    public bool usesTouchpadCursor;

    public bool usesFingerCursor;

    /// <summary>The ray begins elsewhere while something near is hit.</summary>
    public bool dynamicOriginPosition;

    public float dynamicOriginPositionNearFieldDistance = 0.25f;
    public Vector3 dynamicOriginNearFieldTranslation;

    /// <summary>The ray collapses when the hand sweeps sideways, and grows back.</summary>
    public bool dynamicRayDistance;

    /// <summary>Frames that the smoothing looks back on; below 2 there is none.</summary>
    public int cursorNumSamples = 120;

    public float cursorLerpFactor = 0.3f;
    public float cursorLerpBoost = 3.1f;
    public float minTractorBeamGrabDistance = 0.1f;
    public float brushDistanceForDrawing = 0.1f;
    public Vector3 localPositionOffset;
    public Quaternion localRotationOffset = Quaternion.Identity;
}
