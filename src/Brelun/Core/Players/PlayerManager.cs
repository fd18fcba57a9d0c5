/*
 * Holds the local player and a body part model id.
 */
namespace Brelun.Core;

[Pending]
public sealed class PlayerManager : Singleton<PlayerManager>
{
    public Player? m_localPlayer;
    /// <summary>
    /// The constant is above int.MaxValue, so the cast compiles only as unchecked and gives a
    /// negative id.
    /// </summary>
    public int m_bodypartModelId = unchecked((int)0xacd333a3);
}
