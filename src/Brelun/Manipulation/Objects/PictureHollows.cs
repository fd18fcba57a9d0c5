namespace Brelun.Manipulation;

internal static class PictureHollows
{
    /// <summary>A hollow with a picture that the user can pull out into the room. Below the picture stands what to do.</summary>
    internal static UIButtonWithDeployablePreview PictureHollow(this Ui ui, float height, out UIPictureFrame frame, out UIText3D hint)
    {
        var button = ui.PictureHollow<UIButtonWithDeployablePreview>(height, out frame, out hint);
        (button.m_iconLocalPositionOffset, button.m_iconLocalScale) = (Vector3.Zero, Vector3.One);
        return button;
    }
}
