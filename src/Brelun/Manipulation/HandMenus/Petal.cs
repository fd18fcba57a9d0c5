namespace Brelun.Manipulation;

/// <summary>What a petal of a hand menu is to be, and where.</summary>
public readonly record struct Petal
{
    /// <summary>A whole disc; else half of one, stretched outwards.</summary>
    public bool IsCircle { get; init; }

    public string Title { get; init; }
    public Template? Icon { get; init; }
    public float Radius { get; init; }
    public float Width { get; init; }
    public float Stretch { get; init; }

    /// <summary>Degrees from straight ahead, clockwise seen from above.</summary>
    public float Angle { get; init; }

    /// <summary>Metres from the middle of the page to where the petal begins.</summary>
    public float StartDistance { get; init; }

    public float Depth { get; init; }
    public SceneObject Parent { get; init; }
    public WindowTheme Theme { get; init; }
}
