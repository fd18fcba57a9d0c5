namespace Cloud.Script;

/// <summary>What a test wants to be answered once.</summary>
public sealed record ScriptedAnswer(int Code = 200, byte[]? Body = null)
{
    public IReadOnlyList<(string Name, string Value)> Headers { get; init; } = [];

    /// <summary>Time before anything is answered.</summary>
    public TimeSpan Delay { get; init; }

    /// <summary>The connection breaks off after so many bytes of the body; with 0 there is no answer at all.</summary>
    public int? CutAfter { get; init; }

    /// <summary>The body stops after so many bytes until somebody calls <see cref="CloudScript.GoOn"/>.</summary>
    public int? PauseAfter { get; init; }

    /// <summary>Time before each byte of the body.</summary>
    public TimeSpan? Hesitation { get; init; }
}
