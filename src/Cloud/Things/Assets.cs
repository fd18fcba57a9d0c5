using System.Security.Cryptography;
using Cloud.Accounts;
using Microsoft.Data.Sqlite;

namespace Cloud.Things;

/// <param name="Type">0 a thing, 1 a scene.</param>
/// <param name="Preview">Name of its file.</param>
/// <param name="Data">Name of its file.</param>
internal sealed record Asset(string Uid, string Owner, int Type, string Title, string Description, string Version, string Status, string? Preview, string? Data)
{
    internal const string k_new = "INIT";
    internal const string k_published = "PUBLISHED";
}

/// <summary>What users publish. Until then only the owner knows of it.</summary>
internal sealed class Assets
{
    /// <summary>The letters of ids, without those that are easily taken for others: people read ids to each other. Nobody can guess one.</summary>
    private const string k_idLetters = "abcdefghjkmnpqrstuvwxyz23456789";
    private const int k_idLength = 12;

    private const int k_longestTitle = 200;
    private const int k_longestDescription = 5000;

    private static readonly TimeSpan s_lifeOfUpload = TimeSpan.FromHours(1);
    private static readonly TimeSpan s_lifeOfUnpublished = TimeSpan.FromDays(1);

    private readonly Database m_data;
    private readonly TimeProvider m_clock;

    internal Assets(Database data, TimeProvider clock)
    {
        (m_data, m_clock) = (data, clock);
        ForgetBroken();
    }

    private long Now => m_clock.GetUtcNow().ToUnixTimeSeconds();

    internal Asset? Find(string? uid) => Find(m_data, uid);

    internal static Asset? Find(Database data, string? uid) => data.Read(
        $"select uid, owner, type, title, description, version, status, prev, dat from assets where uid = {uid}",
        static row => new Asset(row.GetString(0), row.GetString(1), row.GetInt32(2), row.GetString(3), row.GetString(4), row.GetString(5),
            row.GetString(6), Text(row, 7), Text(row, 8)))
        .FirstOrDefault();

    internal Asset? Create(string owner, string title, string description)
    {
        ForgetBroken();
        if (title.Length is 0 or > k_longestTitle || description.Length > k_longestDescription || !m_data.MayWrite(owner, title.Length + description.Length))
            return null;
        string uid = RandomNumberGenerator.GetString(k_idLetters, k_idLength);
        m_data.Execute($"""
            insert into assets (uid, owner, type, title, description, version, status, made)
            values ({uid}, {owner}, 0, {title}, {description}, '', {Asset.k_new}, {Now})
            """);
        return Find(uid);
    }

    /// <summary>The name of a place that takes one file for an hour; null for what is not the user's or is published.</summary>
    internal string? OpenUpload(string owner, string? uid, string? kind)
    {
        if (kind is not ("prev" or "dat") || Find(uid) is not { Status: Asset.k_new } asset || asset.Owner != owner)
            return null;
        string id = Guid.NewGuid().ToString("N");
        m_data.Execute($"delete from uploads where asset = {uid} and kind = {kind}");
        m_data.Execute($"insert into uploads (id, asset, kind, ends) values ({id}, {uid}, {kind}, {Now + (long)s_lifeOfUpload.TotalSeconds})");
        return id;
    }

    /// <summary>Kind of file for which a place waits: "prev" or "dat".</summary>
    internal string? FindUpload(string id) => m_data.Read(
        $"select kind from uploads join assets on assets.uid = asset where id = {id} and ends > {Now} and status = {Asset.k_new}",
        static row => row.GetString(0)).FirstOrDefault();

    /// <summary>Takes in an uploaded file. False when the thing was published meanwhile: what others have found stays as it is.</summary>
    internal bool EndUpload(string id, string kind, string file)
    {
        int changed = kind == "prev"
            ? m_data.Execute($"update assets set prev = {file} where uid = (select asset from uploads where id = {id}) and status = {Asset.k_new}")
            : m_data.Execute($"update assets set dat = {file} where uid = (select asset from uploads where id = {id}) and status = {Asset.k_new}");
        m_data.Execute($"delete from uploads where id = {id}");
        return changed > 0;
    }

    /// <summary>Publishes a thing. False for what is not the user's, lacks a file or is published as something else.</summary>
    internal bool Publish(string owner, string? uid, int type, string version) => m_data.Execute(
        $"""
        update assets set type = {type}, version = {version}, status = {Asset.k_published}
        where uid = {uid} and owner = {owner} and prev is not null and dat is not null
            and (status = {Asset.k_new} or (type = {type} and version = {version}))
        """) > 0;

    /// <summary>What publications left behind that never came to their end.</summary>
    private void ForgetBroken()
    {
        m_data.Execute($"delete from assets where status = {Asset.k_new} and made < {Now - (long)s_lifeOfUnpublished.TotalSeconds}");
        m_data.Execute($"delete from uploads where ends < {Now}");
    }

    private static string? Text(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);
}
