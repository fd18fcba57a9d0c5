using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>
/// Which brush draws, and how: ten round ones, and one of the user's own, which may be too large for some ways of
/// drawing. Whoever draws with it or shows it listens to <see cref="Changed"/>.
/// </summary>
internal sealed class BrushChoice
{
    internal const float k_leastScale = 0.1f, k_mostScale = 4, k_scaleStep = 0.1f;

    /// <summary>Most set voxels of a brush that draws lines. Larger ones are stamped once a press, and leave gaps.</summary>
    internal const int k_mostVoxels = 50_000;

    private const int k_mostWithoutGaps = 15_000;

    private readonly BrushShelf m_shelf;
    private bool m_isOwnTooLarge, m_isOwnGapFree = true;

    /// <summary>It was copied from a model: one press, one copy.</summary>
    private bool m_isCopy;

    private Quaternion m_straight = Quaternion.Identity;
    private bool? m_isModelFlat;

    internal BrushChoice(BrushShelf shelf)
    {
        m_shelf = shelf;
        Own.AddStatusChangedObserver(TakeOwn);
    }

    internal ListenerList Changed { get; } = new();

    internal VoxelBrushController Own => m_shelf.Own;
    internal VoxelBrushController? Current => IsOwn ? Own : m_shelf.Ready(Size);
    internal ColorBlendMode BlendMode => Current.OrNull()?.GetBlendMode() ?? ColorBlendMode.MULTIPLY;

    /// <summary>The user's own one draws, not a round one.</summary>
    internal bool IsOwn { get; private set; }

    /// <summary>Size of the chosen round one, from 1.</summary>
    internal int Size { get; private set; } = 1;

    /// <summary>Scale of the user's own one. Round ones have sizes in place of it.</summary>
    internal float OwnScale { get; private set; } = 1;
    internal float Scale => IsOwn ? OwnScale : 1;

    /// <summary>Each press stamps once.</summary>
    internal bool Stamps { get; private set; }
    internal bool MustStamp => IsOwn && m_isOwnTooLarge;
    private bool ShouldStamp => IsOwn && (m_isOwnTooLarge || m_isCopy);

    /// <summary>The brush grows with the pressure. Never together with stamping.</summary>
    internal bool IsDynamic { get; private set; }

    internal bool IsGapFree => !IsOwn || m_isOwnGapFree;

    /// <summary>It lies as the hand holds it, not as the model does.</summary>
    internal bool TurnsFreely { get; private set; }

    /// <summary>A turned one snaps to the model's axes.</summary>
    internal bool Snaps { get; private set; } = true;

    /// <summary>Relative to the drawing ray.</summary>
    internal Quaternion Orientation { get; private set; } = Quaternion.Identity;

    internal void UseReady()
    {
        IsOwn = false;
        SetStamps(false);
    }

    /// <summary>Draws with the user's own brush. A small one goes on stamping if round ones did, a copy or one that is too large begins it.</summary>
    internal void UseOwn()
    {
        if (!Own.IsReady())
            Log.Warning("we were set to use clipboard brush but we didn't have one!");
        IsOwn = Own.IsReady();
        SetStamps(IsOwn && Stamps || ShouldStamp);
    }

    internal void SetSize(int size)
    {
        size = Math.Clamp(size, 1, BrushShelf.k_largestBrush);
        if (size == Size)
            return;
        Size = size;
        UseReady();
    }

    internal void SetOwnScale(float scale)
    {
        OwnScale = scale;
        Changed.Run();
    }

    /// <summary>Makes the brush in use larger or smaller by so many steps.</summary>
    internal void Step(int steps)
    {
        if (IsOwn)
            SetOwnScale(Math.Clamp(OwnScale + steps * k_scaleStep, k_leastScale, k_mostScale));
        else
            SetSize(Size + steps);
    }

    internal void SetStamps(bool isOn)
    {
        (Stamps, IsDynamic) = (isOn, IsDynamic && !isOn);
        Changed.Run();
    }

    internal void SetIsDynamic(bool isOn)
    {
        (IsDynamic, Stamps) = (isOn, Stamps && !isOn);
        Changed.Run();
    }

    internal void SetTurnsFreely(bool isAllowed)
    {
        TurnsFreely = isAllowed;
        Changed.Run();
    }

    /// <summary>Lets the brush snap. Switched on, it also straightens one that lies askew.</summary>
    internal void SetSnaps(bool isOn)
    {
        Snaps = isOn;
        if (isOn && IsOwn)
            Straighten();
        else
            Changed.Run();
    }

    internal void SetOwnBlendMode(ColorBlendMode mode)
    {
        Own.SetBlendMode(mode);
        Changed.Run();
    }

    /// <summary>Takes over another brush as the user's own: as it lies now it is straight.</summary>
    internal void TakeOwnAsItLies(bool isCopy)
    {
        (m_isCopy, m_straight) = (isCopy, BrushSnap.ToQuarters(Own.GetBrushOrientation()));
        if (ShouldStamp)
            SetStamps(true);
    }

    /// <summary>Turns the user's own brush as it lay when it came, or, if it lies so already, onto another side.</summary>
    internal void Turn(Quaternion side)
    {
        if (!IsSame(Orientation, m_straight))
            Straighten();
        else
            Lay(BrushSnap.ToQuarters(side) is var turned && !IsSame(turned, m_straight) ? turned : Rotation.FromEuler(0, 90, 0) * m_straight);
    }

    internal void Straighten() => Lay(m_straight);

    private static bool IsSame(Quaternion a, Quaternion b) => MathF.Abs(Quaternion.Dot(a, b)) > 0.999f;

    private void Lay(Quaternion orientation)
    {
        Own.SetBrushOrientation(orientation);
        Orientation = orientation;
        Changed.Run();
    }

    /// <param name="rotation">Of the brush, when the hand points along these directions.</param>
    internal void SetOrientation(Vector3 forward, Vector3 up, Quaternion rotation)
    {
        Orientation = Rotation.LookRotation(forward, up).Inverse() * rotation;
        Changed.Run();
    }

    /// <summary>Notes that another model is drawn in: flat ones bear larger brushes.</summary>
    internal void SetModel(bool isFlat)
    {
        m_isModelFlat = isFlat;
        if (IsOwn)
            MeasureOwn();
    }

    /// <summary>Measures the user's own brush, which was changed or is being changed, and tells the listeners.</summary>
    private void TakeOwn()
    {
        if (!Own.IsReady())
            return;
        MeasureOwn();
        if (IsOwn && Own.GetActiveVoxelCount() > 0)
            Changed.Run();
    }

    private void MeasureOwn()
    {
        if (!Own.IsReady() || m_isModelFlat is not { } isFlat)
            return;
        int count = Own.GetActiveVoxelCount();
        if (isFlat)
            count = 2 * count / 3;
        m_isOwnTooLarge = count > k_mostVoxels;
        m_isOwnGapFree = count < k_mostWithoutGaps;
        if (IsOwn && ShouldStamp != Stamps)
            SetStamps(ShouldStamp);
    }
}
