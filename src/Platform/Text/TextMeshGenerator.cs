namespace Platform.Text;

/// <summary>
/// Makes extruded texts. A text object carries a <see cref="MeshRenderer"/> with two materials, faces and sides, and a
/// <see cref="TextObjectData"/>. Get it with <c>World.Service&lt;TextMeshGenerator&gt;()</c>.
/// </summary>
public sealed class TextMeshGenerator
{
    private const string k_plates = "Plates";

    private readonly TextLayout m_layout = new();
    private WrittenText? m_written;

    /// <summary>Material of faces. The letters bring their own colours.</summary>
    public Material DefaultMaterial { get; } = new(Shading.Interface, Colour.White);

    /// <summary>Material of sides. The same as for faces, so that a text is drawn at one go.</summary>
    public Material DefaultEdgeMaterial => DefaultMaterial;

    public SceneObject MakeText(string text, in TextStyle style, Material? front = null, Material? edge = null, SceneObject? parent = null)
    {
        SceneObject textObject = World.Current.CreateObject("Text", parent);
        textObject.Add<MeshRenderer>().CastsShadows = style.IsSolid;
        textObject.Add<TextObjectData>();
        UpdateText(textObject, text, style, front, edge);
        return textObject;
    }

    public void UpdateText(SceneObject? textObject, string text, in TextStyle style, Material? front = null, Material? edge = null)
    {
        if (!textObject.IsAlive() || textObject.Get<MeshRenderer>() is not { } renderer || textObject.Get<TextObjectData>() is not { } data)
        {
            Log.Error("There is no text object to update");
            return;
        }
        WrittenText? written = m_written?.IsOf(text, style) == true ? m_written : null;
        m_written = null;
        if (written is null)
        {
            m_layout.Arrange(text, style);
            TextMeshWriter.Write(m_layout.Letters, style, data.MeshFor(renderer));
        }
        else
            data.Take(renderer, written.Letters);
        data.SetData(style.Size, style.Depth, (int)(style.IsSolid ? GlyphDetail.Fine : GlyphDetail.Coarse), style.LetterSpacing, style.LineSpacing, style.LineWidth);
        if (style.IsSolid)
            UpdatePlates(textObject, style, written);
        UpdateMaterials(textObject, true, front ?? DefaultMaterial, edge ?? DefaultEdgeMaterial);
    }

    public void UpdateMaterials(SceneObject textObject, bool separateEdge, Material front, Material side)
    {
        if (textObject.Get<MeshRenderer>() is not { } renderer)
            return;
        Material[] old = renderer.Materials;
        if (old.Length != (separateEdge ? 2 : 1) || old[0] != front || separateEdge && old[1] != side)
            renderer.Materials = separateEdge ? [front, side] : [front];
        textObject.FindChild(k_plates)?.Get<MeshRenderer>()?.Material = side;
    }

    /// <summary>What the text will take up, without making anything.</summary>
    public TextSize Measure(string text, in TextStyle style)
    {
        m_layout.Arrange(text, style);
        return m_layout.Size;
    }

    /// <summary>The place between letters that is nearest to a point of the text, counted in what is shown of it.</summary>
    public int FindPlace(string text, in TextStyle style, Vector2 point)
    {
        m_layout.Arrange(text, style);
        return m_layout.FindPlace(point);
    }

    /// <summary>Takes a text that was made beside the scene: the next update with this text and style only has to show it.</summary>
    public void Use(WrittenText written) => m_written = written;

    /// <summary>How many corners a solid text will have, without making it.</summary>
    public long CountCorners(string text, in TextStyle style)
    {
        m_layout.Arrange(text, style);
        return TextMeshWriter.CountPoints(m_layout.Letters, style);
    }

    /// <summary>Makes the shapes of these letters ahead of their first use.</summary>
    public void Prime(string letters, int font) => Measure(letters, new TextStyle { Font = font });

    private void UpdatePlates(SceneObject textObject, in TextStyle style, WrittenText? written)
    {
        SceneObject? plates = textObject.FindChild(k_plates);
        if (style.PlateColour.A == 0)
        {
            plates?.Destroy();
            return;
        }
        if (plates is null)
        {
            plates = World.Current.CreateObject(k_plates, textObject);
            plates.Layer = textObject.Layer;
            plates.Add<MeshRenderer>(renderer => renderer.IsBacking = true);
            plates.Add<TextObjectData>().SetIsRuntimeGenerated(true);
        }
        (TextObjectData data, MeshRenderer shown) = (plates.Get<TextObjectData>()!, plates.Get<MeshRenderer>()!);
        if (written is null)
            TextMeshWriter.WritePlates(m_layout.Letters, style, data.MeshFor(shown));
        else
            data.Take(shown, written.Plates);
    }
}
