using System.Security.Cryptography;
using System.Text;

namespace Brelun.Menus;

/// <summary>
/// Samples that come with the program lie in the same slots as what the user saves. A new version replaces only those
/// that nobody has changed or deleted.
/// </summary>
public sealed partial class InventoryStorage
{
    /// <summary>The last version in which the folder of samples was written with a capital letter.</summary>
    private const string k_lastWithCapital = "0.51.0.0";

    private string VersionName => $"{m_directoryRoot}/samplesVersion";

    /// <summary>Name of the file with a line for each sample: its digest, a blank and its name.</summary>
    private string DigestsName => $"{m_directoryRoot}/samplesDigests";

    private void UpdateSamples()
    {
        World world = World.Current;
        string samples = $"{(DeviceManager.Instance.GetDeviceConfiguration().samplesDirectory is { Length: > 0 } folder ? folder : "samples")}/{m_directoryRoot}";
        try
        {
            string? version = ReadText(VersionName);
            if (version == AppVersion.Text || !world.Shipped.HasFolder(samples))
                return;
            if (version is null || string.CompareOrdinal(version, k_lastWithCapital) <= 0)
                Files.MoveDirectory($"{m_directoryRoot}/Samples", $"{m_directoryRoot}/samples");
            CopySamples(samples);
            // Only now: a copy that failed is tried again.
            WriteText(VersionName, AppVersion.Text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Couldn't copy the samples of {m_directoryRoot}: {e.Message}");
        }
    }

    private void CopySamples(string samples)
    {
        World world = World.Current;
        Dictionary<string, string> digests = (ReadText(DigestsName) ?? "").Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(line => line.Split(' ', 2)).ToDictionary(parts => parts[1], parts => parts[0]);
        foreach (string sample in world.Shipped.List(samples))
        {
            byte[] content = world.Shipped.Read(sample);
            string name = m_directoryRoot + sample[samples.Length..];
            if (content.Length == 0 || digests.GetValueOrDefault(name) != (world.Data.Read(name) is { } present ? DigestOf(present) : null))
                continue;
            world.Data.Write(name, content);
            digests[name] = DigestOf(content);
        }
        WriteText(DigestsName, string.Join('\n', digests.Select(entry => $"{entry.Value} {entry.Key}")));
    }

    private static string DigestOf(byte[] content) => Convert.ToHexString(SHA256.HashData(content));
    private static string? ReadText(string name) => World.Current.Data.Read(name) is { } bytes ? Encoding.UTF8.GetString(bytes) : null;
    private static void WriteText(string name, string text) => World.Current.Data.Write(name, Encoding.UTF8.GetBytes(text));
}
