namespace Brelun.Core;

// Ids stand in saved files and go over the wire: never change one, never use one again.

/// <summary>Objects that the system makes by itself.</summary>
public enum InternalItems
{
    None = 0,
    Playerprefab = -357870454,
    VoxelVolume = 1250220353,
    Stage = 1883588256,
    EmptyGroup = 1222547694,
    BodyPartmodel = -1395444829,
    TextLabel = 572567373,
    SketchfabObject = 1756314703,
    ImageObject = -1797672287,
    Youtubeobject = -1739750967,
}

public enum ToysItems
{
    None = 0,
    Biplane = -267867512,
    Cessna = -509864122,
    TwinEngine = -1193227214,
    Spitfire = 218544513,
    Acrobatic = 946806339,
    A10 = -1178073041,
    Glider = -2022190472,
    F18 = 1057335718,
    Harrier = -11000573,
    SU37 = -2035756105,
    PickupTruck = 1163871725,
    BlueDragon = 389859108,
    PinkDragon = -1994828374,
    Horse = -37320692,
    VoxelBiplane = 1901597624,
    FlyingCar = 2140809859,
    Drone = -1408933279,
    SoccerCar = 1701550213,
    SoccerBall = 1453666538,
}

public enum ToolsItems
{
    None = 0,
    WindGenerator = 1073030408,
    GravityTool = 1834870819,
}

/// <summary>Parts of the toys, in the order in which they are offered.</summary>
public enum ToysSubtypes { Airplanes = 0, Cars = 1, Characters = 2 }
