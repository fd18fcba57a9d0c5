/*
 * Holds the table of toys and figures that the shelf shows, and the motions they make in films.
 * Photograph goes through Subjects.All in order, calls Make for the thing itself, and lets Motion,
 * Model and Story decide whether it also becomes a film, a model or a published thing. Film counts
 * only for a subject that has a Motion. Toy and Figure wrap the spawning in a delegate, so the
 * table can be read before there is a world to spawn in. Each motion is a plain function of time.
 */
using Brelun.Core;
using Brelun.Sharing;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Scene;
using System.Numerics;

namespace App;

/// <param name="Communities">Whose listings show its pictures.</param>
/// <param name="Motion">How it moves in a GIF; null for none.</param>
internal sealed record Subject(string Title, string Words, string[] Communities, string Ground, Func<SceneObject?> Make, Motion? Motion = null)
{
    /// <summary>
    /// Ground is a hex colour such as "#8EC3D8", and is parsed at each call.
    /// </summary>
    internal Colour Background => Colour.Hex(Ground);

    /// <summary>Its category in the model library; null keeps it out.</summary>
    internal string? Model { get; init; }

    /// <summary>Id of a film of its motion, and the lowest note of its tune in hertz. Null for none.</summary>
    internal (string Id, int LowestNote)? Film { get; init; }

    /// <summary>What those read who find it published; null when it isn't.</summary>
    internal string? Story { get; init; }
}

/// <summary>One round of a motion: where the thing is and how it is turned at a time from 0 to 1.</summary>
internal delegate (Vector3 Shift, Vector3 Turn) Motion(float time);

/// <summary>What the shelf shows, and what it is called.</summary>
internal static class Subjects
{
    /// <summary>
    /// The order shows on the shelf. Among still pictures whose words begin alike, the earlier
    /// comes in an earlier round: the biplane is the first "airplane" and goes into the first
    /// round, the Cessna into the second. So the first of the words should name the kind of thing.
    /// </summary>
    internal static readonly Subject[] All =
    [
        Toy(ToysItems.Biplane, "A red biplane", "airplane plane fly old", ["holdmybeer", "pics"], "#8EC3D8", Sway) with { Model = "Vehicles" },
        Toy(ToysItems.Cessna, "Sunday flight", "airplane plane fly small", ["pics"], "#F0D9A8"),
        Toy(ToysItems.TwinEngine, "Two engines are better than one", "airplane plane fly", ["pics"], "#CFE0D2"),
        Toy(ToysItems.Spitfire, "An old fighter over the clouds", "airplane plane fly fast", ["holdmybeer", "pics"], "#B9D2E8", Roll),
        Toy(ToysItems.Acrobatic, "Ready for a loop", "airplane plane fly acrobat", ["holdmybeer"], "#F3C6B4"),
        Toy(ToysItems.Glider, "Silent wings", "airplane plane glider fly wind", ["pics", "woahdude"], "#A9C8E6"),
        Toy(ToysItems.F18, "Jet", "airplane plane fast sky", ["holdmybeer"], "#C9CCE3"),
        Toy(ToysItems.Harrier, "It can stand in the air", "airplane plane jet hover", ["holdmybeer", "woahdude"], "#DCE6C8", Hover),
        Toy(ToysItems.PickupTruck, "The old pickup", "car truck drive road", ["pics"], "#F4E1C1"),
        Toy(ToysItems.FlyingCar, "Where we go there are no roads", "car fly future", ["holdmybeer", "woahdude"], "#BFD7EA", Hover) with { Model = "Vehicles" },
        Toy(ToysItems.SoccerCar, "Kick-off", "car ball soccer football game", ["holdmybeer"], "#BFE0B4", Turn) with { Film = ("car", 185) },
        Toy(ToysItems.SoccerBall, "The round one goes into the square one", "ball soccer football game sport", ["pics", "holdmybeer"], "#A7D4A0", Bounce),
        Toy(ToysItems.Drone, "Somebody is watching", "drone fly camera robot", ["woahdude"], "#D7D2EA", Hover),
        Toy(ToysItems.Horse, "A horse for everybody", "horse animal pony ride", ["aww", "pics"], "#CDE3B8", Turn) with { Model = "Animals", Film = ("horse", 165) },
        Toy(ToysItems.BlueDragon, "He only wants to play", "dragon animal blue wings", ["aww", "pics"], "#F6DDB5", Hover) with { Model = "Animals" },
        Toy(ToysItems.PinkDragon, "She guards the sweets", "dragon animal pink wings", ["aww", "pics"], "#C6E6E0", Turn),
        Figure(Figures.Robot, "A robot with a green thumb", "robot plant flower voxel", ["brelun", "art"], "#F2CDBB", Turn)
            with { Model = "Characters", Film = ("robot", 131), Story = "It waters itself and waits for spring." },
        Figure(Figures.Dog, "Good boy", "dog puppy pet animal voxel", ["brelun", "aww"], "#CFE0D2", Turn) with { Model = "Animals", Film = ("dog", 175) },
        Figure(Figures.Cat, "She lets you live here", "cat kitten pet animal voxel", ["brelun", "aww"], "#D7D2EA", Turn)
            with { Model = "Animals", Film = ("cat", 208) },
        Figure(Figures.Owl, "Wide awake", "owl bird animal night voxel", ["brelun", "aww"], "#F3E2B3", Sway)
            with { Model = "Animals", Story = "Never blinks. Never sleeps. Guards your desk at night." },
        Figure(Figures.Snail, "At home everywhere", "snail animal house voxel", ["brelun", "aww"], "#CFE3F0", Turn) with { Story = "Slow, but it never has to pack." },
        Figure(Figures.Cactus, "Free hugs", "cactus plant flower green voxel", ["brelun", "art"], "#F6D9C2")
            with { Story = "Looks prickly and is made of cubes. Needs no water." },
        Figure(Figures.Whale, "Singing in the bath", "whale fish sea water animal voxel", ["brelun", "aww", "music"], "#BFE3EA")
            with { Story = "Small enough for every tub." },
    ];

