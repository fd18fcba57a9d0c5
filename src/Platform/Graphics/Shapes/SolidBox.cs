namespace Platform.Graphics;

/// <summary>A box of a model, in the model's frame. Its edges are rounded by a third of the smallest side.</summary>
public readonly record struct SolidBox(Vector3 Size, Vector3 Center, Quaternion Turn)
{
    internal SolidBox Mirrored => new(Size, Center with { X = -Center.X }, Turn with { Y = -Turn.Y, Z = -Turn.Z });

    /// <summary>How far a point is from the surface; negative inside.</summary>
    public float DistanceTo(Vector3 point)
    {
        float round = MathF.Min(Size.X, MathF.Min(Size.Y, Size.Z)) / 3;
        Vector3 outside = Vector3.Abs(Turn.Inverse().Rotate(point - Center)) - Size / 2 + new Vector3(round);
        return Vector3.Max(outside, Vector3.Zero).Length() + MathF.Min(MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z)), 0) - round;
    }
}
