using System.Text.Json;

namespace Platform.Web;

/// <summary>
/// Texts by key that somebody publishes for the program: a JSON object in a file or at a web address. Answers come on
/// the main thread in a later frame.
/// </summary>
public sealed class RemoteConfiguration(World world, string source)
{
    private const long k_largestAnswer = 1024 * 1024;

    private static readonly HttpClient s_web = new() { Timeout = TimeSpan.FromSeconds(10), MaxResponseContentBufferSize = k_largestAnswer };

    private Dictionary<string, string> m_texts = [];
    private Task<Dictionary<string, string>>? m_fetch;

    /// <summary>A fetch has ended, well or with this failure. After a failure the earlier texts stay.</summary>
    public event Action<Exception?>? FetchCompleted;

    /// <summary>Does nothing without a source or while another fetch is under way.</summary>
    public void Fetch()
    {
        if (source.Length == 0 || m_fetch is not null)
            return;
        m_fetch = Task.Run(Load);
        world.Background.Follow(m_fetch);
        world.Delivering.Add(Deliver);
    }

    /// <summary>The empty text when there is none under the key.</summary>
    public string GetText(string key) => m_texts.GetValueOrDefault(key, "");

    private async Task<Dictionary<string, string>> Load()
    {
        byte[] answer = Uri.TryCreate(source, UriKind.Absolute, out Uri? address) && address.Scheme is "http" or "https"
            ? await s_web.GetByteArrayAsync(address)
            : await File.ReadAllBytesAsync(source);
        return JsonSerializer.Deserialize<Dictionary<string, string>>(answer) ?? [];
    }

    private void Deliver()
    {
        if (m_fetch is not { IsCompleted: true } fetch)
            return;
        m_fetch = null;
        world.Delivering.Remove(Deliver);
        if (fetch.IsCompletedSuccessfully)
            m_texts = fetch.Result;
        FetchCompleted?.Invoke(fetch.IsCompletedSuccessfully ? null : fetch.Exception?.InnerException ?? new TimeoutException());
    }
}