    /// <summary>
    /// Puts "toy" before the words, which SortByNews skips when it looks for the kind, and "brelun"
    /// before the communities, so entries in the table leave both out.
    /// </summary>
    private static Subject Toy(ToysItems toy, string title, string words, string[] communities, string ground, Motion? motion = null) =>
        new(title, $"toy {words}", ["brelun", .. communities], ground, () => Spawn(toy), motion);

    /// <summary>Makes a toy. Null for one that isn't built yet.</summary>
    private static SceneObject? Spawn(ToysItems toy) => World.Current.Options.Templates.Find($"Toys/{toy}") is null
        ? null
        : ItemManager.Instance.Spawn((int)toy, ItemType.Toys, Vector3.Zero, Quaternion.Identity, 0);

    /// <summary>
    /// Takes words and communities as they are, unlike Toy, so an entry must name "brelun" itself.
    /// </summary>
    private static Subject Figure(VoxelFigure figure, string title, string words, string[] communities, string ground, Motion? motion = null) =>
        new(title, words, communities, ground, () => figure.Spawn(Vector3.Zero, 0).SceneObject, motion);

    /// <summary>
    /// Turns are in degrees and come on top of s_view. A quarter of the time gives 90 degrees, and
    /// 360 at the end looks like 0 at the start, so the film closes.
    /// </summary>
    private static (Vector3 Shift, Vector3 Turn) Turn(float time) => (default, new Vector3(0, 360 * time, 0));
    /// <summary>
    /// Swings 35 degrees to each side about Y and 12 about Z, a quarter of a round apart: at 0 it
    /// is turned by 0 and 12, at 0.25 by 35 and 0. So it never stands still in the middle.
    /// </summary>
    private static (Vector3 Shift, Vector3 Turn) Sway(float time) => (default, new Vector3(0, 35 * Wave(time), 12 * Wave(time + 0.25f)));
    /// <summary>
    /// A full round about Z, where Turn goes about Y.
    /// </summary>
    private static (Vector3 Shift, Vector3 Turn) Roll(float time) => (default, new Vector3(0, 0, 360 * time));
    /// <summary>
    /// Rises and sinks by 0.08 of the studio's Size while it nods by 4 degrees. The swing of 20
    /// degrees about Y runs a quarter ahead: it is widest at 0, when the height is in the middle.
    /// </summary>
    private static (Vector3 Shift, Vector3 Turn) Hover(float time) => (new Vector3(0, 0.08f * Wave(time), 0), new Vector3(4 * Wave(time), 20 * Wave(time + 0.25f), 0));
    /// <summary>
    /// The height is a parabola, like that of a thrown ball: -0.15 at 0, 0.15 at 0.5 and -0.15
    /// again at 1. It tumbles once about X meanwhile, so both height and turn meet at the ends.
    /// </summary>
    private static (Vector3 Shift, Vector3 Turn) Bounce(float time) =>
        (new Vector3(0, 0.3f - 1.2f * (time - 0.5f) * (time - 0.5f) - 0.15f, 0), new Vector3(360 * time, 0, 0));

    /// <summary>
    /// Goes from 0 over 1 at 0.25 and -1 at 0.75 back to 0 at 1. It repeats after that, so callers
    /// may add 0.25 to the time without wrapping it.
    /// </summary>
    private static float Wave(float time) => MathF.Sin(2 * MathF.PI * time);
}
