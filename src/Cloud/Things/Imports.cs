using Cloud.Accounts;

namespace Cloud.Things;

/// <param name="Type">0 a picture, 2 a model of the library, 3 a published thing, 5 a film.</param>
/// <param name="Data">Address of the picture, or the id of the rest.</param>
internal sealed record Import(string Uid, string Name, int Type, string Data);

/// <summary>What each user has collected to find it in the program.</summary>
internal sealed class Imports(Database data)
{
    private const int k_mostImports = 1000;
    private const int k_longestName = 200;
    private const int k_longestData = 2000;

    /// <summary>The newest first.</summary>
    internal List<Import> Of(string owner) => data.Read(
        $"select uid, name, type, data from imports where owner = {owner} order by rowid desc",
        static row => new Import(row.GetString(0), row.GetString(1), row.GetInt32(2), row.GetString(3)));

    /// <summary>Adds something as the newest import. What was there already is not there twice.</summary>
    /// <returns>Its id; null when there is no room for it.</returns>
    internal string? Add(string owner, string name, int type, string content)
    {
        if (name.Length > k_longestName)
            name = name[..k_longestName];
        if (content.Length is 0 or > k_longestData || data.Read($"select count(*) from imports where owner = {owner}", row => row.GetInt32(0))[0] >= k_mostImports
            || !data.MayWrite(owner, name.Length + content.Length))
            return null;
        data.Execute($"delete from imports where owner = {owner} and type = {type} and data = {content}");
        string uid = Guid.NewGuid().ToString("N");
        data.Execute($"insert into imports (uid, owner, name, type, data) values ({uid}, {owner}, {name}, {type}, {content})");
        return uid;
    }

    internal bool Delete(string owner, string? uid) => data.Execute($"delete from imports where uid = {uid} and owner = {owner}") > 0;
}
