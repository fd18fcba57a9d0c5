namespace Desktop.Window;

public sealed record WindowOptions
{
    public string Title { get; init; } = "Brelun XR";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public bool IsFullScreen { get; init; }

    /// <summary>Draws into memory and shows nothing, whether there is a display or not.</summary>
    public bool IsHeadless { get; init; }
}
