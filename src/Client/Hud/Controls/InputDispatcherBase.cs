using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Base of the components that read one device for others.</summary>
public abstract class InputDispatcherBase : Behaviour;
