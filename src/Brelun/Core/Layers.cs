namespace Brelun.Core;

/// <summary>Layer numbers. They are stored nowhere, but some are reported as values, so they stay fixed.</summary>
public static class Layers
{
    /// <summary>Reported when nothing was hit; no object uses it on purpose.</summary>
    public const int None = 0;

    /// <summary>Reported by cursors that miss.</summary>
    public const int Miss = 2;

    public const int UI = 5;
    public const int Floor = 8;
    public const int SpatialMapping = 9;
    public const int StaticObj = 10;
    public const int DynamicObj = 11;
    public const int UI_NO_FINGER = 12;
    public const int UI_GRAB_ONLY = 13;
    public const int UI_BACKGROUND = 14;
    public const int PlayerHands = 15;
    public const int Interactible = 16;
    public const int DisabledBeacon = 17;
    public const int Water = 18;
    [Agreed] public const int ScanningLayer = 19;
    public const int PhysicsIgnoreLayer = 30;

    /// <summary>Buttons, windows and all else that belongs to the interface.</summary>
    public const int k_interface = 1 << UI | 1 << UI_NO_FINGER | 1 << UI_GRAB_ONLY | 1 << UI_BACKGROUND;

    /// <summary>Floor, walls and furniture.</summary>
    public const int k_room = 1 << Floor | 1 << SpatialMapping;

    /// <summary>Everything that was placed, whether it moves or not.</summary>
    public const int k_things = 1 << StaticObj | 1 << DynamicObj;

    /// <summary>What others can stand on or hang at: the room, and things that stay where they are.</summary>
    public const int k_surfaces = k_room | 1 << StaticObj;

    /// <summary>The room and all things, but nothing of the interface.</summary>
    public const int k_solid = k_room | k_things;

    /// <summary>What a pointer's ray stops at.</summary>
    public const int k_pointable = k_interface | k_solid;

    public static int Mask(params ReadOnlySpan<int> layers)
    {
        int mask = 0;
        foreach (int layer in layers)
            mask |= 1 << layer;
        return mask;
    }

    /// <summary>Says what touches what: dynamic things touch each other, all that stands still, and hands. Nothing else touches.</summary>
    public static void SetUpCollisions(PhysicsSpace physics)
    {
        foreach (int other in (ReadOnlySpan<int>)[DynamicObj, StaticObj, Floor, SpatialMapping, PlayerHands])
            physics.SetLayersCollide(DynamicObj, other);
    }
}
