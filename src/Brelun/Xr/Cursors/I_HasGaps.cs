namespace Brelun.Xr;

/// <summary>A thing whose box is larger than what is seen of it, as that of a word or a model: who points past its parts means what is behind.</summary>
public interface I_HasGaps
{
    /// <summary>Whether a ray meets no part of it within a length.</summary>
    bool IsInGap(in Ray ray, float length);

    /// <summary>How far a word is seen beyond its box on each side, in metres: as far as the plates behind letters reach. Null for all else.</summary>
    Vector3? Rim => null;

    /// <summary>Boxes around its parts, in its own frame; none for what counts as a whole.</summary>
    IReadOnlyList<Bounds> Boxes => [];

    Transform OwnFrame => ((Component)this).Transform;

    /// <summary>The same in the world, as if everything were turned about a point.</summary>
    IEnumerable<Bounds> BoxesTurned(Vector3 about, Quaternion turn)
    {
        Matrix4x4 frame = OwnFrame.ToWorld * Matrix4x4.CreateTranslation(-about) * Matrix4x4.CreateFromQuaternion(turn)
            * Matrix4x4.CreateTranslation(about);
        return Boxes.Select(box => box.Transformed(frame));
    }

    /// <summary>Whether a ray passes so near to its parts that nobody means the wall behind it.</summary>
    bool IsBeside(in Ray ray, float length)
    {
        const float near = 0.025f;
        const int sides = 6;
        if (Boxes is [] || !IsInGap(ray, length))
            return true;
        Quaternion turn = Rotation.LookRotation(ray.Direction);
        for (int i = 0; i < sides; i++)
        {
            (float y, float x) = MathF.SinCos(i * MathF.Tau / sides);
            if (!IsInGap(ray with { Direction = Vector3.Normalize(turn.Rotate(new Vector3(near * x, near * y, 1))) }, length))
                return true;
        }
        return false;
    }

    /// <summary>How far away the first of these boxes is that a ray meets; null if there is none.</summary>
    float? FindPart(in Ray ray, float length)
    {
        Vector3 from = OwnFrame.ToLocalPoint(ray.Origin);
        var own = new Ray(from, OwnFrame.ToLocalPoint(ray.At(length)) - from);
        return Bounds.FindNearest(Boxes, own) is < 1 and var part ? part * length : null;
    }
}
