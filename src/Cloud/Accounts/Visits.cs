using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Cloud.Accounts;

/// <summary>Ways into the pages for browsers: who is logged in at the program needs no code there. Each opens once.</summary>
internal sealed class Visits(TimeProvider clock)
{
    private const int k_length = 12;

    private static readonly TimeSpan s_life = TimeSpan.FromMinutes(2);

    private readonly ConcurrentDictionary<string, (string User, DateTimeOffset Ends)> m_open = [];

    internal string Open(string user)
    {
        DateTimeOffset now = clock.GetUtcNow();
        foreach ((string old, (string, DateTimeOffset Ends) visit) in m_open)
            if (visit.Ends < now)
                m_open.TryRemove(old, out _);
        string key = RandomNumberGenerator.GetString(Users.k_letters, k_length);
        m_open[key] = (user, now + s_life);
        return key;
    }

    /// <summary>Lets somebody in by a key. Null for one that was used or is too old.</summary>
    internal string? Enter(string key) => m_open.TryRemove(key, out var visit) && visit.Ends >= clock.GetUtcNow() ? visit.User : null;
}
