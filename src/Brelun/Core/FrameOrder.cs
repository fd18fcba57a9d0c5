namespace Brelun.Core;

/// <summary>Who acts before whom within a frame. Everything without an order comes at 0.</summary>
public static class FrameOrder
{
    /// <summary>When in a frame the joints of bare hands are read: before the hands that ask for them.</summary>
    public const int TrackedHands = -750;

    public const int HandTracking = -740;

    /// <summary>They read the devices that body parts then ask about.</summary>
    public const int BodyPartProviders = -700;

    /// <summary>Order of players: before their body parts, which hang on them. What these place stays there.</summary>
    public const int Players = -650;

    public const int BodyParts = -600;
    public const int Cursors = -500;
    public const int InterfaceRouter = -400;
    public const int Trackers = -300;
    public const int HandMenus = -200;
    public const int Windows = -100;

    /// <summary>Order of views among late hooks: the view goes to where things will be drawn, before anything is placed by it.</summary>
    public const int Views = -800;

    /// <summary>Order of property sets among late hooks: changed properties are gathered after everything else.</summary>
    public const int PropertySets = 900;

    /// <summary>Queued remote calls leave last of all.</summary>
    public const int NetworkFlush = 1000;
}
