namespace Cloud.Accounts;

/// <summary>How much people may have written down here. Guest accounts cost nothing: those of one machine count as one.</summary>
internal static class Writings
{
    private const int k_mostLetters = 3_000_000;

    /// <summary>Bytes that each entry counts for beside its words.</summary>
    private const int k_entry = 200;

    internal static bool MayWrite(this Database data, string owner, int letters) => letters + k_entry + data.Read($"""
        with neighbours as (select {owner} as uid union select uid from users where machine = (select machine from users where uid = {owner}))
        select (select total(length(title) + length(description)) + count(*) * {k_entry} from assets where owner in neighbours)
            + (select total(length(name) + length(data)) + count(*) * {k_entry} from imports where owner in neighbours)
        """, row => row.GetInt64(0)).Single() <= k_mostLetters;
}
