using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Sends the emotes of the player's loadout to the room, and passes on those of everybody that the player may see.</summary>
public sealed unsafe partial class EmoteMessageManager : View
{
    private const string Target = "Emotes";

    /// <summary>Seconds by which the network may shorten the time between two emotes.</summary>
    private const float JitterSeconds = 0.25f;

    /// <summary>Seconds between two emotes of one player.</summary>
    public float messageCooldown = 5;

    public Image cooldownImage = null!;
    public Image emoteOpenButton = null!;

    /// <summary>The wheel.</summary>
    public CanvasGroup canvasGroupOptions = null!;

    public EndButton[] buttonChoices = [];

    private readonly Dictionary<int, double> _lastHeardFromActor = [];
    private RelayClient? _relay;
    private float timeTillNextMessage;

    [Inject] public PlayerAccountData m_playerData { get; set; } = null!;

    /// <summary>Fills the slots in order. Without any emote there is no button.</summary>
    public void LoadEmotes(IEnumerable<string?> ids)
    {
        using var next = ids.GetEnumerator();
        foreach (var slot in buttonChoices)
        {
            if (next.MoveNext() && FindEmote(next.Current) is { } emote)
                slot.Fill(this, emote);
            else
                slot.Lock(emoteOpenButton.Sprite);
        }
        SceneObject.SetActive(Array.Exists(buttonChoices, static slot => slot.emoteID != ""));
    }

    public void SendEmote(string id)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (timeTillNextMessage > 0 || hero == null || LockstepGame.WatchingMatch || ViewHelper.localPlayerView!.infoPortrait is not { } portrait)
            return;
        var (team, index) = ((int)ViewHelper.localTeam, hero->CharacterStatus.RuntimeIndex);
        if (_relay is { InRoom: true })
            _relay.Call(Target, nameof(ReceiveEmote), [id, team, portrait.portraitNum, index], toAll: true);
        else
            ReceiveEmote(id, team, portrait.portraitNum, index);
        CloseWheel();
        timeTillNextMessage = messageCooldown;
    }

    /// <summary>Shows an emote if its tags allow that for the player's team.</summary>
    public void ReceiveEmote(string id, int team, int portraitIndex, int runtimeIndex)
    {
        if (FindEmote(id) is { } emote && (emote.Tags.Contains("Global") || emote.Tags.Contains(team == (int)ViewHelper.localTeam ? "Allied" : "Enemy")))
            NotificationMessageManager.QueueMessage.Invoke(new(runtimeIndex, portraitIndex, team == (int)Team.Red, emote.ItemId));
    }

    protected override void OnInjected() =>
        LoadEmotes(m_playerData.LoadoutConfig.ConfigItems.Where(static item => item.Type == LoadoutConfig.Emote).Select(static item => item.ItemId));

    // Also heard while disabled: a player without emotes still sees those of the others.
    protected override void OnCreated()
    {
        base.OnCreated();
        _relay = MatchServices.Relay;
        _relay?.CallReceived += Called;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _relay?.CallReceived -= Called;
    }

    protected override void OnFrame()
    {
        if (timeTillNextMessage > 0)
        {
            timeTillNextMessage = float.Max(timeTillNextMessage - Clock.FrameTime, 0);
            cooldownImage.FillAmount = timeTillNextMessage / messageCooldown;
        }
        FollowKey();
    }

    private static CatalogItem? FindEmote(string? id) => ShopService.Instance?.Shop.FindItem(id) is { ItemClass: LoadoutConfig.Emote } emote ? emote : null;

    /// <summary>Accepts an emote only for the sender's own hero, and not before the sender's cooldown is over.</summary>
    private void Called(string target, string method, IReadOnlyList<object?> arguments, int sender)
    {
        if (target != Target || method != nameof(ReceiveEmote) || arguments is not [string id, int team, int portraitIndex, int runtimeIndex]
            || HeroOf(sender) is not { } view)
            return;
        var hero = LockstepGame.Frame is { } frame ? frame.GetCharacter(view.EntityRef) : null;
        if (hero == null || team != (int)hero->CharacterStatus.Team || runtimeIndex != hero->CharacterStatus.RuntimeIndex
            || portraitIndex != view.infoPortrait?.portraitNum)
            return;
        if (_lastHeardFromActor.TryGetValue(sender, out var last) && Clock.UnscaledNow - last < messageCooldown - JitterSeconds)
            return;
        _lastHeardFromActor[sender] = Clock.UnscaledNow;
        ReceiveEmote(id, team, portraitIndex, runtimeIndex);
    }

    private static HeroView? HeroOf(int actor) => ViewHelper.blueHeroViews.Concat(ViewHelper.redHeroViews)
        .FirstOrDefault(hero => LockstepGame.LockstepPlayerToRelayPlayer?.Invoke(hero.PlayerRef)?.ActorNumber == actor);
}
