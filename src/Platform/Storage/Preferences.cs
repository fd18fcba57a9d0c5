using System.Text.Json;
using System.Text.Json.Nodes;

namespace Platform.Storage;

/// <summary>
/// Small values under text keys. What changed during a frame is on the disk at its end. For the main thread.
/// </summary>
public sealed class Preferences
{
    private static readonly JsonSerializerOptions s_format = new() { WriteIndented = true };
    private static readonly JsonDocumentOptions s_strict = new() { AllowDuplicateProperties = false };

    private readonly DataFolder m_folder;
    private readonly string m_file;
    private readonly JsonObject m_values;
    private bool m_hasChanged;
    private bool m_isStored = true;

    internal Preferences(DataFolder folder, string file)
    {
        m_folder = folder;
        m_file = file;
        m_values = Load();
    }

    public bool Has(string key) => m_values.ContainsKey(key);
    public int Get(string key, int otherwise) => Find(key, otherwise);
    public float Get(string key, float otherwise) => Find(key, otherwise);
    public string Get(string key, string otherwise) => Find(key, otherwise);
    public void Set(string key, int value) => Put(key, value);
    public void Set(string key, float value) => Put(key, value);
    public void Set(string key, string value) => Put(key, value);

    /// <summary>Writes now what would be written at the end of the frame, and what could not be written before.</summary>
    public void Save()
    {
        if (m_isStored)
            return;
        m_hasChanged = false;
        try
        {
            m_folder.Write(m_file, JsonSerializer.SerializeToUtf8Bytes(m_values, s_format), isPrivate: true);
            m_isStored = true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("Couldn't save the preferences", e);
        }
    }

    /// <summary>
    /// Saves at the end of a frame if anything changed. After a failure only the next change, or the end, tries again: a full disk must not cost every frame.
    /// </summary>
    internal void SaveChanges()
    {
        if (m_hasChanged)
            Save();
    }

    public void Remove(string key)
    {
        if (m_values.Remove(key))
            (m_hasChanged, m_isStored) = (true, false);
    }

    private T Find<T>(string key, T otherwise) => m_values[key] is JsonValue value && value.TryGetValue(out T? found) ? found : otherwise;

    private void Put<T>(string key, T value)
    {
        if (m_values[key] is JsonValue present && present.TryGetValue(out T? same) && EqualityComparer<T>.Default.Equals(same, value))
            return;
        m_values[key] = JsonValue.Create(value);
        (m_hasChanged, m_isStored) = (true, false);
    }

    private JsonObject Load()
    {
        if (m_folder.Read(m_file) is not { } content)
            return [];
        try
        {
            JsonObject values = JsonNode.Parse(content, documentOptions: s_strict) as JsonObject ?? throw new JsonException("No object");
            // Texts are only decoded when somebody reads them, which must not fail later.
            foreach ((_, JsonNode? value) in values)
                _ = value is JsonValue text && text.TryGetValue(out string? _);
            return values;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            Log.Error("The preferences can't be read and begin anew; the old ones are kept beside them", e);
            m_folder.Write($"{m_file}.old", content, isPrivate: true);
            return [];
        }
    }
}
