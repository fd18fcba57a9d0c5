namespace Brelun.Sharing;

/// <summary>A thing that stands beside others, and not in them.</summary>
public interface I_StandsFree
{
    /// <summary>Whether it touches no other thing.</summary>
    bool HasRoom { get; }

    /// <summary>Moves it to the nearest free place if it touches others there, as soon as it is finished.</summary>
    void FindRoom();
}
