using System.Text.Json;

namespace Platform.Web;

/// <summary>
/// Texts by key that somebody publishes for the program: a JSON object in a file or at a web address. Answers come on
/// the main thread in a later frame.
/// </summary>
/// <param name="isFile">Else the source is a web address.</param>
public sealed class RemoteConfiguration(World world, string source, bool isFile)
{
    private const long k_largestAnswer = 1024 * 1024;

    private static readonly TimeSpan s_longestSilence = TimeSpan.FromSeconds(10);

    private Dictionary<string, string> m_texts = [];
    private bool m_isFetching;

    /// <summary>A fetch has ended, well or with this failure. After a failure the earlier texts stay.</summary>
    public event Action<Exception?>? FetchCompleted;

    /// <summary>Begins to fetch the configuration. Does nothing while another fetch is under way.</summary>
    public void Fetch()
    {
        if (m_isFetching)
            return;
        m_isFetching = true;
        if (isFile)
            world.Background.Run(this, () => File.ReadAllBytes(source), Take, End);
        else
            world.Web.Send(this, new WebRequest(source) { LargestAnswer = k_largestAnswer, LongestSilence = s_longestSilence }, Take);
    }

    /// <summary>The empty text when there is none under the key.</summary>
    public string GetText(string key) => m_texts.GetValueOrDefault(key, "");

    private void Take(WebTransfer answer)
    {
        if (answer.HasSucceeded)
            Take(answer.Bytes);
        else
            End(new HttpRequestException(answer.Error));
    }

    private void Take(byte[] content)
    {
        Exception? failure = null;
        try
        {
            m_texts = (JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(content) ?? [])
                .Where(entry => entry.Value.ValueKind is JsonValueKind.String or JsonValueKind.Number or JsonValueKind.True or JsonValueKind.False)
                .ToDictionary(entry => entry.Key, entry => entry.Value.ToString());
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            failure = e;
        }
        End(failure);
    }

    private void End(Exception? failure)
    {
        m_isFetching = false;
        FetchCompleted?.Invoke(failure);
    }
}
