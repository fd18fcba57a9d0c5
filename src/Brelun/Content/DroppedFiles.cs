namespace Brelun.Content;

/// <summary>What a person drops on the window from elsewhere comes to stand where it was dropped.</summary>
public sealed class DroppedFiles : Singleton<DroppedFiles>
{
    private const long k_largest = 512L * 1024 * 1024;
    private const float k_farthest = 10;
    private const float k_inFrontOfEyes = 1.2f;

    /// <summary>Seconds in which all files of one drop come, one after the other.</summary>
    private const float k_longestDrop = 0.3f;

    /// <summary>Times the size of a picture.</summary>
    private const float k_besideEachOther = 1.1f;

    private (Vector2 Mouse, double Time, int Count) m_drop;

    protected override void OnCreated() => World.FileDropped += Take;
    protected override void OnDestroyed() => World.FileDropped -= Take;

    private void Take(string path, Vector2 mouse)
    {
        bool isCompanion = m_drop.Count > 0 && mouse == m_drop.Mouse && World.Clock.Time - m_drop.Time < k_longestDrop;
        m_drop = (mouse, World.Clock.Time, isCompanion ? m_drop.Count + 1 : 1);
        (Vector3 point, Vector3 normal) = FindPlace(mouse, m_drop.Count - 1);
        World.Background.Run(this, () => Read(path), file => Bring(file, Path.GetFileNameWithoutExtension(path), point, normal), failure =>
        {
            Log.Warning($"A dropped file can't be read: {failure.Message}");
            FloatingTextManager.Instance.Display("This file can't be read");
        });
    }

    /// <summary>Of a file that was read, but could not be brought into the data folder.</summary>
    internal static void TellWhyNot(Exception failure)
    {
        Log.Warning($"A dropped file can't be shown: {failure.Message}");
        bool isFull = failure is IOException and not EndOfStreamException;
        FloatingTextManager.Instance.Display(isFull ? "There is no room for it:<br>is the disk full?" : "This file can't be read");
    }

    private static byte[] Read(string path) =>
        new FileInfo(path).Length <= k_largest ? File.ReadAllBytes(path) : throw new IOException("It is too large");

    private void Bring(byte[] file, string title, Vector3 point, Vector3 normal)
    {
        if (QRCodeTrackingManager.Instance is { Desktop: { } codes } reader && reader.IsInOperation() && DroppedPicture.ExtensionOf(file) is not null)
            codes.Enter(file);
        else if (ModelArchive.MayBe(file))
            DroppedModels.Bring(this, file, title, point, normal);
        else if (DroppedPicture.ExtensionOf(file) is { } extension)
            DroppedPicture.Bring(this, file, title, extension, point, normal);
        else
            FloatingTextManager.Instance.Display("This kind of file<br>can't be shown");
    }

    /// <summary>What is seen there, behind all windows, and which way its surface looks.</summary>
    /// <param name="companions">That were dropped with it: they go to its right and left.</param>
    private (Vector3 Point, Vector3 Normal) FindPlace(Vector2 mouse, int companions)
    {
        Ray ray = Aim.Find(World, mouse).Ray;
        (Vector3 Point, Vector3 Normal) place = FindSeen(ray);
        if (companions == 0)
            return place;
        float steps = (companions + 1) / 2 * (companions % 2 == 0 ? -1 : 1) * k_besideEachOther;
        Vector3 aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, ray.Direction)) * steps * GameManager.Instance.GetDefaultImageSize();
        return FindSeen(new Ray(ray.Origin, Vector3.Normalize(place.Point + aside - ray.Origin)));
    }

    private (Vector3 Point, Vector3 Normal) FindSeen(in Ray ray)
    {
        if (World.Physics.Raycast(ray, k_farthest, out RayHit seen, Layers.k_solid, triggers: false, Aim.s_canPointAt))
            return (seen.Point, seen.Normal);
        return (ray.At(k_inFrontOfEyes), -ray.Direction);
    }
}
