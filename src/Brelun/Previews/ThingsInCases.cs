namespace Brelun.Previews;

/// <summary>Previews behind glass.</summary>
internal static class ThingsInCases
{
    /// <summary>A thing that can be pressed, and taken out once it may be.</summary>
    internal static ButtonWithCase ThingButton(this Ui ui, float height, Action onClick)
    {
        var button = ui.ThingButton<ButtonWithCase>(height, onClick, out UICase hollow);
        button.m_case = hollow;
        return button;
    }

    /// <summary>The preview may still be loading. It stays its pool's.</summary>
    /// <param name="whole">What the thing is one of, as "8 things": nobody shall think that the others are lost.</param>
    internal static void Show(this UICase hollow, VoxelPreviewController preview, string whole = "")
    {
        hollow.Clear();
        if (preview.Photo is { } photo)
        {
            hollow.ShowPicture(photo);
            return;
        }
        preview.SetIsSpinning(false);
        preview.SetLocalScale(Vector3.One);
        preview.Transform.LocalScale = Vector3.One;
        hollow.Show(preview.SceneObject, Bounds.FromSize(Vector3.Zero, preview.GetSize()), preview.FrontAngle);
        hollow.m_note.SetPlainText(whole.Length > 0 ? $"One of {whole}" : "");
    }
}
