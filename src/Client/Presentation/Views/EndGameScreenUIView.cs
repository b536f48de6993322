using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Marks the screen that ends a match.</summary>
public sealed class EndGameScreenUIView : Behaviour;
