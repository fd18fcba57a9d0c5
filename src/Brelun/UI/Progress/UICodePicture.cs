namespace Brelun.UI;

/// <summary>A text as a picture that can be scanned.</summary>
public sealed class UICodePicture : Component
{
    [Authored] public MeshRenderer m_face = null!;

    protected override void OnDestroyed() => Clear();

    public void Show(string text) => Show(ScanCode.Draw(text, UiStyle.s_ink.ToBytes(), UiStyle.s_cream.ToBytes()));

    /// <summary>A picture in which a code may be. It is freed with this.</summary>
    internal void Show(Texture picture)
    {
        Clear();
        m_face.Material = new Material(Shading.Unlit, Colour.White) { Texture = picture };
    }

    private void Clear() => m_face.Material?.Texture?.Destroy();
}
