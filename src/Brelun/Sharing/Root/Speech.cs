namespace Brelun.Sharing;

/// <summary>For a voice, which desktops have none of. Written on the screen, "Disconnected" would speak of the room, not of a toy.</summary>
public sealed class Speech
{
    public void Speak(string text) => Log.Info($"Speech: {text}");
}
