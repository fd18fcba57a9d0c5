using Cloud.Accounts;
using Microsoft.AspNetCore.Http;

namespace Cloud.Files;

/// <summary>What is in the models that people brought. Each is counted once, and one at a time.</summary>
internal sealed class ModelCounts(FileStore files, Database data)
{
    private readonly Lock m_gate = new();

    internal ModelFacts Of(string file)
    {
        if (Find(file) is { } known)
            return known;
        lock (m_gate)
            return Find(file) ?? Count(file);
    }

    private ModelFacts? Find(string file) =>
        data.Read($"select vertices, faces, animations from models where file = {file}", static row =>
            new ModelFacts(row.GetInt32(0), row.GetInt32(1), row.GetInt32(2))) is [var known] ? known : null;

    private ModelFacts Count(string file)
    {
        using Stream? content = files.Open(file);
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
