using Thornmaw.Lockstep;

namespace Thornmaw.Services;

/// <summary>A match that runs in the room.</summary>
/// <param name="Id">Given by the server; no other match has it.</param>
/// <param name="Actors">Each seat's player number; 0 for bots. It never changes.</param>
/// <param name="Configuration">What the master said about the match.</param>
/// <param name="Inputs">The way for inputs to the server and back.</param>
public sealed record RelayMatch(string Id, int[] Actors, object? Configuration, ICommunicator Inputs);
