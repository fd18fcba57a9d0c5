namespace Brelun.Sharing;

/// <summary>Streams its continuous state through one slot of a <see cref="NetView"/>.</summary>
public interface I_DataStreamComponent
{
    /// <summary>Whether the component has something to write now.</summary>
    bool ReadyToWrite();

    void OnDataStreamSerialize(StateWriter stream);

    /// <summary>Reads what the other side wrote: the same values in the same order.</summary>
    void OnDataStreamSerialize(StateReader stream);
}
