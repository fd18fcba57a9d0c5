/*
 * Builds the hand and the gaze pointer from the same parts, through one shared method that both
 * templates call.
 */
namespace Brelun.Xr;

public partial class BodyPart
{
    /// <summary>A hand of the local player.</summary>
    [Template("Player/Hand body part")]
    private static void HandBodyPart(BuildScope scope) => AddWithWindows(scope);

    /// <summary>The gaze pointer.</summary>
    [Template("Player/Sight body part")]
    private static void SightBodyPart(BuildScope scope) => AddWithWindows(scope);

    private static void AddWithWindows(BuildScope scope)
    {
        var cursor = BodyPartCursor.AddTo(scope);
        var handUI = PlayerAvatarHandUI.AddTo(scope);
        var contextWindow = BodyPartUIContextMenuProjectionSource.AddTo(scope);
        // Added after the cursor, hand interface and context window, because its fields take these
        // three. A new template that skips this method would have to set them itself.
        scope.Add<BodyPart>(part =>
        {
            part.m_cursor = cursor;
            part.m_handUI = handUI;
            part.m_contextMenuProjectionSource = contextWindow;
        });
    }
}
