namespace Brelun.Sharing;

/// <summary>Says a short text to the user. Without a voice it is shown.</summary>
public sealed class Speech
{
    public void Speak(string text)
    {
        Log.Info($"Speech: {text}");
        FloatingTextManager.Instance.OrNull()?.Display(text);
    }
}
