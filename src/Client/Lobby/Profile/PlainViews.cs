using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Marks a card about a hero in the profile; it does nothing itself.</summary>
public sealed class ProfileCharacterInfoView : Behaviour;

/// <summary>Marks a list of past matches in the profile; it does nothing itself.</summary>
public sealed class ProfileGameHistoryView : Behaviour;

/// <summary>Marks a card of such a list; it does nothing itself.</summary>
public sealed class ProfileGameHistoryCardView : Behaviour;

/// <summary>A window for the player's progress through a tier; it does nothing itself.</summary>
public sealed class TierProgressScreenView : WindowView;

/// <summary>The mediator of <see cref="TierProgressScreenView"/>; it does nothing itself.</summary>
public sealed class TierProgressScreenMediator : WindowMediator;

/// <summary>The parts of one step of that progress.</summary>
public sealed class TierProgressItem : Behaviour
{
    public int Id;
    public Image? On;
    public Image? Off;
}
