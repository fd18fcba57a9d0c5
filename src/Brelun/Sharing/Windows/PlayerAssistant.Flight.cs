/*
 * Moves the companion a little each frame towards a target pose. OnFrame takes the target from
 * HoverAt while a window is shown, otherwise from a point 0.35 above the player's position, and
 * then eases position and rotation towards it. Without a living player it stays where it is.
 */
namespace Brelun.Sharing;

public sealed partial class PlayerAssistant
{
    private const float k_leastHeight = 0.1f;
    private const float k_leastDistanceToPlayer = 0.8f;

    protected override void OnFrame()
    {
        if (m_myPlayer.OrNull() is not { } player)
            return;
        if (IsShowingUI() && GetCurrentUI() is { } window)
        {
            HoverAt(window.Transform, player.Transform.Position);
            SoundContainer.Transform.Position = window.Transform.Position;
        }
        else
        {
            m_myTargetPosition = player.Transform.Position + new Vector3(0, 0.35f, 0);
            m_myTargetRotation = player.Transform.Rotation;
        }
        // Share of the remaining way, so the flight slows as it arrives: at 60 frames a second
        // about 0.025.
        float part = World.Clock.FrameDelta * k_avatarSpeed;
        Transform.SetPose(Transform.Position.LerpTo(m_myTargetPosition, part), Transform.Rotation.LerpTo(m_myTargetRotation, part));
    }

    private void HoverAt(Transform window, Vector3 player)
    {
        Vector3 target = window.Position + window.Forward * k_myDistanceFromUI;
        // Keeps its present height if that lies within the band: for a window at 1.5 that is 1.0
        // to 1.3.
        target.Y = Math.Clamp(Transform.Position.Y, window.Position.Y - 0.5f, window.Position.Y - 0.2f);
        if (Transform.LocalPosition.Y < k_leastHeight)
            Transform.LocalPosition = Transform.LocalPosition with { Y = k_leastHeight };
        // A player who comes close would bump into it.
        if (Vector3.Distance(target, player) < k_leastDistanceToPlayer)
            target = player + Vector3.UnitY;
        m_myTargetPosition = target;
        m_myTargetRotation = Rotation.LookRotation(window.Position - Transform.Position);
    }
}
