namespace Brelun.Sharing;

/// <summary>
/// Says things with a voice. Desktops have none: there they go into the log. Written on the screen, "Disconnected"
/// would speak of the room, not of a toy.
/// </summary>
public sealed class Speech
{
    public void Speak(string text) => Log.Info($"Speech: {text}");
}
