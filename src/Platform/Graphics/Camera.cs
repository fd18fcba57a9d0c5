namespace Platform.Graphics;

/// <summary>Looks along its object's z axis.</summary>
public sealed class Camera : Component
{
    /// <summary>Vertical, in degrees, in pictures that are not upright.</summary>
    public float FieldOfView { get; set; } = k_usual;

    private const float k_usual = 50;

    /// <summary>How much larger things look than through a camera with the usual field of view.</summary>
    public float Magnification => MathF.Tan(k_usual / 2 * Scalar.k_degToRad) / MathF.Tan(FieldOfView / 2 * Scalar.k_degToRad);

    /// <summary>Width by height: narrower pictures show more above and below instead of less at the sides.</summary>
    private const float k_narrowest = 1.1f;

    /// <summary>How much more it shows above and below than others. 1 in pictures that are not upright.</summary>
    public float Upright => MathF.Max(1, k_narrowest / Aspect);

    /// <summary>Half the height of what it shows a metre before the eye.</summary>
    public float HalfHeight => MathF.Tan(FieldOfView / 2 * Scalar.k_degToRad) * Upright;

    public float Near { get; set; } = 0.05f;
    public float Far { get; set; } = 100;

    /// <summary>Width by height; the window keeps it true.</summary>
    public float Aspect { get; set; } = 16f / 9;

    /// <summary>Height of its picture in points; the window keeps it true.</summary>
    public int Height { get; set; } = 1080;

    public Colour Background { get; set; } = Colour.Hex("#DED0BA");

    /// <summary>A sky instead of the plain background.</summary>
    public bool ShowsSky { get; set; }

    /// <summary>Where its pictures go; into the window by default.</summary>
    public Texture? Target { get; set; }

    /// <summary>One bit for each layer that it sees.</summary>
    public int CullingMask { get; set; } = -1;

    /// <summary>It sees these with all below them, and nothing else. Null for everything.</summary>
    public IReadOnlyList<SceneObject>? Subjects { get; set; }

    /// <summary>Object that is seen with all below it, whatever stands before it.</summary>
    public SceneObject? Foreground { get; set; }

    /// <summary>Whether a thing is one that it sees, wherever that stands.</summary>
    public bool Shows(SceneObject thing)
    {
        if ((CullingMask & 1 << thing.Layer) == 0)
            return false;
        if (Subjects is not { } subjects)
            return true;
        foreach (SceneObject subject in subjects)
            if (thing == subject || thing.IsBelow(subject))
                return true;
        return false;
    }

    /// <summary>Finds a place in the picture: x and y are 0..1 from its lower left, z is the depth in metres.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        Vector3 p = Transform.Rotation.Inverse().Rotate(world - Transform.Position);
        float half = HalfHeight * (p.Z == 0 ? 1e-6f : p.Z);
        return new Vector3(0.5f + p.X / (2 * half * Aspect), 0.5f + p.Y / (2 * half), p.Z);
    }

    /// <summary>Whether a place lies in its picture, even if something stands before it.</summary>
    /// <param name="border">Part of the picture on each side that doesn't count; negative for one around it that does.</param>
    public bool HasInPicture(Vector3 world, float border = 0)
    {
        Vector3 seen = ToViewport(world);
        return seen.Z > 0 && MathF.Max(MathF.Abs(seen.X - 0.5f), MathF.Abs(seen.Y - 0.5f)) < 0.5f - border;
    }
}
