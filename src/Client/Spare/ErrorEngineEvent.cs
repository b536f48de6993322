using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>An event that files can wire: it tells who failed, and with what.</summary>
[Storable]
public sealed class ErrorEngineEvent : EngineEvent<object, Exception>;
