using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>How a server runs.</summary>
public sealed class ServiceOptions
{
    /// <summary>File for accounts and progress; null keeps them in memory only.</summary>
    public string? StorePath { get; init; }

    /// <summary>What the server sells, gives and asks for.</summary>
    public required ServerContent Content { get; init; }

    /// <summary>One player plays alone on this machine: nobody waits for others.</summary>
    public bool IsAlone { get; init; }

    /// <summary>The server starts no thread and works only inside <see cref="ServiceCore.Step"/>, the same way in every run.</summary>
    public bool IsDriven { get; init; }

    /// <summary>Ids or whole display names of the accounts that may watch matches. They are marked when they sign in.</summary>
    public ICollection<string> Developers { get; init; } = [];

    /// <summary>The port for match input sent as datagrams; 0 picks a free one, null takes no datagrams.</summary>
    public int? DatagramPort { get; init; }

    /// <summary>Draws the random seed of a match. No client chooses it, or it could pick one that favours its side.</summary>
    public Func<int> DrawSeed { get; init; } = () => RandomNumberGenerator.GetInt32(int.MaxValue);

    public TimeProvider Time { get; init; } = TimeProvider.System;

    public Action<string> Log { get; init; } = Console.Error.WriteLine;

    /// <summary>Receives a sentence whenever a player comes or goes, and when a match begins or ends.</summary>
    public Action<string>? News { get; init; }
}
