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

    /// <summary>Files that the person dropped on the window, by their full paths.</summary>
    public event Action<string>? FileDropped;

    public void DropFile(string path) => FileDropped?.Invoke(path);

    private void ReadDevices()
    {
        Sounds.Advance(Clock.FrameDelta);
        Xr.Refresh();
        Input.Refresh();
    }
}
