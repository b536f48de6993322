using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Tells wired and run-time listeners whether something is so.</summary>
public sealed class EngineBoolEvent : EngineEvent<bool>;

/// <summary>Tells wired and run-time listeners of an amount.</summary>
public sealed class EngineIntEvent : EngineEvent<int>;

/// <summary>Tells wired and run-time listeners of one offer.</summary>
public sealed class EngineOfferEvent : EngineEvent<Offer>;

/// <summary>Tells wired and run-time listeners of a store's offers.</summary>
public sealed class EngineOfferListEvent : EngineEvent<List<Offer>>;

/// <summary>Tells wired and run-time listeners why an offer was not bought.</summary>
public sealed class BackendPurchaseErrorEvent : EngineEvent<ServiceError, Offer>;
