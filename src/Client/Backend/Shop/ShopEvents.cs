using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Carries a yes or no to listeners that are wired in files or added in code.</summary>
public sealed class EngineBoolEvent : EngineEvent<bool>;

/// <summary>Carries an amount to listeners that are wired in files or added in code.</summary>
public sealed class EngineIntEvent : EngineEvent<int>;

/// <summary>Carries one offer to listeners that are wired in files or added in code.</summary>
public sealed class EngineOfferEvent : EngineEvent<Offer>;

/// <summary>Carries a store's offers to listeners that are wired in files or added in code.</summary>
public sealed class EngineOfferListEvent : EngineEvent<List<Offer>>;

/// <summary>Tells listeners that are wired in files or added in code why an offer was not bought.</summary>
public sealed class BackendPurchaseErrorEvent : EngineEvent<ServiceError, Offer>;
