namespace Brelun.Xr;

/// <summary>A place from which one sees the toy that one drives.</summary>
public interface I_ToyView
{
    /// <summary>Where the camera is now. Asked in each frame, once the toy stands where it will be drawn.</summary>
    /// <param name="look">Degrees by which the user has turned the view, to the right and up.</param>
    Pose Find(Vector2 look, float delta);

    /// <summary>Height of the view in degrees.</summary>
    float FieldOfView { get; }

    /// <summary>Metres from which on it sees things; null for those of the user's own eyes.</summary>
    float? Near => null;

    /// <summary>Forgets what the view had to do with its old place, as the toy was put elsewhere.</summary>
    void StartAnew() { }
}

public interface I_HasToyViews
{
    /// <summary>The view that was chosen. Without one, the camera follows the toy as it does all others.</summary>
    I_ToyView? View { get; }
}
