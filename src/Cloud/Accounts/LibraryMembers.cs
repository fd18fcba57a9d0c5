using System.Security.Cryptography;
using System.Text;

namespace Cloud.Accounts;

/// <summary>
/// Members of the model library. Whoever comes first under a name sets its password; who has just logged in with that address by a code sets it anew.
/// </summary>
internal sealed class LibraryMembers(Database data, Tokens tokens, Users users, TimeProvider clock)
{
    /// <summary>Whom a program is before anybody logs in.</summary>
    internal const string k_guest = "guest";

    private const int k_saltSize = 16;
    private const int k_hashSize = 32;
    private const int k_rounds = 100_000;
    private const int k_longestName = 254;

    private static readonly TimeSpan s_lifeOfLogin = TimeSpan.FromDays(365), s_pause = TimeSpan.FromMinutes(5);

    /// <summary>How often one machine may try passwords for one name, and for all names together.</summary>
    private readonly Patience m_tries = new(clock, most: 10, s_pause), m_fromMachine = new(clock, most: 100, s_pause);

    /// <summary>Whether somebody may try a password. False after so many tries that it looks like guessing.</summary>
    internal bool MayTry(string name, string machine) => m_fromMachine.Allows(machine) && m_tries.Allows($"{Normal(name)} {machine}");

    /// <summary>A token, or null for a wrong password.</summary>
    internal string? Login(string name, string password, string machine)
    {
        name = Normal(name);
        if (name.Length is 0 or > k_longestName || name == k_guest || password.Length == 0)
            return null;
        byte[] salt = RandomNumberGenerator.GetBytes(k_saltSize), hash = Hash(password, salt);
        if (data.Execute($"insert or ignore into readers (username, salt, password) values ({name}, {salt}, {hash})") == 0)
        {
            (byte[] itsSalt, byte[] itsHash) = data.Read($"select salt, password from readers where username = {name}",
                static row => (row.GetFieldValue<byte[]>(0), row.GetFieldValue<byte[]>(1))).Single();
            if (!CryptographicOperations.FixedTimeEquals(Hash(password, itsSalt), itsHash))
            {
                if (!users.HasShownToOwn(name, machine))
                    return null;
                data.Execute($"update readers set salt = {salt}, password = {hash} where username = {name}");
            }
        }
        return Welcome(name);
    }

    internal string Welcome(string name = k_guest) => tokens.Make(TokenUse.Library, name, s_lifeOfLogin);

    private static string Normal(string name) => name.Trim().ToLowerInvariant();

    private static byte[] Hash(string password, byte[] salt) =>
        Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, k_rounds, HashAlgorithmName.SHA256, k_hashSize);
}
