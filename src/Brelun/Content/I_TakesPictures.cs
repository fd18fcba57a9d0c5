namespace Brelun.Content;

/// <summary>Part of a window on which people drop pictures that don't belong into the room.</summary>
public interface I_TakesPictures
{
    bool TakesPictures { get; }
    void TakePicture(byte[] file);
}
