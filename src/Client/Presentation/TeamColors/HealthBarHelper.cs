using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Picks the colour that tells players whose side somebody is on.</summary>
public static unsafe class HealthBarHelper
{
    private static readonly Color Black = new(0, 0, 0);

    public static HealthBarTemplate CurrentTemplate { get; private set; } = new();

    public static void SetActiveTemplate(HealthBarTemplate template) => CurrentTemplate = template;

    /// <summary>For bars, rings, paint and the map alike. Spectators see two sides, blue and red like their buildings.</summary>
    public static Color ColorOf(CharacterView view, Character* character) =>
        LockstepGame.WatchingMatch ? GetSpectatorTeamColor(SideOf(character->CharacterStatus.Team)) : GetColorBasedOnTeamAndType(view, character);

    public static Color GetSpectatorTeamColor(Team team) => team switch
    {
        Team.None => CurrentTemplate.NoneTeamSpectate,
        Team.Blue => CurrentTemplate.BlueTeamSpectate,
        Team.Red => CurrentTemplate.RedTeamSpectate,
        _ => Black,
    };

    public static Color GetColorBasedOnTeamAndType(CharacterView view, Character* character)
    {
        var colours = CurrentTemplate;
        var team = character->CharacterStatus.Team;
        var isOwn = team == ViewHelper.localTeam;
        var data = character->CharacterData;
        // A boss is an objective too, so the more specific types come first.
        return (data.Type(), data.SubType()) switch
        {
            (CharacterType.Hero, _) => view == ViewHelper.localPlayerView ? colours.SelfPlayer : isOwn ? colours.TeamPlayer : colours.EnemyPlayer,
            (_, CharacterSubType.BossMob or CharacterSubType.Boss) => Of(colours.NeutralBoss, colours.TeamBoss, colours.EnemyBoss),
            (CharacterType.Objective, _) or (_, CharacterSubType.Protector) =>
                Of(colours.NeutralObjective, colours.TeamObjective, colours.EnemyObjective),
            (_, CharacterSubType.PetMob) => IsOwnPet(character) ? colours.SelfMob : isOwn ? colours.TeamMob : colours.EnemyMob,
            (_, CharacterSubType.CampMob) => Of(colours.NeutralCamp, colours.TeamCamp, colours.EnemyCamp),
            _ => Black,
        };

        Color Of(Color neutral, Color own, Color enemy) => team == Team.None ? neutral : isOwn ? own : enemy;
    }

    private static Team SideOf(Team team) => team == Team.None ? Team.None : team == ViewHelper.FriendlyTeam ? Team.Blue : Team.Red;

    private static bool IsOwnPet(Character* pet)
    {
        var owner = pet->Owner.IsNull ? null : LockstepGame.Frame!.GetCharacter(pet->Owner.Ref);
        return owner != null && LockstepGame.IsLocalPlayer(owner->Player);
    }
}
