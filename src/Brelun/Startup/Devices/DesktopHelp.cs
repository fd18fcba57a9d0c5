/*
 * Pairs tooltip ids with a title, a text and, for some, a lesson clip. DesktopDevice.Record takes
 * the table as its tooltipDatabase, and the other device families copy that record, so a text
 * changed here changes for them as well and should not assume a particular device.
 */
namespace Brelun.Startup;

/// <summary>The help topics of all devices.</summary>
internal static class DesktopHelp
{
    /// <summary>
    /// Builds a new table at each read, so each DesktopDevice.Record gets its own. An entry without
    /// a fourth argument has no clip.
    /// </summary>
    internal static DeviceTooltipData Topics => new()
    {
        m_tooltipEntries =
        [
            new(TooltipID.MAIN_PANEL, "Main menu", Guide.HideMenu),
            new(TooltipID.COLLECTION, "Inventory", "What you save waits here in boxes.<br>Pull a thumbnail into the room to place it."),
            new(TooltipID.VOXEL_CREATE, "New voxel model", "Choose how large it is and how fine its voxels are."),
            new(TooltipID.MODE, "Play and create", "Play keeps things simple.<br>Create offers every tool."),
            new(TooltipID.SCENE, "Scene", "Walls, physics and all else that everybody in the room shares."),
            new(TooltipID.EXPORT, "Publish", "Others can load what you publish."),
            new(TooltipID.STARTUP_SCENE_CENTER, "Room centre", "Everything you place is kept around this marker."),
            new(TooltipID.SCENE_CENTER, "Room centre", "Move the marker, and the scene moves along."),
            new(TooltipID.SKETCHFAB_LOGIN, "Login required", "Log in on the account page to load models."),
            new(TooltipID.PHYSICS_EDITOR, "Physics", "Give a thing weight, and it falls, rolls and can be thrown."),
            new(TooltipID.VOXEL_EDITOR_BASICS, "Sculpting", Guide.Draw, Clip("draw")),
            new(TooltipID.VOXEL_EDITOR_BRUSHES, "Brushes", "Copy any part of a model and stamp it elsewhere."),
            new(TooltipID.VOXELIZER, "Voxelize", "Makes voxels that you can sculpt.<br>Unit size: the edge of a voxel.<br>Polys: fewer are drawn faster."),
            new(TooltipID.TUTORIAL_MOVE, "Take and throw", Guide.TakeAndThrow, Clip("take")),
            new(TooltipID.TUTORIAL_RESIZE, "Change its size", Guide.Resize, Clip("resize")),
            new(TooltipID.TUTORIAL_REMOVE, "Remove a thing", Guide.Remove, Clip("remove")),
            new(TooltipID.VOXEL_EDITOR_SCALE, "Size of voxels", "Finer voxels show more and take longer."),
            new(TooltipID.COLLIDER, "Collider", "The shape by which a thing touches others."),
        ],
    };

    /// <summary>
    /// Film and subtitles share one name, so both files must exist under it: "take" gives
    /// lessons/take.mp4 and lessons/take.srt. Nothing here checks that they do.
    /// </summary>
    private static TooltipVideoInfo Clip(string name) => new($"lessons/{name}.mp4", $"lessons/{name}.srt");
}
