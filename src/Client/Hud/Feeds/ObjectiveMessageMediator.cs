using System.Collections;
using System.Numerics;
using Thornmaw.Client;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.UI;

/// <summary>Moves the objective message on as the player's team makes progress, and shows new targets on the map.</summary>
public sealed class ObjectiveMessageMediator : Mediator
{
    /// <summary>The creatures of one camp share a ping.</summary>
    private const float SamePlaceMetres = 8;

    private readonly List<Vector3> worldPoints = [];
    private bool[] completedObjectives = [];

    [Inject] public ObjectiveMessageView View { get; set; } = null!;

    /// <summary>The first objective that is still open and that this match has; −1 when there is none.</summary>
    private int CurrentIndex
    {
        get
        {
            for (var i = 0; i < completedObjectives.Length; i++)
            {
                if (!completedObjectives[i] && View.ObjectivePriority[i] != CharacterSubType.Protector && IsSpawned(View.ObjectivePriority[i]))
                    return i;
            }
            return -1;
        }
    }

    public void ShowCurrentObjective() => Show(followsSuccess: false);

    public void HideCurrentObjective() => View.Present(-1, followsSuccess: false);

    /// <summary>Whatever comes earlier in the order counts as done too.</summary>
    public void CompleteObjective(CharacterSubType objective)
    {
        if (MarkCompleted(objective))
            Show(followsSuccess: true);
    }

    public void PingCurrentObjectiveTargets()
    {
        foreach (var point in GetCurrentTargetPositions())
            View.miniMapCamTap.PingMap(point);
    }

    public unsafe List<Vector3> GetCurrentTargetPositions()
    {
        worldPoints.Clear();
        if (CurrentIndex is not (>= 0 and var index) || View.ObjectivePriority[index] == CharacterSubType.PetMob)
            return worldPoints;
        var characters = LockstepGame.Frame!.GetAllCharacters();
        while (characters.Next())
        {
            var point = characters.Current->Transform2D.Position.ToWorld();
            if (IsTarget(characters.Current, View.ObjectivePriority[index]) && !IsNearKnownPoint(point))
                worldPoints.Add(point);
        }
        return worldPoints;
    }

    protected override void OnRegister() => StartRoutine(Begin());

    private IEnumerator Begin()
    {
        while (CharacterView.GetLockstepGameState() == GameState.Setup || PlayerAFKUI.IsCatchingUp)
            yield return null;
        if (LockstepGame.WatchingMatch || LockstepGame.RuntimeConfig!.isCampaignEnabled)
            yield break;
        completedObjectives = new bool[View.ObjectivePriority.Length];
        this.Listen<EventOnSetCharacterTarget>(_ => ShowCurrentObjective());
        this.Listen<EventOnCharacterRespawn>(Respawned);
        this.Listen<EventOnCampBoostGranted>(BoostGranted);
        this.Listen<EventOnShieldGenDestroyed>(fallen => Destroyed(fallen.Team, CharacterSubType.ShieldGenerator));
        this.Listen<EventOnGateDestroyed>(fallen => Destroyed(fallen.Team, CharacterSubType.Gate));
        this.Listen<EventOnNexusDestroyed>(fallen => Destroyed(fallen.Team, CharacterSubType.Nexus));
        // Waits for the hero's view, which comes a frame later and sets the player's team.
        yield return null;
        RecallWhatIsDone();
        ShowCurrentObjective();
    }

    /// <summary>A player who has rejoined has missed the events.</summary>
    private unsafe void RecallWhatIsDone()
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var status = &characters.Current->CharacterStatus;
            if (characters.Current->CharacterData is ObjectiveData structure && status->IsDead && status->Team != ViewHelper.localTeam)
                MarkCompleted(structure.SubType());
            else if (status->Stats.CampsDefeated > 0 && ViewHelper.IsLocalPlayer(characters.Current->EntityRef))
                MarkCompleted(CharacterSubType.CampMob);
        }
    }

    private void Show(bool followsSuccess)
    {
        var index = CurrentIndex;
        if (View.objectiveText.Value == (View.ObjectiveMessage.ElementAtOrDefault(index) ?? ""))
            return;
        View.Present(index, followsSuccess);
        PingCurrentObjectiveTargets();
    }

    private bool MarkCompleted(CharacterSubType objective)
    {
        var index = Array.IndexOf(View.ObjectivePriority, objective);
        if (index < 0 || !IsSpawned(objective))
            return false;
        Array.Fill(completedObjectives, true, 0, index + 1);
        return true;
    }

    private void Respawned(EventOnCharacterRespawn respawn)
    {
        if (ViewHelper.IsLocalPlayer(respawn.Character))
            ShowCurrentObjective();
    }

    private void BoostGranted(EventOnCampBoostGranted granted)
    {
        if (granted.boostData.boostType == CampBoostType.TameCampBoost)
            CompleteObjective(CharacterSubType.BossMob);
        else if (ViewHelper.IsLocalPlayer(granted.target))
            CompleteObjective(CharacterSubType.CampMob);
    }

    private void Destroyed(Team owner, CharacterSubType objective)
    {
        if (owner != Team.None && owner != ViewHelper.localTeam)
            CompleteObjective(objective);
    }

    private bool IsNearKnownPoint(Vector3 point) => worldPoints.Exists(known => Vector3.Distance(known, point) < SamePlaceMetres);

    private static unsafe bool IsTarget(Character* character, CharacterSubType objective) =>
        character->CharacterStatus.Team != ViewHelper.localTeam && !character->CharacterStatus.IsDead
        && character->CharacterData.SubType() == objective && character->CharacterData.Type() != CharacterType.Hero;

    private static unsafe bool IsSpawned(CharacterSubType objective) =>
        LockstepGame.Frame is { } frame && frame.Global->GameController.SpawnConfig?.CheckEnabled(objective) == true;
}
