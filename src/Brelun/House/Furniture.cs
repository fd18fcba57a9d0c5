namespace Brelun.House;

/// <summary>A piece of furniture with all that comes along when it is put elsewhere. Its parts lie in its own space.</summary>
/// <param name="Name">Of its shapes in Home.shapes.</param>
/// <param name="Turn">Degrees.</param>
internal sealed record Furniture(string Name, Vector3 Place, float Turn = 0)
{
    /// <summary>Metres from a wall to the middle of what stands at it. What is farther away neither shades nor lights it.</summary>
    private const float k_nearWall = 0.7f;

    /// <summary>Whether it has shapes to draw: the lamp below the ceiling is all light.</summary>
    internal bool HasShapes { get; init; } = true;

    internal (Vector3 Size, Vector3 Center)[] Solids { get; init; } = [];

    /// <summary>Boxes too soft to carry something, but what arrives isn't put into them.</summary>
    internal (Vector3 Size, Vector3 Center, Vector3 Turn)[] Cushions { get; init; } = [];

    /// <summary>The box around the leaves of a plant, through which one sees.</summary>
    internal (Vector3 Size, Vector3 Center)? Leaves { get; init; }

    /// <summary>The shade around its foot.</summary>
    internal SoftShade? ShadeOnFloor { get; init; }

    /// <summary>Its shades on the wall, each with its middle: how far to the right, and how high.</summary>
    internal (Vector2 Middle, SoftShade Shade)[] ShadesOnWall { get; init; } = [];

    /// <summary>The shades on its top, below what stands there.</summary>
    internal (Vector3 Middle, SoftShade Shade)[] ShadesOnTop { get; init; } = [];

    internal bool HangsOnWall => ShadeOnFloor is null && ShadesOnWall.Length > 0;

    internal Lamp? Lamp { get; init; }

    /// <summary>Half of the floor that it keeps the light from, and how much still comes there.</summary>
    internal (Vector2 Half, float Open)? DarkFloor { get; init; }

    /// <summary>The nearest wall, if there is one near: the point of it next to a place, and the way into the room.</summary>
    internal static (Vector3 Point, Vector3 Inward)? FindWallAt(Vector3 place)
    {
        (Vector3 min, Vector3 max) = (HomeShell.s_min, HomeShell.s_max);
        (float Away, Vector3 Inward)[] walls =
            [(place.X - min.X, Vector3.UnitX), (max.X - place.X, -Vector3.UnitX), (place.Z - min.Z, Vector3.UnitZ), (max.Z - place.Z, -Vector3.UnitZ)];
        (float away, Vector3 inward) = walls.MinBy(static wall => wall.Away);
        return away < k_nearWall ? (place - inward * away, inward) : null;
    }
}

/// <summary>Darkness that ends softly.</summary>
/// <param name="Half">Half the sides of what casts it.</param>
/// <param name="Margin">How far it reaches beyond that.</param>
/// <param name="Behind">How far it goes on behind the thing, for those who look from the side.</param>
internal readonly record struct SoftShade(Vector2 Half, float Margin, float Strength = 1, float Behind = 0.12f);

/// <summary>A shade that shines.</summary>
/// <param name="Foot">In the space of its furniture.</param>
/// <param name="LightHeight">Of the middle of the light that it throws on a wall.</param>
/// <param name="Rings">Radius, height, and how near to the light.</param>
internal sealed record Lamp(Vector3 Foot, float LightHeight, (float Radius, float Height, float Light)[] Rings);
