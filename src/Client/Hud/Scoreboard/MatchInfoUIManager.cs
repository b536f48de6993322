using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Hands out the portraits at the top of the screen, in the order in which the heroes appear.</summary>
public sealed unsafe class MatchInfoUIManager : Behaviour
{
    public MatchInfoPortrait[] redTeamPortraits = [];
    public MatchInfoPortrait[] blueTeamPortraits = [];

    /// <summary>Takes presses only from watchers: a player's clicks go through it to the world.</summary>
    public CanvasGroup OverlayUICanvas = null!;

    private readonly Dictionary<int, MatchInfoPortrait> _byRuntimeIndex = [];
    private int redPlayerNum;
    private int bluePlayerNum;

    /// <summary>Moves a spectator's view on to the next hero, for players without a pointer.</summary>
    public void SpectateNextHero()
    {
        var portraits = blueTeamPortraits.Take(bluePlayerNum).Concat(redTeamPortraits.Take(redPlayerNum)).ToArray();
        if (portraits.Length > 0)
            portraits[(Array.FindIndex(portraits, static portrait => portrait.IsFollowed) + 1) % portraits.Length].SpectateHero();
    }

    protected override void OnCreated()
    {
        Listen(NotificationMessageManager.QueueMessage, Highlightportrait, Until.Destroyed);
        Listen(ViewHelper.OnCharacterAdded, AddEntity, Until.Destroyed);
        foreach (var portrait in redTeamPortraits.Concat(blueTeamPortraits))
            portrait.Reset();
    }

    private void AddEntity(CharacterView view)
    {
        if (view is not HeroView hero)
            return;
        var status = &LockstepGame.Frame!.GetCharacter(hero.EntityRef)->CharacterStatus;
        if (status->Team == Team.Blue)
            SetPortrait(hero, blueTeamPortraits, ref bluePlayerNum, status->RuntimeIndex);
        else if (status->Team == Team.Red)
            SetPortrait(hero, redTeamPortraits, ref redPlayerNum, status->RuntimeIndex);
    }

    private void SetPortrait(HeroView hero, MatchInfoPortrait[] portraits, ref int next, int runtimeIndex)
    {
        if (next >= portraits.Length)
            return;
        var portrait = _byRuntimeIndex[runtimeIndex] = portraits[next];
        portrait.SetUp(hero, next++);
        OverlayUICanvas.Interactable = OverlayUICanvas.BlocksRaycasts = LockstepGame.WatchingMatch;
        portrait.SpectatorButton.SceneObject.SetActive(LockstepGame.WatchingMatch);
    }

    private void Highlightportrait(NotificationMessage message) => _byRuntimeIndex.GetValueOrDefault(message.player)?.Highlight();
}
