using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows a character only while the player's team sees it.</summary>
public unsafe class CharacterViewVisionHandler : Behaviour
{
    public EntityPrefabRoot? prefabRoot;
    public GraphicsMap? graphicsMap;

    private bool isShowing = true;

    public BrakkaAction<bool> OnVisionStateChanged { get; } = new();

    public bool GetIsShowing => isShowing;

    /// <summary>Spectators without a team see everybody.</summary>
    public static bool VisibleCheck(Character* character) => character != null && ViewHelper.localTeam switch
    {
        Team.None => true,
        // The match works out who sees whom only once play has begun.
        var own when CharacterView.GetLockstepGameState() == GameState.Intro => character->CharacterStatus.Team == own,
        // Whoever comes or returns to the player's side is in sight at once, before the match looks around again.
        var own when character->CharacterStatus.Team == own && !character->CharacterStatus.IsDead => true,
        Team.Red => SightOf(character).VisibleToRedTeam,
        Team.Blue => SightOf(character).VisibleToBlueTeam,
        _ => false,
    };

    public virtual void ShowVisuals(bool on)
    {
        if (on == isShowing)
            return;
        isShowing = on;
        graphicsMap.OrNothing()?.SetGraphicsEnabled(on);
        OnVisionStateChanged.Invoke(on);
    }

    /// <summary>Decides at once, so that nobody flashes up for a frame.</summary>
    public void Refresh() => OnUpdate();

    protected virtual void OnUpdate()
    {
        if (LockstepGame.Frame is { } frame && prefabRoot.IsAlive() && frame.Global->GameController.State != GameState.Setup)
            ShowVisuals(VisibleCheck(frame.GetCharacter(prefabRoot.EntityRef)));
    }

    protected override void OnFrame() => OnUpdate();

    /// <summary>A boss that enemies have just tamed is seen by whoever saw the wild one, until the match looks around again.</summary>
    private static VisionStatus SightOf(Character* character)
    {
        var sight = character->VisionStatus;
        if (character->CharacterData is not BossData || character->CharacterStatus.IsDead || sight.VisibleToBlueTeam || sight.VisibleToRedTeam)
            return sight;
        var frame = LockstepGame.Frame!;
        var lair = frame.GetCamp(frame.Global->ObjectiveController.BossCamp);
        var wild = lair == null ? null : frame.GetCharacter(lair->Mobs[0]);
        return wild == null ? sight : wild->VisionStatus;
    }
}
