namespace Brelun.UI;

[Pending]
public class UIText3D : Component, I_UIText
{
    public string m_text = "";
    public float m_size = 0.01f;
    public float m_depth = 0.0075f;
    public TextJustify m_alignment = TextJustify.Center;

    public void SetText(string text) => m_text = text;
    public void SetText(string text, Material? frontMaterial, Material? sideMaterial) => m_text = text;
    public string GetTextString() => m_text;
    public void Clone(UIText3D destination) => destination.m_text = m_text;
    public Bounds GetTextBoundsUnscaled() => default;
    public void SetInteractionEnabled(bool isEnabled) { }
    public void SetActive(bool value) => SceneObject.SetActive(value);
    public bool GetActive() => SceneObject.IsActive;
    public Rect GetRect() => throw new NotSupportedException();
    public SceneObject GetSceneObject() => SceneObject;

    public enum TextJustify { Left = 0, Center = 1, Right = 2 }
}
