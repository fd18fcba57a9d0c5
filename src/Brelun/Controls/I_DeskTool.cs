namespace Brelun.Controls;

/// <summary>
/// What the mouse works with in place of taking things, as a brush. It may find what has no collider, and says where the
/// hand's ray lies.
/// </summary>
internal interface I_DeskTool : I_CursorCustomRaycast
{
    /// <summary>What it works on. The mouse may have nothing to hit there yet.</summary>
    SceneObject? Work { get; }

    /// <summary>It lies where the mouse is.</summary>
    bool IsLeading { get; }

    /// <summary>The hand's grab button is wanted, by a key of the tool's own.</summary>
    bool IsGrabbing { get; }

    /// <summary>Null where the hand points and takes as ever.</summary>
    DeskStroke? FindStroke(in HandInput input, bool isPressed);
}

/// <param name="Pointer">Of the hand, in the room.</param>
/// <param name="Target">Where the tool lies.</param>
/// <param name="Pull">How hard a press counts.</param>
internal readonly record struct DeskStroke(Pose Pointer, Vector3 Target, float Pull);
