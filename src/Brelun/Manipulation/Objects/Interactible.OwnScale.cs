namespace Brelun.Manipulation;

/// <summary>The scale that it gets again where it has room: on the wall, or away from others.</summary>
public partial class Interactible
{
    private const string k_ownScaleKey = "INT_OS";

    private float? m_ownScale;

    /// <summary>Null for what has it already. Whoever takes it next has to know.</summary>
    internal float? OwnScale
    {
        get => m_ownScale;
        set
        {
            if (m_ownScale == value)
                return;
            m_ownScale = value;
            m_networkView.OrNull()?.Call(nameof(TakeOwnScale), To.Others, value ?? 0);
        }
    }

    private void TellOwnScale(Player newcomer)
    {
        if (m_ownScale is { } scale)
            m_networkView!.RPC_Player(nameof(TakeOwnScale), newcomer, scale);
    }

    [RemoteCall(ForNewcomers = true)]
    private void TakeOwnScale(float scale, Sender sender)
    {
        if (m_networkView!.Believes(sender))
            ReadOwnScale(scale);
    }

    private void ReadOwnScale(float scale) => m_ownScale = scale is > 0 and < float.PositiveInfinity ? scale : null;
}
