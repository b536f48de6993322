using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Forwards events of the match to whatever is wired to them in a scene.</summary>
public abstract class LockstepEventDistributor : Behaviour;

// These forward nothing.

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
