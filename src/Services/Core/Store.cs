using Microsoft.Data.Sqlite;

namespace Thornmaw.Services;

/// <summary>
/// The one file in which everything lasting stands. Writes gather in a transaction that ends with the request at hand, so
/// a request is kept whole or not at all.
/// </summary>
internal sealed class Store : IDisposable
{
    private const string Schema =
        """
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = NORMAL;
        CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, document TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS credentials (
            kind TEXT NOT NULL, key TEXT NOT NULL, account TEXT NOT NULL, secret TEXT, PRIMARY KEY (kind, key)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS names (name TEXT PRIMARY KEY COLLATE NOCASE, account TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS nodes (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS farewells (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, account TEXT NOT NULL, name TEXT NOT NULL, time INTEGER NOT NULL, body TEXT NOT NULL);
        """;

    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private SqliteTransaction? _transaction;

    /// <param name="path">The file; nothing keeps everything in memory only.</param>
    public Store(string? path)
    {
        if (path is not null)
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false }.ToString());
        try
        {
            _connection.Open();
            using var command = _connection.CreateCommand();
            command.CommandText = Schema;
            command.ExecuteNonQuery();
        }
        catch (SqliteException fault)
        {
            _connection.Dispose();
            throw new IOException($"The store {path} cannot be opened: {fault.Message}", fault);
        }
    }

    public string? ReadText(string query, params ReadOnlySpan<object?> values) => Prepare(query, values).ExecuteScalar() as string;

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
        _transaction ??= _connection.BeginTransaction();
        return Prepare(statement, values).ExecuteNonQuery();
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
    }

    private void EndTransaction()
    {
        _transaction?.Dispose();
        _transaction = null;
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
