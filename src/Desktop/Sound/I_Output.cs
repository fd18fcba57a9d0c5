namespace Desktop.Sound;

/// <summary>
/// A sound server or a sound card, as long as it is there. Belongs to the thread that opened it, and each call may take as
/// long as the other side likes.
/// </summary>
internal interface I_Output : IDisposable
{
    /// <summary>Waits until there is room for them.</summary>
    /// <param name="samples">Left and right in turn.</param>
    /// <returns>False when it has gone.</returns>
    bool Play(ReadOnlySpan<float> samples);

    /// <summary>Called when something is to be heard after a silence in which nothing was played.</summary>
    /// <returns>False when it has gone.</returns>
    bool Wake() => true;
}
