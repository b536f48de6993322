using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Thornmaw.Services;

/// <summary>
/// The one file in which everything lasting stands. Writes gather in a transaction that ends with the request at hand, so
/// a request is kept whole or not at all.
/// </summary>
internal sealed class Store : IDisposable
{
    /// <summary>Raised with every change of the tables, so that an older program leaves a newer store alone.</summary>
    private const int SchemaVersion = 2;

    private const string Schema =
        """
        CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, document TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS profiles (id TEXT PRIMARY KEY, document TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS credentials (
            kind TEXT NOT NULL, key TEXT NOT NULL, account TEXT NOT NULL, secret TEXT, PRIMARY KEY (kind, key)) WITHOUT ROWID;
        CREATE INDEX IF NOT EXISTS credentials_by_account ON credentials (account);
        CREATE TABLE IF NOT EXISTS sessions (number INTEGER PRIMARY KEY, key TEXT NOT NULL UNIQUE, account TEXT NOT NULL, time INTEGER NOT NULL);
        CREATE INDEX IF NOT EXISTS sessions_by_account ON sessions (account);
        CREATE TABLE IF NOT EXISTS seasons (season INTEGER PRIMARY KEY, start INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS names (name TEXT PRIMARY KEY COLLATE NOCASE, account TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS nodes (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS farewells (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, account TEXT NOT NULL, name TEXT NOT NULL, time INTEGER NOT NULL, body TEXT NOT NULL);
        """;

    private const string WaitForDisk = "PRAGMA synchronous = FULL";

    // The operating systems' error numbers for a full disk, a read-only disk and a file in use.
    private const int NoSpace = 28;
    private const int ReadOnly = 30;
    private const int InUse = 11;
    private const int InUseOnMac = 35;
    private const int InUseOnWindows = unchecked((int)0x80070020);
    private const int NoSpaceOnWindows = unchecked((int)0x80070070);

    private readonly FileStream? _lock;
    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private SqliteTransaction? _transaction;
    private bool _holdsOnlyNotes;

