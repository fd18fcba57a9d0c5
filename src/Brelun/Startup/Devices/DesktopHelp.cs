namespace Brelun.Startup;

/// <summary>The help topics, told in mouse and keys.</summary>
internal static class DesktopHelp
{
    internal static DeviceTooltipData Topics => new()
    {
        m_tooltipEntries =
        [
            new(TooltipID.MAIN_PANEL, "Main menu", "Tab hides the menu and brings it back."),
            new(TooltipID.COLLECTION, "Inventory", "What you save waits here in boxes.<br>Pull a thumbnail into the room to place it."),
            new(TooltipID.VOXEL_CREATE, "New voxel model", "Choose how large it is and how fine its voxels are."),
            new(TooltipID.MODE, "Play and create", "Play keeps things simple.<br>Create offers every tool."),
            new(TooltipID.SCENE, "Scene", "Walls, physics and all else that everybody in the room shares."),
            new(TooltipID.EXPORT, "Publish", "Others can load what you publish."),
            new(TooltipID.STARTUP_SCENE_CENTER, "Room centre", "Everything you place is kept around this marker."),
            new(TooltipID.SCENE_CENTER, "Room centre", "Move the marker, and the scene moves along."),
            new(TooltipID.SKETCHFAB_LOGIN, "Login required", "Log in on the account page to load models."),
            new(TooltipID.PHYSICS_EDITOR, "Physics", "Give a thing weight, and it falls, rolls and can be thrown."),
            new(TooltipID.VOXEL_EDITOR_BASICS, "Sculpting", "Hold the left mouse button to draw.", Clip("draw")),
            new(TooltipID.VOXEL_EDITOR_BRUSHES, "Brushes", "Copy any part of a model and stamp it elsewhere."),
            new(TooltipID.VOXELIZER, "Voxelize", "Turns anything into voxels that you can sculpt.<br>"
                + "Unit size is the edge of one of them.<br>Polys are the triangles to draw: fewer are quicker."),
            new(TooltipID.TUTORIAL_MOVE, "Take and throw", "Point at the thing and hold the left mouse<br>button to take it. "
                + "The wheel moves it nearer<br>or farther. Swing it and let go to throw.", Clip("take")),
            new(TooltipID.TUTORIAL_RESIZE, "Change its size", "With a thing in hand, hold ] to make it larger<br>and [ to make it smaller.", Clip("resize")),
            new(TooltipID.TUTORIAL_REMOVE, "Remove a thing", "Point at the thing, press F and choose Remove.", Clip("remove")),
            new(TooltipID.VOXEL_EDITOR_SCALE, "Size of voxels", "Finer voxels show more and take longer."),
            new(TooltipID.COLLIDER, "Collider", "The shape by which a thing touches others."),
        ],
    };

    private static TooltipVideoInfo Clip(string name) => new($"lessons/{name}.mp4", $"lessons/{name}.srt");
}
