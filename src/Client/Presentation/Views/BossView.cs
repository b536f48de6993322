namespace Thornmaw.Client;

/// <summary>Shows a boss: the wild one of the boss camp, or the tamed one that fights for a team.</summary>
public sealed class BossView : CharacterView;
