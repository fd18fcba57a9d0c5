namespace Brelun.Core;

/// <summary>
/// What all of the code asks now and then, of views, bounds, texts and pictures. Folders above add what speaks of their
/// own things.
/// </summary>
public static partial class GameUtils
{
    internal static Camera Eye => DeviceManager.Instance.Eye;
    internal static Pose EyePose => new(Eye.Transform.Position, Eye.Transform.Rotation);

    /// <summary>Turns a stick's way into one as the user sees it: x to the right, z ahead, both level.</summary>
    public static Vector3 MakeCamRelative(Vector3 input) => MakeCamRelative(input, Eye.Transform);

    internal static Vector3 MakeCamRelative(Vector3 input, Transform eye)
    {
        return Level(eye.Right) * input.X + Vector3.UnitY * input.Y + Level(eye.Forward) * input.Z;

        static Vector3 Level(Vector3 direction) => (direction with { Y = 0 }).NormalisedOrZero();
    }

    /// <summary>A point at this distance, off the view direction by one angle, to a side drawn from the arc. Degrees.</summary>
    public static Vector3 GetPointAroundCamFwdInArc(float distanceAway, float separationAngle, float minArcAngle, float maxArcAngle)
    {
        Transform eye = Eye.Transform;
        float side = minArcAngle + World.Current.Random.NextSingle() * (maxArcAngle - minArcAngle);
        Vector3 axis = Rotation.AngleAxis(side, eye.Forward).Rotate(Vector3.UnitY);
        return eye.Position + Rotation.AngleAxis(separationAngle, axis).Rotate(eye.Forward) * distanceAway;
    }

    /// <summary>The distance at which letters that small can still be read: nearer where the picture has few points.</summary>
    /// <param name="capital">Height of the smallest capital letters.</param>
    internal static float FindReadingDistance(float distance, float capital)
    {
        const float leastPoints = 8.67f;
        return MathF.Min(distance, capital * Eye.Height / (2 * Eye.HalfHeight * leastPoints));
    }

    internal static void TurnToEyes(Transform part) => part.Rotation = Rotation.LookRotation(part.Position - Eye.Transform.Position);

    /// <summary>The nearest place at which all of a window is seen that faces the user.</summary>
    public static Vector3 KeepInView(Vector3 place, Vector2 size)
    {
        Camera eye = Eye;
        Vector3 seen = eye.Transform.ToLocalPoint(place);
        if (seen.Z <= 0)
            return place;
        float high = MathF.Max(eye.HalfHeight * seen.Z - size.Y / 2, 0), wide = MathF.Max(eye.HalfHeight * eye.Aspect * seen.Z - size.X / 2, 0);
        return eye.Transform.ToWorldPoint(new Vector3(Math.Clamp(seen.X, -wide, wide), Math.Clamp(seen.Y, -high, high), seen.Z));
    }

    /// <summary>Where a window that faces the user hides nothing of a thing: right of it, or left where the view ends.</summary>
    /// <param name="window">Around its place.</param>
    internal static Vector3 FindPlaceBeside(Bounds thing, Rect window, float distance, float gap) =>
        Eye.Transform.ToWorldPoint(new Vector3(FindPlaceInView(thing, window, distance, gap), distance));

    /// <summary>Where a window hides nothing of a thing, measured from the middle of the view.</summary>
    internal static Vector2 FindPlaceInView(Bounds thing, Rect window, float distance, float gap)
    {
        Camera eye = Eye;
        (Vector2 least, Vector2 most) = FindAreaInView(thing, distance);
        float high = eye.HalfHeight * distance, wide = high * eye.Aspect;
        float right = most.X + gap - window.X, left = least.X - gap - window.MaxX;
        bool isRight = right + window.MaxX <= wide || wide - most.X > wide + least.X;
        float x = Clamp(isRight ? right : left, window.X, window.MaxX, wide), y = Clamp((least.Y + most.Y) / 2, window.Y, window.MaxY, high);
        return new Vector2(x, y);

        static float Clamp(float at, float from, float to, float edge) => MathF.Max(MathF.Min(at, edge - to), -edge - from);
    }

    /// <summary>
    /// What a window that opens leaves free around the mouse, a metre ahead: nobody shall press what has just come there. Nothing
    /// while hands point.
    /// </summary>
    internal static Rect[] FindMouse()
    {
        const float width = 0.04f;
        Camera eye = Eye;
        return eye.World.Xr.Rig.IsLedByMouse
            ? [Rect.Around((eye.World.Desk.Position * 2 - Vector2.One) * new Vector2(eye.Aspect, 1) * eye.HalfHeight, new Vector2(width))]
            : [];
    }

    /// <summary>What a box covers of the view, in metres at this distance before the eyes.</summary>
    /// <param name="frame">In which the box stands; by default the world.</param>
    internal static (Vector2 Least, Vector2 Most) FindAreaInView(Bounds box, float distance, Transform? frame = null) =>
        FindAreaSeenFrom(EyePose, box, distance, frame);

    /// <summary>What a box covers of the view of other eyes, in metres at this distance before them.</summary>
    internal static (Vector2 Least, Vector2 Most) FindAreaSeenFrom(in Pose eye, Bounds box, float distance, Transform? frame = null)
    {
        const float nearest = 0.1f;
        Vector2 least = new(float.MaxValue), most = -least;
        for (int i = 0; i < 8; i++)
        {
            Vector3 corner = box.Corner(i);
            Vector3 seen = eye.ToLocal(frame?.ToWorldPoint(corner) ?? corner);
            Vector2 point = new Vector2(seen.X, seen.Y) * (distance / MathF.Max(seen.Z, nearest));
            (least, most) = (Vector2.Min(least, point), Vector2.Max(most, point));
        }
        return (least, most);
    }

    /// <summary>How far a point lies below the view, in metres at its distance. Negative within the view.</summary>
    internal static float FindWayBelowView(Vector3 point)
    {
        Vector3 seen = Eye.Transform.ToLocalPoint(point);
        return -seen.Y - seen.Z * Eye.HalfHeight;
    }

    /// <param name="extraPadding">Widens the picture on every side by this part of it.</param>
    public static bool IsInCameraView(Vector3 worldPosition, Camera camera, float extraPadding) => camera.HasInPicture(worldPosition, -extraPadding);
}
