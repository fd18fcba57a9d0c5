namespace Brelun.Sharing;

/// <summary>The rooms of this computer, which open when its user first needs them.</summary>
public interface I_OwnRooms
{
    /// <summary>Where they answer once they are open.</summary>
    int Port { get; }

    /// <summary>The rooms can be entered. They end with this program.</summary>
    bool AreOpen { get; }
}
