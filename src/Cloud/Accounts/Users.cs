using System.Security.Cryptography;

namespace Cloud.Accounts;

internal sealed record User(string Uid, string Email, string Nickname);

/// <summary>Who may use the service. People log in by a code that they get some other way.</summary>
/// <param name="isForOne">Whoever logs in is the same user: the program's own service has no other.</param>
internal sealed class Users(Database data, Tokens tokens, TimeProvider clock, bool isForOne)
{
    private const int k_codeLength = 8;
    private const int k_tries = 5;
    private const int k_longestAddress = 254;

    /// <summary>The letters of codes, without those that are easily taken for one another.</summary>
    internal const string k_letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    private const string k_onlyUser = "me";

    /// <summary>The end of what stands for an address where the program knows none. Before it is the machine's name for its user, which isn't told to others.</summary>
    private const string k_thisComputer = "@this-computer";

    private static readonly TimeSpan s_lifeOfCode = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan s_lifeOfLogin = TimeSpan.FromDays(365);
    private static readonly TimeSpan s_lifeOfIdentity = TimeSpan.FromHours(1);

    /// <summary>How many codes may be asked for. Nobody's mailbox is flooded, and no machine floods many. A class behind one address still gets in.</summary>
    private readonly Patience m_requests = new(clock, most: 5, s_lifeOfCode), m_fromMachine = new(clock, most: 150, s_lifeOfCode);

    /// <summary>How often one machine may try codes for one address: a stranger's tries don't keep its owner out.</summary>
    private readonly Patience m_tries = new(clock, k_tries, s_lifeOfCode);

    /// <summary>How often one machine may be wrong, for whatever addresses. A class whose pupils all mistype still gets in.</summary>
    private readonly Patience m_wrongCodes = new(clock, most: 100, s_lifeOfCode);

    /// <summary>The newest code, until it was used. None is written down: each can be made again from its salt.</summary>
    private volatile SentCode? m_lastCode = data.Read(
        $"select salt, ends from sent_codes where salt is not null order by rowid desc limit 1",
        row => new SentCode(CodeOf(tokens, row.GetString(0)), row.GetInt64(1))).FirstOrDefault();

    private sealed record SentCode(string Code, long Ends);

    /// <summary>The newest code, as long as it lets somebody in.</summary>
    internal string? LastCode => m_lastCode is { } last && Now <= last.Ends ? last.Code : null;

    private long Now => clock.GetUtcNow().ToUnixTimeSeconds();

    /// <param name="machine">That asks.</param>
    internal bool MayAskForCode(string? email, string machine) =>
        m_fromMachine.Allows(machine) && (Normal(email) is not { } address || m_requests.Allows($"{address} {machine}"));

    /// <summary>A new code for an address, beside those on their way; null for what is no address.</summary>
    internal string? MakeCode(string? email)
    {
        if (Normal(email) is not { } address)
            return null;
        string salt = Guid.NewGuid().ToString("N"), code = CodeOf(tokens, salt);
        long ends = Now + (long)s_lifeOfCode.TotalSeconds;
        data.Execute($"delete from sent_codes where ends < {Now}");
        data.Execute($"insert into sent_codes (code, ends, salt) values ({tokens.Seal(address + code)}, {ends}, {salt})");
        m_lastCode = new SentCode(code, ends);
        return code;
    }

    /// <summary>
    /// Whether a machine may try a code. False after so many wrong ones that it looks like guessing. Ask before each
    /// <see cref="TakeCode"/>.
    /// </summary>
    internal bool MayTryCode(string machine) => m_wrongCodes.Allows(machine);

    /// <summary>The user whom the code lets in, once.</summary>
    internal User? TakeCode(string? email, string? code, string machine)
    {
        if (Normal(email) is not { } address || code is null || !m_tries.Allows($"{address} {machine}"))
            return null;
        string given = string.Concat(code.Where(char.IsLetterOrDigit)).ToUpperInvariant();
        if (data.Execute($"delete from sent_codes where code = {tokens.Seal(address + given)} and ends >= {Now}") == 0)
            return null;
        if (m_lastCode?.Code == given)
            m_lastCode = null;
        m_tries.Forgive($"{address} {machine}");
        m_wrongCodes.Forgive(machine, 1);
        data.Execute($"replace into sent_codes (code, ends) values ({SignOfOwner(address, machine)}, {Now + (long)s_lifeOfCode.TotalSeconds})");
        return Enter(address);
    }

