namespace Platform.Graphics;

/// <summary>A box of a model, in the model's frame.</summary>
public readonly record struct SolidBox(Vector3 Size, Vector3 Center, Quaternion Turn)
{
    internal SolidBox Mirrored => new(Size, Center with { X = -Center.X }, Turn with { Y = -Turn.Y, Z = -Turn.Z });

    /// <summary>From its surface; negative inside.</summary>
    public float DistanceTo(Vector3 point)
    {
        Vector3 outside = Vector3.Abs(Turn.Inverse().Rotate(point - Center)) - Size / 2;
        return Vector3.Max(outside, Vector3.Zero).Length() + MathF.Min(MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z)), 0);
    }
}
