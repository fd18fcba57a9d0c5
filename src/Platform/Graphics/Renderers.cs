namespace Platform.Graphics;

/// <summary>Something that is drawn. Its enabled flag shows and hides it.</summary>
public abstract class Renderer : Component
{
    /// <summary>Shared materials, one for each part of the mesh; the last one serves all further parts.</summary>
    public Material[] Materials { get; set; } = [];

    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set => Materials = value is null ? [] : [value, .. Materials.Skip(1)];
    }

    public bool CastsShadows { get; set; } = true;
    public bool ReceivesShadows { get; set; } = true;

    /// <summary>World box with the present transform.</summary>
    public abstract Bounds WorldBounds { get; }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (Renderer)source;
        Materials = [.. original.Materials];
        CastsShadows = original.CastsShadows;
        ReceivesShadows = original.ReceivesShadows;
    }
}

public sealed class MeshRenderer : Renderer
{
    public Mesh? Mesh { get; set; }

    public override Bounds WorldBounds => (Mesh?.Bounds ?? default).Transformed(Transform.ToWorld);

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        Mesh = ((MeshRenderer)source).Mesh;
    }
}

/// <summary>A band through points that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    public Vector3[] Points { get; set; } = [];

    /// <summary>How many of the points count; all by default.</summary>
    public int? Count { get; set; }

    public bool IsInWorldSpace { get; set; }
    public float StartWidth { get; set; } = 0.002f;
    public float EndWidth { get; set; } = 0.002f;
    public Colour StartColour { get; set; } = Colour.White;
    public Colour EndColour { get; set; } = Colour.White;

    public override Bounds WorldBounds
    {
        get
        {
            Bounds box = Bounds.FromPoints(Points.AsSpan(0, Math.Min(Count ?? Points.Length, Points.Length)));
            return (IsInWorldSpace ? box : box.Transformed(Transform.ToWorld)).Grown(MathF.Max(StartWidth, EndWidth) / 2);
        }
    }
}
