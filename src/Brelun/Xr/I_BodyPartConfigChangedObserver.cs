namespace Brelun.Xr;

/// <summary>Hears from <see cref="BodyPartManager"/> of changed settings. Don't register or leave from inside these calls.</summary>
public interface I_BodyPartConfigChangedObserver
{
    /// <summary>Called when the cursor or hand-menu settings of the slot have changed.</summary>
    void BodyPartConfigChanged(BPNode node);

    void BodyPartInputTypeChanged(BPNode node);
}