    /// <summary>Whether somebody at a machine has shown by a code, in the last minutes, that an address is theirs. True once for each code.</summary>
    internal bool HasShownToOwn(string email, string machine) =>
        Normal(email) is { } address && data.Execute($"delete from sent_codes where code = {SignOfOwner(address, machine)} and ends >= {Now}") > 0;

    /// <summary>The user of an address, who may be new. The only user keeps the address of the last login where the program knows none.</summary>
    internal User Enter(string email)
    {
        string uid = isForOne ? k_onlyUser : Guid.NewGuid().ToString("N");
        bool isAddress = IsAddress(email);
        string nickname = isAddress ? email[..email.IndexOf('@')] : "";
        if (isForOne && isAddress)
            data.Execute($"replace into users (uid, email, nickname) values ({uid}, {email}, {nickname})");
        else
            data.Execute($"insert or ignore into users (uid, email, nickname) values ({uid}, {email}, {nickname})");
        return data.Read($"select uid, email, nickname from users where uid = {uid} or email = {email}", Row).Single();

        static User Row(Microsoft.Data.Sqlite.SqliteDataReader row) => new(row.GetString(0), row.GetString(1), row.GetString(2));
    }

    /// <summary>A new account for one program. It has no address, so nobody else can claim it; null for who makes very many.</summary>
    internal User? EnterAsGuest(string machine)
    {
        if (isForOne || !m_fromMachine.Allows(machine))
            return null;
        var guest = new User(Guid.NewGuid().ToString("N"), "", "a guest");
        data.Execute($"insert into users (uid, nickname, machine) values ({guest.Uid}, {guest.Nickname}, {machine})");
        return guest;
    }

    /// <summary>Lets the only user be whoever enters next. What they have made stays theirs.</summary>
    internal void ForgetAddress() => data.Execute($"delete from users where uid = {k_onlyUser}");

    /// <summary>Address of a user. Empty for the guest of a program, null for nobody.</summary>
    internal string? EmailOf(string uid) => data.Read($"select ifnull(email, '') from users where uid = {uid}", row => row.GetString(0)).FirstOrDefault();

    /// <summary>The address that a login belongs to; null where the program knows none, and for one that has ended.</summary>
    internal string? FindAddress(string login) =>
        tokens.Check(login, TokenUse.Refresh) is { } uid && EmailOf(uid) is { Length: > 0 } email && IsAddress(email) ? email : null;

    /// <summary>What others may call a user. Null for who has no nickname, and for nobody.</summary>
    internal string? NicknameOf(string uid) =>
        data.Read($"select nickname from users where uid = {uid} and nickname <> ''", row => row.GetString(0)).FirstOrDefault();

    internal string MakeRefreshToken(User user) => tokens.Make(TokenUse.Refresh, user.Uid, s_lifeOfLogin);

    /// <summary>What lets a user ask for an hour; null when the login is not good any more.</summary>
    internal (string Id, string Access)? Refresh(string? refreshToken)
    {
        if (tokens.Check(refreshToken, TokenUse.Refresh) is not { } uid)
            return null;
        return EmailOf(uid) is not { } email ? null : (tokens.Make(TokenUse.Id, uid, s_lifeOfIdentity, email), tokens.Make(TokenUse.Access, uid, s_lifeOfIdentity));
    }

    /// <summary>Stands beside the codes. No address has a line break, so nothing that somebody types is the same.</summary>
    private string SignOfOwner(string address, string machine) => tokens.Seal($"{address}\n{machine}");

    private static string CodeOf(Tokens tokens, string salt) =>
        string.Concat(Convert.FromHexString(tokens.Seal($"code {salt}")).Take(k_codeLength).Select(static part => k_letters[part % k_letters.Length]));

    private static bool IsAddress(string email) => !email.EndsWith(k_thisComputer, StringComparison.Ordinal);

    private static string? Normal(string? email) =>
        email?.Trim().ToLowerInvariant() is { Length: <= k_longestAddress } address && address.IndexOf('@') > 0 && !address.Any(char.IsControl) ? address : null;
}
