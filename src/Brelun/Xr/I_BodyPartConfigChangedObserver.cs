namespace Brelun.Xr;

/// <summary>Told by <see cref="BodyPartManager"/>. Don't register or leave from inside these calls.</summary>
public interface I_BodyPartConfigChangedObserver
{
    /// <summary>The cursor or hand-menu settings of the slot are others now.</summary>
    void BodyPartConfigChanged(BPNode node);

    void BodyPartInputTypeChanged(BPNode node);
}
