namespace Brelun.Controls;

/// <summary>
/// What the mouse works with in place of taking things, as a brush. It may find what has no collider, and says where the
/// hand's ray lies.
/// </summary>
internal interface I_DeskTool : I_CursorCustomRaycast
{
    /// <summary>The object that the tool works on. The mouse may have nothing to hit there yet.</summary>
    SceneObject? Work { get; }

    /// <summary>The tool lies where the mouse is.</summary>
    bool IsLeading { get; }

    /// <summary>The tool wants the hand's grab button, by a key of its own.</summary>
    bool IsGrabbing { get; }

    /// <summary>How the hand works with the tool now. Null where it points and takes as ever.</summary>
    DeskStroke? FindStroke(in HandInput input, bool isPressed);
}

/// <param name="Pointer">Of the hand, in the room.</param>
/// <param name="Target">Where the tool lies.</param>
/// <param name="Pull">How hard a press counts.</param>
internal readonly record struct DeskStroke(Pose Pointer, Vector3 Target, float Pull);
