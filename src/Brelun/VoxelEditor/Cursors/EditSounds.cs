namespace Brelun.VoxelEditor;

/// <summary>The sounds of wood and chalk that go with each stroke, and so are short and soft.</summary>
internal static class EditSounds
{
    internal static readonly AudioClip s_sculpt = UiSounds.Strike("Sculpt", 2, 0.3f, (0, 330, 1, 30), (0, 990, 0.2f, 9));
    internal static readonly AudioClip s_paint = UiSounds.Strike("Paint", 25, 0.25f, (0, 520, 1, 45), (0, 780, 0.4f, 40));
    internal static readonly AudioClip s_remove = UiSounds.Strike("Carve", 1, 0.3f, (0, 196, 1, 26), (0, 1340, 0.35f, 5));
    internal static readonly AudioClip s_beep = UiSounds.Strike("Point", 3, 0.25f, (0, 880, 1, 40), (0, 1760, 0.2f, 20));
}
