/*
 * Holds the one SQLite connection through which accounts, login codes and records of things are
 * read and written. The constructor opens it, brings the tables up to date and, when the file on
 * the disk is damaged or no database, sets it aside and starts an empty one. After that, Execute
 * and Read take interpolated SQL, have Prepare turn its holes into parameters, and run it one call
 * at a time under a shared lock.
 */
using Cloud.Files;
using Microsoft.Data.Sqlite;
using Platform.Scene;

namespace Cloud.Accounts;

/// <summary>What the services remember of accounts and things. What is written is on the disk.</summary>
[AnyThread]
internal sealed class Database : IDisposable
{
    /// <summary>What the library says of a file that is damaged, or none of its own.</summary>
    private const int k_corrupt = 11, k_foreign = 26;

    /// <summary>The steps that bring the accounts of each version to the next one. New ones come last; what stands here stays.</summary>
    private static readonly string[] s_steps =
    [
        """
        create table if not exists users (uid text primary key, email text unique, nickname text);
        drop table if exists codes;
        create table if not exists sent_codes (code text primary key, ends integer);
        create table if not exists readers (username text primary key, salt blob, password blob);
        create table if not exists assets (uid text primary key, owner text, type integer, title text, description text, version text,
            status text, prev text, dat text, made integer);
        create table if not exists uploads (id text primary key, asset text, kind text, ends integer);
        create table if not exists imports (uid text primary key, owner text, name text, type integer, data text);
        create index if not exists imports_of on imports (owner);
        create table if not exists files (name text primary key, sender text, size integer, came integer);
        create index if not exists files_from on files (sender, came);
        create table if not exists library (uid text primary key, model text);
        create table if not exists models (file text primary key, vertices integer, faces integer, animations integer);
        """,
        """
        alter table users add column machine text;
        create index users_at on users (machine);
        create index assets_of on assets (owner, length(title) + length(description));
        """,
        "alter table sent_codes add column salt text;",
    ];

    private readonly DiskReserve? m_reserve;
    private readonly SqliteConnection m_connection;
    /// <summary>
    /// A SQLite connection must not be used by two threads at once, so Execute and Read hold this
    /// for as long as their command lives.
    /// </summary>
    private readonly Lock m_gate = new();

    /// <param name="file">Null keeps all in memory.</param>
    internal Database(string? file, DiskReserve? reserve = null)
    {
        m_reserve = reserve;
        // Without pooling, Close really lets go of the file, which has to happen before it can be
        // moved. A database in memory lasts only as long as its connection, so this one stays open
        // until Dispose.
        m_connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false }.ToString());
        try
        {
            Open();
        }
        catch (SqliteException e) when (e.SqliteErrorCode is k_corrupt or k_foreign && file is not null)
        {
            Log.Error("The accounts can't be read and begin anew; the old ones are kept beside them", e);
            m_connection.Close();
            // The side files belong to the old database and must not lie beside the new one. With
            // "accounts.db" the log becomes "accounts.db.old-wal", the name SQLite looks for
            // beside "accounts.db.old". An earlier set is overwritten.
            foreach (string part in (string[])["", "-wal", "-shm"])
                if (File.Exists(file + part))
                    File.Move(file + part, $"{file}.old{part}", overwrite: true);
            Open();
        }
    }

    private void Open()
    {
        m_connection.Open();
        // SQLite may read the file only at the first statement, so damage can show here rather
        // than in the line above; the constructor's catch covers both.
        Run("pragma journal_mode = wal");
        // The file's user_version counts the steps it has been through: a new file has 0 and runs
        // them all, one at 2 runs only s_steps[2]. Step and number are committed together, so a
        // broken-off step is not counted and runs again at the next start.
        for (long version = (long)Run("pragma user_version")!; version < s_steps.Length; version++)
            Run($"begin; {s_steps[version]} pragma user_version = {version + 1}; commit;");
    }

    private object? Run(string sql)
    {
        using SqliteCommand command = m_connection.CreateCommand();
        command.CommandText = sql;
        return command.ExecuteScalar();
    }

    /// <summary>Changes the accounts. Each hole in the text becomes a parameter.</summary>
    /// <returns>How many rows changed.</returns>
    /// <exception cref="Microsoft.AspNetCore.Http.BadHttpRequestException">There is no room left, but to delete something.</exception>
    internal int Execute(FormattableString sql)
    {
        // The match is exact: a statement with a capital or a space before "delete" is held to the
        // reserve like any other write. Deleting must work on a full disk, or no room could be
        // made.
        if (!sql.Format.StartsWith("delete", StringComparison.Ordinal))
            m_reserve?.Spare(0);
        lock (m_gate)
        {
            using SqliteCommand command = Prepare(sql);
            return command.ExecuteNonQuery();
        }
    }

    /// <inheritdoc cref="Execute"/>
    internal List<T> Read<T>(FormattableString sql, Func<SqliteDataReader, T> read)
    {
        // The callback runs under the lock with the reader still open, so it should be quick and
        // keep only values, not the reader. The rows are gathered in a list before the lock is
        // released.
        lock (m_gate)
        {
            using SqliteCommand command = Prepare(sql);
            using SqliteDataReader reader = command.ExecuteReader();
            var rows = new List<T>();
            while (reader.Read())
                rows.Add(read(reader));
            return rows;
        }
    }

    public void Dispose() => m_connection.Dispose();

    private SqliteCommand Prepare(FormattableString sql)
    {
        SqliteCommand command = m_connection.CreateCommand();
        object?[] arguments = sql.GetArguments();
        command.CommandText = string.Format(System.Globalization.CultureInfo.InvariantCulture, sql.Format, [.. arguments.Select((_, i) => $"@p{i}")]);
        // The library refuses a parameter whose value is a plain null; DBNull stores SQL null.
        for (int i = 0; i < arguments.Length; i++)
            command.Parameters.AddWithValue($"@p{i}", arguments[i] ?? DBNull.Value);
        return command;
    }
}
