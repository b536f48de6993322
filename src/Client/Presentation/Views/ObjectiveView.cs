using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a building of a team, below a shield while the team's generator stands.</summary>
public unsafe class ObjectiveView : CharacterView
{
    public SceneObject? shieldObj;

    /// <summary>What is left when it has fallen.</summary>
    public SceneObject? ruin;

    protected Team Team { get; private set; }

    protected override void Setup()
    {
        var objective = Find(EntityRef);
        Team = objective->CharacterStatus.Team;
        base.Setup();
        if (shieldObj == null)
            return;
        shieldObj.SetActive(IsShielded());
        SidePaint.Apply(shieldObj, SidePaint.OfBuildings(Team));
    }

    protected override void UpdateLoop() => ruin?.SetActive(IsDead);

    protected override Color SideColor(Character* character) => SidePaint.OfBuildings(Team);

    protected virtual void TurnOffShield() => shieldObj?.SetActive(false);

    protected override void Death(EventOnCharacterDeath death)
    {
        IsDead = true;
        var destroyer = ((EntityRef)death.Sender).TryGetCharacterView(out var view) ? view as HeroView : null;
        deathParticlesEffect?.SetKiller(destroyer?.MainRenderer);
        fowRevealer?.TurnOff();
        TurnOffShield();
        OnDespawn();
        if (destroyer is { isLocalPlayer: true })
        {
            PlayerTelemetry.Report("objectiveDestroyed", ("objectivesTeam", Team.ToString()), ("objectiveType", Find(EntityRef)->CharacterData.SubType()),
                ("killerName", PlayerNames.Marked(Find(death.Sender), destroyer.Name)));
        }
    }

    protected override void Respawn(EventOnCharacterRespawn? respawn)
    {
        base.Respawn(respawn);
        shieldObj?.SetActive(IsShielded());
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        this.Listen<EventOnShieldGenDestroyed>(GeneratorDestroyed, Until.Destroyed);
    }

    /// <summary>Whether there is a generator that protects the team's buildings.</summary>
    protected bool IsShielded()
    {
        ref readonly var match = ref LockstepGame.Frame!.Global->GameController;
        ref readonly var objectives = ref LockstepGame.Frame.Global->ObjectiveController;
        return match.SpawnConfig?.CheckEnabled(CharacterSubType.ShieldGenerator) == true
            && !(Team == Team.Blue ? objectives.BlueShieldGenDestroyed : objectives.RedShieldGenRefDestroyed);
    }

    private void GeneratorDestroyed(EventOnShieldGenDestroyed destroyed)
    {
        if (destroyed.Team == Team && IsActive)
            TurnOffShield();
    }
}
