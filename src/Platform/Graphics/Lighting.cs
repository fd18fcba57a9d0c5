namespace Platform.Graphics;

/// <summary>Sun, sky and air of a world: <c>world.Service&lt;Lighting&gt;()</c>. Light is linear, not sRGB.</summary>
public sealed class Lighting
{
    public Vector3 ToSun { get; set; } = Vector3.Normalize(new Vector3(-0.638f, 0.658f, -0.399f));
    public Vector3 Sun { get; set; } = new(1.65f, 1.34f, 1.02f);
    public Vector3 AmbientFromBelow { get; set; } = new(0.78f, 0.66f, 0.52f);
    public Vector3 AmbientFromAbove { get; set; } = new(0.66f, 0.69f, 0.75f);

    /// <summary>Colour of the air, which sets far things back. Its density is per metre beyond the distance at which it starts.</summary>
    public Vector3 Air { get; set; } = new(0.87f, 0.81f, 0.73f);

    public float AirDensity { get; set; } = 0.018f;
    public float AirStart { get; set; } = 1.6f;

    /// <summary>
    /// Middle and half the side of a level square in which shadows are finest. It lies on the table, and further towards the sun,
    /// so that what falls on the ground below passes it too.
    /// </summary>
    public Vector3 ShadowCenter { get; set; } = new(-0.35f, 0.92f, 0.84f);

    public float ShadowRadius { get; set; } = 1.4f;

    /// <summary>What boundaries show their flags for, and from how near on; eight places at most.</summary>
    public List<Vector4> NearBoundary { get; } = new(8);

    /// <summary>Height at which boundaries have faded away.</summary>
    public float BoundaryTop { get; set; } = 3;

    /// <summary>Sun enters only through the opening and the panes in the wall at this x. Without an opening it shines everywhere.</summary>
    public float WindowWall { get; set; }

    /// <summary>Least z, most z, least y, most y.</summary>
    public Vector4? Opening { get; set; }

    /// <summary>Another opening, with three bars: least z, most z, least y, most y.</summary>
    public Vector4? LargeWindow { get; set; }

    /// <summary>Where two upright bars and a level one stand in it, and half their width.</summary>
    public Vector4 LargeWindowBars { get; set; }

    /// <summary>Where each column of a window's panes begins and ends along z; two at most.</summary>
    public Vector2[] PaneColumns { get; set; } = [];

    /// <summary>Where each row of them begins and ends in height; three at most.</summary>
    public Vector2[] PaneRows { get; set; } = [];

    /// <summary>Whether the sun gets to a place through the wall. What else stands in its way doesn't count, nor do bars.</summary>
    public bool IsInSun(Vector3 place)
    {
        if (Opening is not { } opening)
            return true;
        Vector3 inWall = place + ToSun * ((WindowWall - place.X) / ToSun.X);
        return IsIn(opening) || LargeWindow is { } large && IsIn(large)
            || PaneColumns.Any(column => inWall.Z > column.X && inWall.Z < column.Y) && PaneRows.Any(row => inWall.Y > row.X && inWall.Y < row.Y);

        bool IsIn(Vector4 hole) => inWall.Z > hole.X && inWall.Z < hole.Y && inWall.Y > hole.Z && inWall.Y < hole.W;
    }
}
