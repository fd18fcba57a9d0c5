namespace Brelun.UI;

/// <summary>A text as a picture that can be scanned.</summary>
public sealed class UICodePicture : Component
{
    [Authored] public MeshRenderer m_face = null!;

    protected override void OnDestroyed() => Clear();

    public void Show(string text)
    {
        Clear();
        m_face.Material = new Material(Shading.Unlit, Colour.White) { Texture = ScanCode.Draw(text, UiStyle.s_ink.ToBytes(), UiStyle.s_cream.ToBytes()) };
    }

    private void Clear() => m_face.Material?.Texture?.Destroy();
}
