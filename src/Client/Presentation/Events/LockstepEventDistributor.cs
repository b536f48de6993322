using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Hands events of the match on to what is wired to them in a scene.</summary>
public abstract class LockstepEventDistributor : Behaviour;

// These have nothing to hand on.

/// <inheritdoc/>
public sealed class LockstepAbilityEventDistributor : LockstepEventDistributor;

/// <inheritdoc/>
public sealed class LockstepCampaignEventDistributor : LockstepEventDistributor;

/// <inheritdoc/>
public sealed class LockstepFatalityEventDistributor : LockstepEventDistributor;

/// <inheritdoc/>
public sealed class LockstepKillstreakEventDistributor : LockstepEventDistributor;

/// <inheritdoc/>
public sealed class LockstepUtilityAIEventDistributor : LockstepEventDistributor;
