namespace Thornmaw.Simulation;

/// <summary>Turns the boss to the capturer's side. A boss that has fallen in its service stays dead.</summary>
public sealed unsafe class CampTameBoost : ICampBoost
{
    public static readonly CampTameBoost TameCampBoost = new();

    public static bool HasBossFallen(Frame frame)
    {
        var boss = frame.GetCharacter(frame.Global->ObjectiveController.CapturedBoss);
        return boss != null && boss->CharacterStatus.IsDead;
    }

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData)
    {
        var team = target->CharacterStatus.Team;
        var captured = frame.Global->ObjectiveController.CapturedBoss;
        var isNew = captured.IsNull;
        var boss = isNew ? Tame(frame, team, boostData) : frame.GetCharacter(captured);
        if (boss == null)
            return;

        var defeated = frame.GetCharacter(sender->Mobs[0]);
        if (defeated != null)
            boss->Transform2D = defeated->Transform2D;
        boss->CharacterStatus.Team = team;
        if (team != Team.None)
            boss->DynamicBody.Layer = Layers.MobLayer(team);
        if (isNew)
            frame.Signals.OnCreateAI(boss->EntityRef);
    }

    private static Character* Tame(Frame frame, Team team, in CampBoostData boostData)
    {
        var data = boostData.boostReference.Instance ?? frame.Layout.BossData.Instance;
        return data == null ? null : data.CreateCharacter(frame, team);
    }
}
