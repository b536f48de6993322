using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Why a call to the server failed. Handlers branch on the code of <see cref="backendError"/>.</summary>
public sealed class BackendErrorException(string message, ServiceError error) : IOException(message)
{
    public readonly ServiceError backendError = error;

    public BackendErrorException(ServiceError error) : this(error.Message, error) { }
}

/// <summary>Tells wired and run-time listeners of a failed call.</summary>
public sealed class BackendErrorEvent : EngineEvent<ServiceError>;
