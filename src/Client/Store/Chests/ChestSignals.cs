using Thornmaw.Services;
using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>True lets the rewards screen take the queued claims. False is ignored: the screen closes itself.</summary>
public sealed class SetRewardScreenVisibleSignal : Signal<bool>;

/// <summary>Shows or hides the overlay that covers the wait for a chest's contents.</summary>
public sealed class SetRewardChestVisibleSignal : Signal<bool>;

/// <summary>The server has granted a chest with these contents.</summary>
public sealed class OnRequestChestSuccessSignal : Signal<List<ChestReward>?>;

/// <summary>Lets these items fly out of the overlay's chest.</summary>
public sealed class ShowChestRewardItemsSignal : Signal<List<ChestRewardItemData>?>;

/// <summary>The server has not granted a chest.</summary>
public sealed class OnRequestChestErrorSignal : Signal;
