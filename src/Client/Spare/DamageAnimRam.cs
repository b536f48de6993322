using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Marks a body that is hurt by being rammed.</summary>
public sealed class DamageAnimRam : Behaviour;
