using Cloud.Accounts;
using Microsoft.AspNetCore.Http;

namespace Cloud.Files;

/// <summary>
/// What is in the models that people brought. Each is counted once, few at a time, and one at a time for each machine: who asks for many
/// keeps nobody else waiting.
/// </summary>
/// <param name="open">Gives a file by its name; null when there is none.</param>
internal sealed class ModelCounts(Func<string, Stream?> open, Database data)
{
    private const int k_atOnce = 2;
    private const int k_lines = 256;

    private readonly SemaphoreSlim m_turns = new(k_atOnce);

    /// <summary>Where the requests of one machine wait for each other. Few machines share a line, by chance.</summary>
    private readonly SemaphoreSlim[] m_lines = [.. Enumerable.Range(0, k_lines).Select(static _ => new SemaphoreSlim(1))];

    /// <param name="machine">That asks.</param>
    internal async Task<ModelFacts> Of(string file, string machine, CancellationToken cancel)
    {
        if (Find(file) is { } known)
            return known;
        using IDisposable own = await m_lines[(uint)machine.GetHashCode() % k_lines].Take(cancel);
        using IDisposable turn = await m_turns.Take(cancel);
        return Find(file) ?? Count(file);
    }

    private ModelFacts? Find(string file) =>
        data.Read($"select vertices, faces, animations from models where file = {file}", static row =>
            new ModelFacts(row.GetInt32(0), row.GetInt32(1), row.GetInt32(2))) is [var known] ? known : null;

    private ModelFacts Count(string file)
    {
        using Stream? content = open(file);
        ModelFacts facts = content is null ? default : ModelFacts.Of(content);
        try
        {
            data.Execute($"replace into models (file, vertices, faces, animations) values ({file}, {facts.Vertices}, {facts.Faces}, {facts.Animations})");
        }
        catch (BadHttpRequestException)
        {
            // On a full disk it is counted again each time.
        }
        return facts;
    }
}
