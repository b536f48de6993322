namespace Thornmaw.Services;

internal sealed record ReadNode(string Path) : IMessage;

internal sealed record WriteNode(string Path, object? Value) : IMessage;

/// <summary>Answered with the node's value; every later change follows unasked.</summary>
internal sealed record WatchNode(string Path) : IMessage;

internal sealed record UnwatchNode(string Path) : IMessage;

internal sealed record SetOnDisconnect(string Path, object? Value) : IMessage;

internal sealed record CancelOnDisconnect(string Path) : IMessage;

/// <summary>What stands at a path: the answer to reading and watching, and the news of a change.</summary>
internal sealed record NodeValue(string Path, object? Value) : IMessage;
