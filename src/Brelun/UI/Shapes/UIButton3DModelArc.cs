namespace Brelun.UI;

/// <summary>A widget's shape that is a piece of a ring, with a thin frame outside if it has a material for one.</summary>
public sealed class UIButton3DModelArc : UI3DModel
{
    private const float k_frameWidth = 0.00025f;
    private const float k_widestPicture = 0.75f, k_highestPicture = 0.9f;

    /// <summary>How many times as large a photograph is at least as when the box around its things fits in: its corners are mostly empty.</summary>
    private const float k_leastZoom = 1.1f;

    private static readonly Vector2 s_largestPicture = new(0.046f, 0.036f);

    [Authored(optional: true)] public int segments = 2;
    [Authored(optional: true)] public float innerRadius = 0.04f, outerRadius = 0.1f, width = 0.04f;

    /// <summary>Turn about z in degrees.</summary>
    [Authored(optional: true)] public float angle;

    [Authored(optional: true)] public Material? m_frameMaterial;

    /// <summary>What there is between its sides, half way from the inner to the outer edge.</summary>
    internal float MiddleWidth => segments < 2 ? 2 * outerRadius : (innerRadius + outerRadius) * MathF.Sin(MathF.PI / segments);

    /// <summary>Room for what is shown in the middle of it, away from its slanting sides.</summary>
    internal Vector2 Room =>
        Vector2.Min(new Vector2(MiddleWidth * k_widestPicture, MathF.Min(outerRadius - innerRadius, MiddleWidth * k_highestPicture)), s_largestPicture);

    private ArcModelGenerator m_arcModel = null!;
    private ArcModelGenerator? m_modelFrame;

    protected override void OnCreated()
    {
        // The model looks for what draws it before the arc has made it.
        if (Get<MeshRenderer>() is null)
            SceneObject.Add<MeshRenderer>();
        m_arcModel = Get<ArcModelGenerator>() ?? SceneObject.Add<ArcModelGenerator>();
        base.OnCreated();
        BuildFrame(m_frameMaterial);
    }

    protected override void OnStart()
    {
        UpdateData();
        base.OnStart();
    }

    public void setAngle(float degrees)
    {
        angle = degrees;
        m_arcModel.setAngle(degrees);
        m_modelFrame.OrNull()?.setAngle(0);
    }

    public void UpdateData()
    {
        Shape(m_arcModel, innerRadius, outerRadius);
        setAngle(angle);
        GetOwner().OrNull()?.On3DModelChanged();
        if (m_modelFrame.IsAlive())
            Shape(m_modelFrame, outerRadius, outerRadius + k_frameWidth);
    }

    /// <summary>Half way between its ends and between its radii, from the middle of the ring on.</summary>
    internal Vector2 Middle => FindMiddle(angle);

    /// <summary>How far a place is from the piece's inner and outer edge and from its two sides.</summary>
    internal (float Inner, float Outer, float Left, float Right) FindRoomAround(Vector2 place)
    {
        float radius = place.Length();
        return (innerRadius > 0 ? radius - innerRadius : float.MaxValue, outerRadius - radius,
            segments < 2 ? float.MaxValue : Beside(angle + 360f / segments), segments < 2 ? float.MaxValue : -Beside(angle));

        float Beside(float joint)
        {
            (float sin, float cos) = MathF.SinCos(joint * Scalar.k_degToRad);
            return place.X * sin - place.Y * cos;
        }
    }

    /// <summary>A flat piece of the same shape, a little smaller, around the middle of this one. The photograph fills it, and what doesn't fit is cut off.</summary>
    internal Mesh CutPicture(FramedPhoto photo)
    {
        // On a whole ring the picture takes the quarter around the middle.
        (int pieces, float start) = segments == 1 ? (4, angle + 135) : (segments, angle);
        (float sin, float cos) = MathF.SinCos(start * Scalar.k_degToRad);
        Vector2[] outline = [.. ArcLook.FindFace(m_arcModel, pieces).Select(point => new Vector2(point.X * cos - point.Y * sin, point.X * sin + point.Y * cos) - Middle)];
        var things = new Vector2(photo.Filled.X, photo.Filled.Y / photo.Aspect) / 2;
        float filling = 2 * outline.Max(point => MathF.Max(MathF.Abs(point.X), MathF.Abs(point.Y) * photo.Aspect));
        var picture = new Vector2(1, 1 / photo.Aspect) * MathF.Max(filling, k_leastZoom * FindTouching(outline, things));
        return new Mesh("Picture")
        {
            Vertices = [.. outline.Select(static point => new Vector3(point, 0))],
            Normals = [.. outline.Select(static _ => -Vector3.UnitZ)],
            TexturePoints = [.. outline.Select(point => new Vector2(0.5f + point.X / picture.X, 0.5f - point.Y / picture.Y))],
            SubMeshes = [Outlines.Triangulate(outline)],
        };
    }

    /// <summary>How many times as large a box around the middle touches the outline.</summary>
    private static float FindTouching(Vector2[] outline, Vector2 half)
    {
        const int parts = 16;
        float least = float.MaxValue;
        for (int i = 0; i < outline.Length; i++)
            for (int k = 0; k < parts; k++)
            {
                Vector2 place = Vector2.Abs(Vector2.Lerp(outline[i], outline[(i + 1) % outline.Length], (float)k / parts)) / half;
                least = MathF.Min(least, MathF.Max(place.X, place.Y));
            }
        return least;
    }

    /// <summary>Makes the frame. Does nothing when there is one, or no material.</summary>
    public void BuildFrame(Material? material)
    {
        if (m_modelFrame.IsAlive() || material is null)
            return;
        m_frameMaterial = material;
        m_modelFrame = World.CreateObject("ArcFrame", SceneObject).Add<ArcModelGenerator>();
        m_modelFrame.SetMaterial(material);
    }

    /// <summary>The middle of the piece, on its front.</summary>
    public override Vector3 GetCenterWorldPosition() => Transform.ToWorldPoint(new Vector3(FindMiddle(0), -width / 2));

    /// <summary>The middle of a piece that begins at this angle; half its span counts in whole degrees.</summary>
    private Vector2 FindMiddle(float from)
    {
        if (segments == 1 && innerRadius == 0)
            return default;
        int halfAngle = segments == 0 ? 0 : 360 / segments / 2;
        (float sin, float cos) = MathF.SinCos((from + halfAngle) * Scalar.k_degToRad);
        return (innerRadius + outerRadius) / 2 * new Vector2(cos, sin);
    }

    private void Shape(ArcModelGenerator arc, float inner, float outer)
    {
        arc.segments = segments;
        arc.innerRadius = inner;
        arc.outerRadius = outer;
        arc.width = width;
        arc.UpdateData();
    }
}
