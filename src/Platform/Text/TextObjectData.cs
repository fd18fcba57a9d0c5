namespace Platform.Text;

/// <summary>Says how a text was made, on every generated text object. Frees its mesh together with the object.</summary>
public sealed class TextObjectData : Component
{
    private Mesh? m_mesh;
    private bool m_isRuntimeGenerated;

    public float Size { get; private set; }
    public float ExtrudeDepth { get; private set; }
    public int Resolution { get; private set; }
    public float CharacterSpacing { get; private set; }
    public float LineSpacing { get; private set; }
    public float LineWidth { get; private set; }

    public void SetData(float size, float extrudeDepth, int resolution, float characterSpacing, float lineSpacing, float lineWidth)
    {
        Size = size;
        ExtrudeDepth = extrudeDepth;
        Resolution = resolution;
        CharacterSpacing = characterSpacing;
        LineSpacing = lineSpacing;
        LineWidth = lineWidth;
    }

    public void SetIsRuntimeGenerated(bool isGenerated) => m_isRuntimeGenerated = isGenerated;

    /// <summary>The mesh that the text is written into, made when first asked for.</summary>
    internal Mesh MeshFor(MeshRenderer renderer) => m_mesh = renderer.Mesh ??= new Mesh("Text");

    /// <summary>Gives the text another mesh in place of the one that it has.</summary>
    internal void Take(MeshRenderer renderer, Mesh mesh)
    {
        renderer.Mesh?.Destroy();
        m_mesh = renderer.Mesh = mesh;
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (TextObjectData)source;
        SetData(original.Size, original.ExtrudeDepth, original.Resolution, original.CharacterSpacing, original.LineSpacing, original.LineWidth);
        m_isRuntimeGenerated = original.m_isRuntimeGenerated;
        // The next text is written into the mesh, so two objects can't share one.
        if (m_isRuntimeGenerated && SceneObject.Get<MeshRenderer>() is { Mesh: { } mesh } renderer)
            m_mesh = renderer.Mesh = mesh.Clone();
    }

    protected override void OnDestroyed()
    {
        if (m_isRuntimeGenerated)
            m_mesh?.Destroy();
    }
}