    /// <param name="path">The file; null keeps everything in memory only.</param>
    public Store(string? path)
    {
        _lock = path is null ? null : Lock(path);
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false }.ToString());
        try
        {
            if (path is not null)
                MakePrivate(path);
            _connection.Open();
            if (ReadNumber("PRAGMA user_version") > SchemaVersion)
                throw new IOException("A newer version of the game has written it. Update the game, or choose another folder with --data.");
            // Executed apart from the tables: after a statement that returns a row, the library hides all later errors.
            Prepare("PRAGMA journal_mode = WAL", []).ExecuteScalar();
            Prepare(WaitForDisk, []).ExecuteNonQuery();
            Prepare($"{Schema} PRAGMA user_version = {SchemaVersion};", []).ExecuteNonQuery();
        }
        catch (Exception fault) when (fault is SqliteException or IOException or UnauthorizedAccessException)
        {
            Dispose();
            throw Fault(path, fault);
        }
    }

    public static IOException Fault(string? path, Exception cause) => new($"The store {path} can't be used: {Describe(cause)}", cause);

    /// <summary>What is wrong and what to do, for whoever owns the disk.</summary>
    public static string Describe(Exception cause) => cause switch
    {
        SqliteException { SqliteErrorCode: raw.SQLITE_FULL } or IOException { HResult: NoSpace or NoSpaceOnWindows } =>
            "the disk is full. Make room, then try again.",
        SqliteException { SqliteErrorCode: raw.SQLITE_IOERR } => "the disk fails, or is full. Make room, then try again.",
        SqliteException { SqliteErrorCode: raw.SQLITE_CORRUPT or raw.SQLITE_NOTADB } =>
            "store.db is damaged. Move it away, with store.db-wal and store.db-shm. Then put a copy back, or begin anew.",
        SqliteException { SqliteErrorCode: raw.SQLITE_READONLY or raw.SQLITE_CANTOPEN or raw.SQLITE_PERM } or IOException { HResult: ReadOnly }
            or UnauthorizedAccessException =>
            "nothing may be written there. See that the folder belongs to you, or choose another one with --data.",
        _ => cause.Message,
    };

    public string? ReadText(string query, params ReadOnlySpan<object?> values) => Prepare(query, values).ExecuteScalar() as string;

    /// <summary>The number that the query finds, or 0.</summary>
    public long ReadNumber(string query, params ReadOnlySpan<object?> values) => Prepare(query, values).ExecuteScalar() as long? ?? 0;

    /// <summary>Every row as texts.</summary>
    public List<string?[]> ReadRows(string query, params ReadOnlySpan<object?> values)
    {
        var rows = new List<string?[]>();
        using var reader = Prepare(query, values).ExecuteReader();
        while (reader.Read())
        {
            var row = new string?[reader.FieldCount];
            for (var i = 0; i < row.Length; i++)
                row[i] = reader.IsDBNull(i) ? null : reader.GetString(i);
            rows.Add(row);
        }
        return rows;
    }

    /// <summary>Returns how many rows were touched.</summary>
    public int Write(string statement, params ReadOnlySpan<object?> values)
    {
        // Whether a transaction waits for the disk is settled when it begins, so this can't join one that doesn't.
        if (_holdsOnlyNotes)
            Commit();
        _transaction ??= _connection.BeginTransaction();
        return Prepare(statement, values).ExecuteNonQuery();
    }

    /// <summary>
    /// Writes what a power cut may undo. It doesn't wait for the disk: clients send notes at every click, and on a slow disk
    /// they would hold up everybody's requests.
    /// </summary>
    public void Note(string statement, params ReadOnlySpan<object?> values)
    {
        if (_transaction is null)
        {
            Prepare("PRAGMA synchronous = NORMAL", []).ExecuteNonQuery();
            _holdsOnlyNotes = true;
            _transaction = _connection.BeginTransaction();
        }
        Prepare(statement, values).ExecuteNonQuery();
    }

    public void Commit()
    {
        _transaction?.Commit();
        EndTransaction();
    }

    public void Rollback()
    {
        _transaction?.Rollback();
        EndTransaction();
    }

    public void Dispose()
    {
        Rollback();
        foreach (var command in _commands.Values)
            command.Dispose();
        _connection.Dispose();
        _lock?.Dispose();
    }

    /// <summary>Keeps other processes out, which would overwrite this one's data. The lock ends with the process.</summary>
    private static FileStream Lock(string path)
    {
        var lockPath = path + ".lock";
        try
        {
            return PrivateFile.Open(lockPath, FileMode.OpenOrCreate);
        }
        catch (IOException fault) when (fault.HResult is InUse or InUseOnMac or InUseOnWindows)
        {
            throw new IOException($"The store {path} is in use by another game or server. Close that one, or choose another folder with --data.", fault);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw Fault(path, fault);
        }
    }

    /// <summary>Only the owner may read e-mail addresses and password hashes. New journal files inherit these rights.</summary>
    private static void MakePrivate(string path)
    {
        if (!File.Exists(path))
            PrivateFile.Write(path, []);
        foreach (var ending in (string[])["", "-wal", "-shm"])
            PrivateFile.Restrict(path + ending);
    }

    private void EndTransaction()
    {
        _transaction?.Dispose();
        _transaction = null;
        if (!_holdsOnlyNotes)
            return;
        _holdsOnlyNotes = false;
        Prepare(WaitForDisk, []).ExecuteNonQuery();
    }

    private SqliteCommand Prepare(string text, ReadOnlySpan<object?> values)
    {
        if (!_commands.TryGetValue(text, out var command))
        {
            command = _connection.CreateCommand();
            command.CommandText = text;
            for (var i = 0; i < values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"@{i + 1}" });
            _commands[text] = command;
        }
        command.Transaction = _transaction;
        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
