using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Marks a panel for choosing a skin; it does nothing itself.</summary>
public sealed class SkinSelectPanel : Behaviour;

/// <summary>Marks a panel for confirming an upgrade; it does nothing itself.</summary>
public sealed class ConfirmUpgradePanel : Behaviour;

/// <summary>Marks a panel for choosing a killstreak; it does nothing itself.</summary>
public sealed class KillstreakSelectPanelView : View;

/// <summary>The mediator of <see cref="KillstreakSelectPanelView"/>; it does nothing itself.</summary>
public sealed class KillstreakSelectPanelMediator : Mediator;
