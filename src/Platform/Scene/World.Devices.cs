using Platform.Audio;
using Platform.Input;
using Platform.Xr;

namespace Platform.Scene;

public sealed partial class World
{
    /// <summary>Headset, controllers and room services.</summary>
    public XrDevices Xr { get; } = new();

    /// <summary>Buttons and axes by name.</summary>
    public NamedInputs Input { get; }

    /// <summary>What a sound device plays.</summary>
    public PlayingSounds Sounds { get; } = new();

    /// <summary>What the person at the desk has at hand.</summary>
    public DeskInput Desk { get; } = new();

    /// <summary>The keyboard as a source of text.</summary>
    public TextEntry Text { get; } = new();

    /// <summary>A file that the person dropped on the window: its full path, and where, 0 to 1 from the lower left.</summary>
    public event Action<string, Vector2>? FileDropped;

    /// <param name="place">The middle by default.</param>
    public void DropFile(string path, Vector2? place = null) => FileDropped?.Invoke(path, place ?? new Vector2(0.5f));

    private void ReadDevices()
    {
        Sounds.Advance(Clock.FrameDelta);
        Xr.Refresh();
        Input.Refresh();
    }
}
