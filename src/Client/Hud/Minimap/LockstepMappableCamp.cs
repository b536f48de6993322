using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Puts a camp on the map. The icon of an empty camp is dark and fills up until the camp is inhabited again, as far as the
/// player's team knows: what the enemy does there unseen doesn't show.
/// </summary>
public sealed unsafe class LockstepMappableCamp : LockstepMappableEntity
{
    /// <summary>In coarse steps, or the map would be drawn anew in every frame.</summary>
    private const int FillSteps = 16;

    public CampView view = null!;
    public Color emptyColor = new(0.06f, 0.08f, 0.14f, 0.85f);

    /// <summary>The match time at which the team expects the camp to be inhabited again.</summary>
    private FP _returnsAt;

    private int _secondsLeft;

    public override bool IsVisible => true;

    public override Quaternion GetWorldRotation => Quaternion.Identity;

    public override int SecondsLeft => _secondsLeft;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Expect(0, 1);
        this.Listen<EventOnCampCaptured>(Captured);
    }

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        var camp = frame.GetCamp(entityPrefabRoot.EntityRef);
        if (camp == null)
            return;
        if (view.GetIsVisible())
            Learn(frame, camp);
        Expect(_returnsAt - frame.Global->GameController.GameTimer, camp->CampData.GetStatsForLevel(camp).timeToRespawn);
    }

    /// <summary>The player's team also knows of camps that it takes unseen, with a killstreak from far away.</summary>
    private void Captured(EventOnCampCaptured captured)
    {
        if ((EntityRef)captured.Camp != entityPrefabRoot.EntityRef)
            return;
        var frame = LockstepGame.Frame!;
        var captor = frame.GetCharacter(captured.killer);
        var camp = frame.GetCamp(captured.Camp);
        if (camp != null && captor != null && captor->CharacterStatus.Team == ViewHelper.localTeam)
            Learn(frame, camp);
    }

    private void Learn(Frame frame, Camp* camp) =>
        _returnsAt = camp->CampStatus.IsDead ? frame.Global->GameController.GameTimer + camp->CampStatus.RespawnTimer : 0;

    private void Expect(FP seconds, FP whole)
    {
        _secondsLeft = seconds > 0 ? (int)MathF.Ceiling(seconds.AsFloat) : 0;
        BackgroundIcon = _secondsLeft > 0 ? Icon : null;
        BackgroundColor = emptyColor;
        IconFill = _secondsLeft > 0 ? MathF.Floor((1 - seconds.AsFloat / whole.AsFloat) * FillSteps) / FillSteps : 1;
    }
}
