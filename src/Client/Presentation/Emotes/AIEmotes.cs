using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets a bot taunt the hero that it has killed. Every machine sees the same kill, so nothing is sent.</summary>
public sealed unsafe class AIEmotes : Behaviour
{
    /// <summary>Found among the children when not set.</summary>
    public EmoteMessageManager? emoteManager;

    private readonly KillNews _taunts = new();

    protected override void OnEnabled()
    {
        emoteManager ??= SceneObject.GetComponentInChildren<EmoteMessageManager>(includeInactive: true);
        if (emoteManager != null)
        {
            this.Listen<EventOnCharacterDeath>(OnCharacterDeath);
            return;
        }
        Log.Warning("EmoteMessageManager is missing! cannot add AITaunts", this);
        Enabled = false;
    }

    private void OnCharacterDeath(EventOnCharacterDeath death)
    {
        if (LockstepGame.Frame is not { } frame || PlayerAFKUI.IsCatchingUp)
            return;
        var killer = frame.GetCharacter(death.Sender);
        var victim = frame.GetCharacter(death.Character);
        if (killer == null || victim == null || !killer->AICharacterStatus.IsAI || killer->CharacterData is not HeroData
            || victim->CharacterData is not HeroData || !killer->EntityRef.TryGetCharacterView(out var view)
            || view is not HeroView { infoPortrait: { } portrait } || !_taunts.IsNew(death))
            return;
        var status = &killer->CharacterStatus;
        if (Looks.Of<SkinDataAsset>(killer->CharacterData) is { } skin)
            emoteManager!.ReceiveEmote(skin.SkinData.AITauntOnKill, (int)status->Team, portrait.portraitNum, status->RuntimeIndex);
        else
            Log.Error("HeroDataAsset for AIKiller not found!", this);
    }
}
