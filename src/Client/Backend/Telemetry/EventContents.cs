using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Something that happened in a match, waiting for the next batch to the server.</summary>
public sealed class EventContents
{
    public const string ChallengeEvents = "com.backend.events.Challenges";
    public const string GameEvents = "com.backend.events.gameevents";

    public EntityKey? Entity = BackendAuthService.EntityToken;
    public string EventNamespace = GameEvents;
    public string Name = "";
    public IReadOnlyDictionary<string, object?>? Payload;
}
