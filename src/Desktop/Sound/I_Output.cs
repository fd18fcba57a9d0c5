namespace Desktop.Sound;

/// <summary>A sound card, a headset or a sound server, as long as it is there. Belongs to the thread that opened it.</summary>
internal interface I_Output : IDisposable
{
    bool IsConnected { get; }

    /// <summary>As much as has been played since.</summary>
    void Feed(Mixer mixer);
}
