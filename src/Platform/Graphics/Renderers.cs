namespace Platform.Graphics;

/// <summary>Something that is drawn. Its enabled flag shows and hides it.</summary>
public abstract class Renderer : Component
{
    /// <summary>Shared materials, one for each part of the mesh; the last one serves all further parts.</summary>
    public Material[] Materials { get; set; } = [];

    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set
        {
            if (value != Material)
                Materials = value is null ? [] : [value, .. Materials.Skip(1)];
        }
    }

    public bool CastsShadows { get; set; } = true;
    public bool ReceivesShadows { get; set; } = true;

    /// <summary>It is only for the eye, as the back of a picture: whoever measures or copies the object leaves it out.</summary>
    public bool IsBacking { get; set; }

    /// <summary>World box with the present transform.</summary>
    public abstract Bounds WorldBounds { get; }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (Renderer)source;
        Materials = [.. original.Materials];
        CastsShadows = original.CastsShadows;
        ReceivesShadows = original.ReceivesShadows;
        IsBacking = original.IsBacking;
    }
}

/// <summary>Draws a mesh.</summary>
public abstract class SurfaceRenderer : Renderer
{
    public Mesh? Mesh { get; set; }

    /// <summary>How much of each of the mesh's other shapes is mixed in. Missing ones are 0.</summary>
    public float[] MorphWeights { get; set; } = [];

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (SurfaceRenderer)source;
        Mesh = original.Mesh;
        MorphWeights = [.. original.MorphWeights];
    }
}

public sealed class MeshRenderer : SurfaceRenderer
{
    public override Bounds WorldBounds => LocalBounds.Transformed(Transform.ToWorld);

    private Bounds LocalBounds
    {
        get
        {
            Bounds box = Mesh?.Bounds ?? default;
            MorphTarget[] targets = Mesh?.MorphTargets ?? [];
            for (int i = 0; i < Math.Min(targets.Length, MorphWeights.Length); i++)
                if (MorphWeights[i] != 0)
                    box = new Bounds(box.Center + targets[i].Reach.Center * MorphWeights[i], box.Extents + targets[i].Reach.Extents * MathF.Abs(MorphWeights[i]));
            return box;
        }
    }
}

/// <summary>A band through points that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    public Vector3[] Points { get; set; } = [];

    /// <summary>How many of the points count; all by default.</summary>
    public int? Count { get; set; }

    /// <summary>Point of a line before which there is a gap: nothing is drawn from the one before to it.</summary>
    public int? Gap { get; set; }

    public bool IsInWorldSpace { get; set; }
    public float StartWidth { get; set; } = 0.002f;
    public float EndWidth { get; set; } = 0.002f;
    public Colour StartColour { get; set; } = Colour.White;
    public Colour EndColour { get; set; } = Colour.White;

    /// <summary>How much of its colour's alpha each point has; all of it by default.</summary>
    public float[]? Strengths { get; set; }

    public override Bounds WorldBounds
    {
        get
        {
            Bounds box = Bounds.FromPoints(Points.AsSpan(0, Math.Min(Count ?? Points.Length, Points.Length)));
            return (IsInWorldSpace ? box : box.Transformed(Transform.ToWorld)).Grown(MathF.Max(StartWidth, EndWidth) / 2);
        }
    }
}
